import { computed, reactive, type Component } from 'vue'
import { storedConfig } from '@/app/config'
import { mallTemplate } from '@/app/firstCalls'
import type { Block } from '@/records/block'
import type { Config } from '@/records/config'
import type { EntryApplication } from '@/records/entry'
import type { Advisor, Doctor } from '@/records/expert'
import type { Membership } from '@/records/member'
import type { Store } from '@/records/store'
import type { Profile } from '@/records/user'
import { isOn, same } from '@/rules/loose'
import type { Data } from '@/utils/request'
import { useTurns } from '../latest'
import { useRequest } from '../request'
import { nameOf, useBlockContents } from './blockContents'

/** What a mall page tells its blocks. */
export interface Mall {
  /** The tenant's configuration. */
  about: Config
  merchant?: Store
  /** The store as a whole query, "?merchantId=…", for the addresses that blocks open; or empty. */
  url: string
  /** The store as the end of a query, "&merchantId=…"; or empty. */
  web: string
  /** The same for a supplier's goods, where they differ. */
  supplierWeb?: string
  userinfoVip?: Membership | null
  companyAuth?: boolean
  /** The prices are for this viewer's eyes. */
  showsPrices: boolean
  userInfo?: Profile
  /** The member card shows the balance. */
  isShowBalance?: boolean
  /** Service cards that can still be used. */
  cardCount?: number
  /** The customer's application to sell here. */
  occupationInfo?: EntryApplication | null
  doctor?: Doctor | null
  advisor?: Advisor | null
  /** The page is in its first use, and no pop-up shows. */
  first: boolean
  /** The question which store to buy from still waits. */
  storeShow: boolean
  /** A red envelope is due. */
  iscouponAd: boolean
  updateBalance?: (isShown: boolean) => void
}

/** What a block component gets: its block, what was loaded for it, and the mall around it. */
export interface BlockProps<Content> {
  block: Block
  content: Content
  mall: Mall
}

/** One block at its place on the page. */
export interface Section {
  key: string
  draw: Component
  block: Block
  /** Undefined until it has come. */
  content: any
}

/** What the loading of a block can ask for. */
export interface Loader {
  /** The answer's data, or nothing when the question failed. */
  ask: <T>(path: string, query?: Data) => Promise<T | undefined>
  /** The store of the page, as soon as it is decided. */
  store: () => Promise<Store | undefined>
}

/** One kind of block: which of its blocks count, what loads them, and what draws them. */
export interface BlockKind {
  module: string
  draw: Component
  /** What the block shows; a block without it stays away. */
  load: (block: Block, loader: Loader) => unknown
  /** Asked once for each store, not at every pass. */
  isLasting?: boolean
  /** The pass goes on without waiting for it. */
  isAside?: boolean
  /** Stands above the page and takes no room on it. */
  isAbove?: boolean
  /** The blocks that are shown; without it the first one of its kind, unless that is hidden. */
  pick?: (blocks: Block[]) => Block[]
  /** Without this setting it stays away. */
  needs?: keyof Config
  /** Where they stand: each at its own place, or all at the first place of their kind. */
  place?: 'own' | 'first'
}

/** A place in the order of loading: from here on the page is shown. */
export const SHOW_PAGE = 'showPage'

export const isShown = ({ state }: Block): boolean => same(state, 0)

interface PageFields {
  freshen: boolean
  showPage: boolean
}

/**
 * The blocks of a mall page: fetches the page's template, then loads the kinds in the order given, a
 * few at a time. Whatever fails costs its own block. A newer template ends the loading of an older.
 */
