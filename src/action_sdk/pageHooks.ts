import { thisPage } from '@/kit/page'
import { everyPage, type Page, type Query } from '@/kit/pages'
import type { Loose } from '@/records/loose'
import { readJson, same } from '@/rules/loose'
import { isCodeKey } from '@/rules/material/codeScene'
import { currentUser } from '@/utils/request/session'
import { getStorage, setStorage } from '@/utils/request/storage'
import {
  creatBehaviorCode,
  initAction,
  removeBehavior,
  saveBehavior,
  saveBrowse,
  type BehaviourRecord,
} from './behaviour'
import { getRequestAPI } from './client'

type Value = Loose | null

/** What a page says of its visit: what it shows, and who brought the visitor. */
interface Subject {
  BIND_TYPE?: Value
  BIND_ID?: Value
  USER_ID?: Value
  SHARE_USER_ID?: Value
  PARENT_CODE?: Value
}

interface PageValues extends Subject {
  TYPE_NAME?: string
  PAGE_NAME?: string
  VIDEO_PALY_DURATTON?: number
  VIDEO_DURATTON?: number
  CONTENT?: string | null
  PARAMS?: string | null
}

const PAGE = 14
const MATERIAL = 8

/** What pages show, by route; every other page is about itself. */
const subjects: Record<string, PageValues> = {
  'product/detail/detail': { BIND_TYPE: 1 },
  'match/activityDetail/activityDetail': { BIND_TYPE: 2 },
  'topic/content/content': { BIND_TYPE: 3 },
  'card/index/index': { BIND_TYPE: 7 },
  'leaflet/detail/index': { BIND_TYPE: MATERIAL },
  'material/pagesDetail/index': { BIND_TYPE: MATERIAL },
  'martial/content/index': { BIND_TYPE: MATERIAL, TYPE_NAME: '软文' },
  'martial/leaflet/index': { BIND_TYPE: MATERIAL, TYPE_NAME: '宣传彩页' },
  'martial/file/index': { BIND_TYPE: MATERIAL, TYPE_NAME: '文件' },
  'martial/video/index': { BIND_TYPE: MATERIAL, TYPE_NAME: '视频' },
  'material/video/index': { BIND_TYPE: MATERIAL, TYPE_NAME: '视频' },
  'material/poster/index': { BIND_TYPE: MATERIAL, TYPE_NAME: '海报' },
  'promote/info/info': { BIND_TYPE: 12, BIND_ID: 0 },
  'course/detail/index': { BIND_TYPE: 15 },
}

/** They only show other pages, which report for themselves. */
const WEB_VIEWS = ['pages/webView/webView', 'pages/webShare/webShare', 'pages/webPay/webPay']

const reportsWhenClosed = (route: string) =>
  route !== 'pages/empowerment/index' && !route.startsWith('material')

const initial = () => ({
  BIND_ID: '' as Value,
  BIND_TYPE: '' as Value,
  USER_ID: '' as Value,
  TYPE_NAME: '',
  SHARE_USER_ID: '' as Value,
  PARENT_CODE: '' as Value,
  PAGE_NAME: '',
  VIDEO_PALY_DURATTON: 0,
  VIDEO_DURATTON: 0,
  CONTENT: null as string | null,
  PARAMS: null as string | null,
})
type Fields = ReturnType<typeof initial>

interface Times {
  CURRENT_CODE?: boolean
  ACTION_ENTER_TIME?: boolean
  ACTION_OUT_TIME?: boolean
  ACTION_STAY_TIME?: boolean
}

/** What a page reports of its visitor. A page that has more to say than its visit calls it. */
export class PageBehaviour {
  /** What the reports say; pages set it by `PAGE_DATA_INIT_FN`. */
  private readonly fields: Fields = initial()
  /** Names this visit; what the page shares carries it as `parentCode`. */
  CURRENT_CODE = ''
  private enterTime = 0
  /** In ms; nothing before the page was left for the first time. */
  private stayTime: number | undefined
  private isShown = false
  /** The visit has no name before the page knows what it shows. */
  private hasBegun = false
  private materialCode = ''
  /** The business card that a printed code leads to. */
  private cardId = ''
  /** Who brought the visitor is known, also where a printed code had to be looked up. */
  known: Promise<unknown> = Promise.resolve()

  constructor(private readonly page: Page) {}

  /** Done before the page's own load, unless a printed code has to be looked up. */
  load(query: Query): void {
    initAction()
    const scene = query.scene || query.x_code_id
    if (scene && isCodeKey(scene)) {
      // Its query says so already, and the visitor may sign in before the code is looked up.
      this.keepOrigin(query.userId, query.parentCode)
      this.known = this.LOAD_CODE_PARAMS(scene).then((isKnown) => isKnown && this.begin())
      return
    }
    this.PAGE_DATA_INIT_FN({
      BIND_ID: query.id,
      SHARE_USER_ID: query.userId,
      PARENT_CODE: query.parentCode,
    })
    this.begin()
  }

