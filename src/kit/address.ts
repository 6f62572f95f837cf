import { watch } from 'vue'
import { askBeforeLeaving } from './leaving'
import {
  navigateBack,
  navigateTo,
  pageRow,
  reLaunch,
  stack,
  stackVersion,
  type Page,
  type Query,
} from './pages'

/**
 * The browser's address bar follows the page stack: "/#/product/detail/detail?id=1". The stack is
 * the truth; the browser's history follows it one finished step at a time, since going back and
 * writing an address at once would leave the bar on the wrong page.
 */
const run = `${Date.now()}`
/** How many entries of the browser's history are ours, up to the current one. */
let held = 1
let isFollowing = false
let arrived: (() => void) | undefined

export function addressOf({ route, query }: Pick<Page, 'route' | 'query'>): string {
  const pairs = Object.entries(query).map(
    ([key, value]) => `${encodeURIComponent(key)}=${encodeURIComponent(value)}`,
  )
  return `#/${route}${pairs.length ? `?${pairs.join('&')}` : ''}`
}

export function readAddress(hash: string): { route: string; query: Query } {
  const [route = '', text = ''] = hash.replace(/^#?\/?/, '').split(/\?(.*)/s)
  const query: Query = {}
  for (const pair of text.split('&').filter(Boolean)) {
    const [key = '', value = ''] = pair.split(/=(.*)/s)
    query[decoded(key)] = decoded(value)
  }
  return { route: decoded(route), query }
}

function decoded(text: string): string {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}

/** Opens the page of the address bar, or the home tab where there is none, and follows the stack. */
export function startFromAddress(home: string, mall: string): void {
  const open = () => {
    const { route, query } = readAddress(location.hash)
    const known = route === 'pages/tabBar/index' ? mall : route
    if (pageRow(known)) reLaunch(`/${known}`, query)
    else reLaunch(`/${home}`)
  }
  addEventListener('popstate', (event: PopStateEvent) => {
    if (arrived) return arrived()
    const depth = event.state?.run === run ? (event.state.depth as number) : 0
    if (!depth) {
      held = 1
      return open()
    }
    const former = held
    held = depth
    if (depth < former) void backByUser(former - depth)
    else if (depth > former) {
      const { route, query } = readAddress(location.hash)
      navigateTo(`/${route}`, query)
    }
  })
  open()
  watch(stackVersion, () => void follow(), { flush: 'post' })
  void follow()
}

async function backByUser(steps: number): Promise<void> {
  if (await askBeforeLeaving()) navigateBack(steps)
  else void follow()
}

async function follow(): Promise<void> {
  if (isFollowing) return
  isFollowing = true
  while (!isInStep()) {
    if (held > stack.length) await goBack(held - stack.length)
    else if (held < stack.length) write('pushState', ++held)
    else write('replaceState', held)
  }
  isFollowing = false
}

const isInStep = () =>
  held === stack.length &&
  history.state?.run === run &&
  history.state.address === addressOf(stack.at(-1)!)

function write(step: 'pushState' | 'replaceState', depth: number): void {
  const address = addressOf(stack[depth - 1]!)
  history[step]({ run, depth, address }, '', address)
}

/** Waits until the browser has gone back; one that never says so must not stop the others. */
async function goBack(steps: number): Promise<void> {
  await new Promise<void>((resolve) => {
    arrived = resolve
    setTimeout(resolve, 1000)
    history.go(-steps)
  })
  arrived = undefined
  held -= steps
}
