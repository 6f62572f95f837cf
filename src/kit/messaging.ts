import { shallowReactive } from 'vue'
import { showToast } from './dialogs'
import { callService } from './network'
import { addressOf, readQuery } from './pageAddress'
import type { ShareCard } from './openPage'
import { topPage, type Page } from './pages'
import { randomText } from './random'
import { readStored, writeStored } from './storage'

/**
 * What only a phone's messaging platform gives an app: its users' sign-in, payment, consent, cards
 * and other programs. A browser has none of it, so a sheet asks the person at the screen, who
 * accepts or refuses. A test says beforehand what he will do.
 */
export type Service =
  | 'signIn'
  | 'profile'
  | 'phoneNumber'
  | 'payment'
  | 'orderCheck'
  | 'subscription'
  | 'card'
  | 'program'
  | 'customerChat'

export type Outcome = 'accepted' | 'refused' | 'failed'

export type Answer<T = undefined> =
  | { ok: true; data: T }
  /** "failed" when the platform could not do it, "refused" when the person would not. */
  | { ok: false; outcome: 'refused' | 'failed' }

/** What the sheet shows. */
export interface Face {
  title: string
  /** An amount of money, shown large. */
  amount?: string
  lines?: string[]
  picture?: string
  accept?: string
  refuse?: string
  /** Keeps the answer of whoever doesn't want to be asked again; most questions come each time. */
  keep?: (outcome: Outcome) => void
}

export interface OpenAsk extends Face {
  id: number
  settle: (outcome: Outcome) => void
}

/** Questions wait for one another; the first is on the screen. */
export const asks = shallowReactive<OpenAsk[]>([])

const expected: Partial<Record<Service, Outcome>> = {}
let platformAddress = ''
let lastId = 0

/** Where the platform's own server answers; without one nothing can be paid. */
export function connectMessaging(address: string): void {
  platformAddress = address
}

/** From now on the service ends like this without asking; without an outcome it asks again. */
export function expectOutcome(service: Service, outcome?: Outcome): void {
  expected[service] = outcome
}

/** Takes away every open question and every expected outcome. */
export function resetMessaging(): void {
  asks.length = 0
  for (const service of Object.keys(expected)) delete expected[service as Service]
}

function ask(service: Service, face: Face): Promise<Outcome> {
  const known = expected[service]
  if (known) return Promise.resolve(known)
  return new Promise((resolve) => {
    const open: OpenAsk = {
      ...face,
      id: ++lastId,
      settle(outcome) {
        const index = asks.indexOf(open)
        if (index < 0) return
        asks.splice(index, 1)
        resolve(outcome)
      },
    }
    asks.push(open)
  })
}

async function request<T>(service: Service, face: Face, result: () => T): Promise<Answer<T>> {
  const outcome = await ask(service, face)
  return outcome === 'accepted' ? { ok: true, data: result() } : { ok: false, outcome }
}

// Who the person is

interface Account {
  openid: string
  unionid: string
  /** What he always says about service notices. */
  notices?: Outcome
}

/** The person's account on the platform: the same one as long as the browser remembers him. */
function account(): Account {
  const kept = readStored('messagingAccount') as Account | ''
  if (kept) return kept
  const made = { openid: `o_${randomText()}`, unionid: `u_${randomText()}` }
  writeStored('messagingAccount', made)
  return made
}

export const signIn = () =>
  request('signIn', { title: '登录', lines: ['使用你的聊天账号登录此应用'] }, () => ({
    ...account(),
    access_token: randomText(),
  }))

/** By this the app's server learns whose account it is; the platform gives it without a question. */
export const loginCode = (): string => `${account().openid}.${randomText(4)}`

/** Picture and nickname, readable by the app's server only: here they are the account's id. */
export const userProfile = (purpose: string) =>
  request('profile', { title: '获取你的昵称和头像', lines: [purpose] }, () => ({
    iv: randomText(),
    encryptedData: account().openid,
  }))

/** The server gets the number for the `code`, or reads it from the encrypted data. */
export const phoneNumber = () =>
  request('phoneNumber', { title: '获取你的手机号', lines: ['用于登录与接收订单通知'] }, () => ({
    code: account().openid,
    iv: randomText(),
    encryptedData: account().openid,
  }))