  private begin(): void {
    this.keepOrigin(this.fields.SHARE_USER_ID, this.fields.PARENT_CODE)
    this.CURRENT_CODE = creatBehaviorCode()
    this.fields.PAGE_NAME = this.GET_PAGE_NAME()
    this.PAGE_BROWSE_FN()
    this.hasBegun = true
  }

  /** Whoever signs in later belongs to the one who has brought him. */
  private keepOrigin(userId: Value | undefined, parentCode: Value | undefined): void {
    const sharer = this.sharer(userId)
    if (parentCode) setStorage('BEHAVIOR_PARENT_CODE', parentCode)
    if (sharer) setStorage('BEHAVIOR_PARENT_USERID', sharer)
  }

  /** Who brought the visitor; nobody his own visit. */
  private sharer(id = this.fields.SHARE_USER_ID): Value {
    return same(id, currentUser()?.id) ? '' : id
  }

  show(): void {
    if (this.isShown) return
    this.isShown = true
    this.enterTime = Date.now()
  }

  /** Every stretch between a show and the next hide or close is reported once. */
  leave(isClosing: boolean): void {
    const { route } = this.page
    if (!this.isShown) return
    this.isShown = false
    if (!this.hasBegun) return
    this.stayTime = Date.now() - this.enterTime
    console.debug(isClosing ? '页面卸载' : '页面隐藏', route, `${this.stayTime} ms`)
    if (WEB_VIEWS.includes(route) || (isClosing && !reportsWhenClosed(route))) return
    this.SEND_BROWSE_FN()
    if (this.materialCode) {
      this.SEND_BROWSE_FN({ BIND_TYPE: MATERIAL, BIND_ID: this.materialCode })
    }
  }

  /** Takes what the page shows from its route. */
  PAGE_BROWSE_FN(): void {
    const { route, query } = this.page
    Object.assign(this.fields, subjects[route] ?? { BIND_TYPE: PAGE, BIND_ID: '' })
    if (route === 'card/index/index') this.fields.BIND_ID = query.cardId ?? this.cardId
  }

  GET_PAGE_NAME(): string {
    return pageNames(this.page.route)
  }

  /** Takes what is said; what is empty changes nothing, and of played seconds the most count. */
  PAGE_DATA_INIT_FN(values: PageValues): void {
    const { VIDEO_PALY_DURATTON = 0, VIDEO_DURATTON = 0, ...said } = values
    const { fields } = this
    Object.assign(fields, Object.fromEntries(Object.entries(said).filter(([, value]) => value)))
    fields.VIDEO_PALY_DURATTON = Math.max(fields.VIDEO_PALY_DURATTON, VIDEO_PALY_DURATTON)
    fields.VIDEO_DURATTON = Math.max(fields.VIDEO_DURATTON, VIDEO_DURATTON)
  }

  /** Forgets what is flagged, as between two chapters of a course. */
  PAGE_DATA_CLEAR_FN(flags: { [field in keyof Fields]?: boolean } & Times): void {
    const blank = Object.entries(initial()).filter(([field]) => flags[field as keyof Fields])
    Object.assign(this.fields, Object.fromEntries(blank))
    if (flags.CURRENT_CODE) this.CURRENT_CODE = creatBehaviorCode()
    if (flags.ACTION_ENTER_TIME) this.enterTime = Date.now()
    if (flags.ACTION_STAY_TIME) this.stayTime = undefined
  }

  /** What every record of this page says; whoever has signed in since is its user. */
  private subject(values: Subject): BehaviourRecord {
    const said = { ...this.fields, ...given(values) }
    return {
      type: said.BIND_TYPE,
      bindId: said.BIND_ID,
      uid: currentUser()?.id ?? said.USER_ID,
      shareUid: this.sharer(said.SHARE_USER_ID),
      parentCode: said.PARENT_CODE,
      code: this.CURRENT_CODE,
    }
  }

  SEND_BROWSE_FN(
    values: Subject & {
      PLAY?: BehaviourRecord['play']
      CONTENT?: string
      PARAMS?: string
    } = {},
  ): void {
    const { fields, stayTime } = this
    const record = this.subject(values)
    const isPage = Number(record.type) === PAGE
    saveBrowse({
      ...record,
      pageUri: this.page.route,
      readTime: stayTime === undefined ? null : Math.ceil(stayTime / 1000),
      play: values.PLAY ?? {
        payDuration: Math.floor(fields.VIDEO_PALY_DURATTON),
        duration: Math.floor(fields.VIDEO_DURATTON),
      },
      typeName: isPage ? fields.PAGE_NAME : fields.TYPE_NAME || undefined,
      content:
        values.CONTENT ?? fields.CONTENT ?? (isPage ? `浏览了${fields.PAGE_NAME}页面` : undefined),
      params: values.PARAMS ?? fields.PARAMS ?? undefined,
    })
  }