export function useMallBlocks(
  kinds: (BlockKind | typeof SHOW_PAGE)[],
  data: PageFields,
  store: Loader['store'],
) {
  const { getRequest } = useRequest()
  const all = kinds.filter((kind) => kind !== SHOW_PAGE)
  const kindOf = Object.fromEntries(all.map((kind) => [kind.module, kind]))
  const shownFrom = kinds.includes(SHOW_PAGE) ? kinds.indexOf(SHOW_PAGE) : all.length
  const [before, after] = [all.slice(0, shownFrom), all.slice(shownFrom)]
  const state = reactive({
    homeTemplate: [] as Block[],
    /** The blocks that are shown, by kind. */
    picked: {} as Record<string, Block[]>,
    /** Nothing has been answered yet. */
    isComing: true,
    hasFailed: false,
  })
  const contents = useBlockContents(store)
  const takeTurn = useTurns()
  let lastTurn = takeTurn()

  async function getHomeTemplateConfig(): Promise<void> {
    const isCurrent = (lastTurn = takeTurn())
    Object.assign(state, { hasFailed: false, isComing: !state.homeTemplate.length })
    const reply = await getRequest<Block[]>(...mallTemplate)
    if (!isCurrent()) return
    state.isComing = false
    if (!reply.ok) {
      // What stands there may be another store's.
      if (data.freshen) state.homeTemplate = []
      state.hasFailed = !state.homeTemplate.length
      return
    }
    const blocks = Array.isArray(reply.data) ? reply.data : []
    state.homeTemplate = blocks.filter((block) => block?.module)
    await getRqeDatas(isCurrent)
  }

  async function getRqeDatas(isCurrent: () => boolean): Promise<void> {
    for (const { module, pick = firstShown } of Object.values(kindOf))
      state.picked[module] = pick(state.homeTemplate.filter((block) => block.module === module))
    const begun = async (kind: BlockKind) => {
      const loading = isCurrent() && loadKind(kind, isCurrent)
      if (!kind.isAside) await loading
    }
    await sideBySide(before, begun)
    if (!isCurrent()) return
    if (after.length) data.showPage = true
    await sideBySide(after, begun)
    if (!isCurrent()) return
    data.freshen = false
  }

  async function loadKind(kind: BlockKind, isCurrent: () => boolean): Promise<void> {
    const isFresh = data.freshen
    const load = (block: Block) => contents.load(kind, block, isCurrent, isFresh)
    await Promise.all(state.picked[kind.module]!.map(load))
  }

  /** The network is back: what it has lost is asked for again, and nothing else. */
  function fillGaps(): void {
    contents.reconnected()
    if (state.hasFailed) return void getHomeTemplateConfig()
    const isCurrent = lastTurn
    const gaps = all.flatMap((kind) =>
      (state.picked[kind.module] ?? [])
        .filter(contents.isLost)
        .map((block) => () => contents.load(kind, block, isCurrent, data.freshen)),
    )
    void sideBySide(gaps, (load) => load())
  }

  /** What is drawn, from top to bottom. */
  const sections = computed<Section[]>(() =>
    state.homeTemplate.flatMap((block, index, all) => {
      const kind = kindOf[block.module]
      const isFirst = all.findIndex(({ module }) => module === block.module) === index
      if (!kind || (kind.needs && !isOn(storedConfig()[kind.needs]))) return []
      if (kind.place === 'first' && !isFirst) return []
      return (state.picked[block.module] ?? [])
        .filter((shown) => kind.place !== 'own' || shown === block)
        .map((shown) => ({
          key: `${index} ${nameOf(shown)}`,
          draw: kind.draw,
          block: shown,
          content: contents.of(shown),
        }))
        .filter(({ content }) => content !== null && !(kind.isAbove && content === undefined))
    }),
  )

  const hasGaps = computed(() => Object.values(state.picked).flat().some(contents.isLost))

  return { state, sections, hasGaps, getHomeTemplateConfig, fillGaps }
}

/** Takes the steps in order, each as soon as fewer than three are under way. */
async function sideBySide<T>(items: T[], step: (item: T) => Promise<void>): Promise<void> {
  const rest = items.values()
  const takeNext = async () => {
    for (const item of rest) await step(item)
  }
  await Promise.all([takeNext(), takeNext(), takeNext()])
}

const firstShown = ([first]: Block[]): Block[] => (first && isShown(first) ? [first] : [])