// Orders and payment

export interface PaymentParameters {
  timeStamp: string
  nonceStr: string
  package: string
  signType: string
  paySign: string
}

/** Pays what the app's server has prepared; the platform tells that server itself. */
export async function requestPayment(parameters: PaymentParameters): Promise<Answer> {
  const bill = await callPlatform<{ title: string; amount: string }>('bill', parameters)
  if (!bill) return { ok: false, outcome: 'failed' }
  const outcome = await ask('payment', { ...bill, accept: '确认支付', refuse: '放弃支付' })
  if (outcome !== 'accepted') return { ok: false, outcome }
  if (await callPlatform('pay', parameters)) return { ok: true, data: undefined }
  // What has lapsed meanwhile takes no money; where only the answer was lost, it is paid.
  showToast('支付结果请以订单状态为准')
  return { ok: false, outcome: 'failed' }
}

const callPlatform = async <T>(step: string, data: object) =>
  platformAddress ? callService<T>(`${platformAddress}/${step}`, data) : undefined

/** The platform's word on an order that comes from one of its video channels; it never asks. */
export async function checkBeforeOrder(): Promise<Answer<Record<string, unknown>>> {
  const outcome = expected.orderCheck ?? 'accepted'
  return outcome === 'accepted'
    ? { ok: true, data: { requiredFundType: 0, traceId: randomText() } }
    : { ok: false, outcome }
}

/** Consent to service notices, one answer for each template. */
export async function requestSubscription(
  templates: string[],
): Promise<Answer<Record<string, string>>> {
  const outcome =
    account().notices ??
    (await ask('subscription', {
      title: '接收服务通知',
      lines: ['订单、预约与活动的进展会发到你的聊天里'],
      keep: (notices) => writeStored('messagingAccount', { ...account(), notices }),
    }))
  return outcome === 'accepted'
    ? { ok: true, data: Object.fromEntries(templates.map((template) => [template, 'accept'])) }
    : { ok: false, outcome }
}

// Cards, other programs and the service chat

export interface Card extends ShareCard {
  /** A web address in place of a page of the app. */
  href?: string
}

/** Sends a card to a chat or the timeline: by the browser's own sharing where there is one. */
export async function sendCard(card: Card, to: 'chat' | 'timeline' = 'chat'): Promise<Answer> {
  const { title = document.title, desc, imageUrl, path = '' } = card
  const url = card.href ?? linkOf(path)
  if ('share' in navigator && !expected.card) {
    try {
      await navigator.share({ title, text: desc, url })
      return { ok: true, data: undefined }
    } catch (error) {
      if ((error as Error).name === 'AbortError') return { ok: false, outcome: 'refused' }
    }
  }
  const face = {
    title: to === 'chat' ? '发送给朋友' : '分享到朋友圈',
    lines: [title, desc ?? '', url].filter(Boolean),
    picture: imageUrl,
    accept: '发送',
    refuse: '取消',
  }
  return request('card', face, () => undefined)
}

/** The address under which a browser opens a page of the app. */
const linkTo = (page: Pick<Page, 'route' | 'query'>) =>
  location.origin + location.pathname + addressOf(page)

/** A card's path is written as the app's routes are: nothing in it is encoded. */
function linkOf(path: string): string {
  const [route = '', query = ''] = path.replace(/^\//, '').split(/\?(.*)/s)
  return linkTo({ route, query: readQuery(query) })
}

/** Sends the card that the page gives of itself; a page without one is shared as it stands. */
export async function sharePage(kind: 'share' | 'shareTimeline' = 'share'): Promise<Answer> {
  const page = topPage()!
  const card: Card = { title: page.window.title, ...(await page.shareCard(kind)) }
  if (card.query) card.path = `${page.route}?${card.query}`
  if (!card.path) card.href = linkTo(page)
  return sendCard(card, kind === 'share' ? 'chat' : 'timeline')
}

export const openProgram = (program: { appId: string; path: string; version?: string }) =>
  request(
    'program',
    { title: '即将打开另一个小程序', lines: [program.path], accept: '打开' },
    () => undefined,
  )

export const openCustomerChat = (chat: { enterpriseId: string; url: string }) =>
  request('customerChat', { title: '联系客服', lines: [chat.url], accept: '打开' }, () => undefined)