  /** A second later, also when the page is closed by then. */
  SEND_SHARE_FN(
    values: Subject & { CURRENT_CODE?: string; CLIENT?: string; SOURCE?: string } = {},
  ): void {
    const { PAGE_NAME, TYPE_NAME } = this.fields
    const record = this.subject(values)
    const isPage = Number(record.type) === PAGE
    const share: BehaviourRecord = {
      ...record,
      behaviorType: 5,
      code: values.CURRENT_CODE || this.CURRENT_CODE,
      pageUri: this.page.route,
      content: isPage ? `分享了${PAGE_NAME}页面` : undefined,
      typeName: TYPE_NAME || (isPage ? PAGE_NAME : undefined),
      client: values.CLIENT,
      source: values.SOURCE,
    }
    setTimeout(() => saveBehavior(share), 1000)
  }

  /** The path and the code scene of what is shared, naming this visit as their parent. */
  SHARE_BEHAVIOR_FN<Scene extends object = object>({
    path = '',
    sendShare = false,
    codeScene = {} as Scene,
  }: { path?: string; sendShare?: boolean; codeScene?: Scene } = {}) {
    this.CURRENT_CODE ||= creatBehaviorCode()
    if (sendShare) this.SEND_SHARE_FN()
    const parentCode = this.CURRENT_CODE
    return {
      path: `${path}${path.includes('?') ? '&' : '?'}parentCode=${parentCode}`,
      codeScene: Object.assign(codeScene, { parentCode }),
    }
  }

  SEND_THUMBS_FN(values: Subject & { IS_THUMBS?: boolean } = {}): void {
    this.sendLiking(3, values)
  }
  SEND_COLLECT_FN(values: Subject & { IS_THUMBS?: boolean } = {}): void {
    this.sendLiking(2, values)
  }

  /** Done, or taken back. */
  private sendLiking(
    behaviorType: number,
    { IS_THUMBS = true, ...values }: Subject & { IS_THUMBS?: boolean },
  ): void {
    const record = { ...this.subject(values), behaviorType }
    if (IS_THUMBS) saveBehavior(record)
    else removeBehavior(record)
  }

  /** A deed of the page's own kind: a purchase, a sent form, a call. */
  SEND_SELF_FN(
    values: Subject & {
      BEHAVIOR_TYPE: Loose
      CONTENT?: string
      PARAMS?: string
      READ_TIME?: Loose
    },
  ): void {
    if (!values.BEHAVIOR_TYPE) throw new Error('未传入行为类型')
    const record = this.subject(values)
    saveBehavior({
      ...record,
      behaviorType: values.BEHAVIOR_TYPE,
      parentCode: record.parentCode || getStorage('BEHAVIOR_PARENT_CODE'),
      content: values.CONTENT,
      params: values.PARAMS,
      pageUri: this.page.route,
      readTime: values.READ_TIME,
    })
  }

  /**
   * Looks a printed code up: what it shows, and who shared it. Answers whether it holds a record; a
   * code of the older kind doesn't, and its page reports no visit.
   */
  async LOAD_CODE_PARAMS(scene: string): Promise<boolean> {
    if (!scene) return false
    const code = await getRequestAPI<{ scene?: string; userId?: Loose }>('/api/code/params', {
      scene,
    })
    const known = readJson<Record<string, Loose> | null>(code?.scene, null)
    if (!known || typeof known !== 'object') return false
    this.PAGE_DATA_INIT_FN({
      BIND_ID: known.id,
      SHARE_USER_ID: known.userId || code?.userId,
      PARENT_CODE: known.parentCode,
    })
    this.materialCode = String(known.materialCode ?? '')
    this.cardId = String(known.cardId ?? '')
    return true
  }
}

const given = (values: Subject): Subject =>
  Object.fromEntries(Object.entries(values).filter(([, value]) => value !== undefined))

const behaviours = new WeakMap<Page, PageBehaviour>()

let pageNames = (route: string) => route

/** From now on every page reports its visits, under the name that `nameOf` gives it. */
export function reportVisits(nameOf: (route: string) => string): void {
  pageNames = nameOf
  everyPage((page) => {
    const behaviour = new PageBehaviour(page)
    behaviours.set(page, behaviour)
    return {
      load: (query) => behaviour.load(query),
      show: () => behaviour.show(),
      hide: () => behaviour.leave(false),
      unload: () => behaviour.leave(true),
    }
  })
}

/** What this page reports of its visitor. */
export const useBehaviour = (): PageBehaviour => behaviourOf(thisPage())
export const behaviourOf = (page: Page): PageBehaviour => behaviours.get(page)!
