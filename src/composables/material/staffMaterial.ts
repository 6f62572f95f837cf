import { reactive, watch } from 'vue'
import { useBehaviour } from '@/action_sdk/pageHooks'
import { keepSharer } from '@/app/tenant'
import { onLoad, onShare, thisPage } from '@/kit/page'
import type { MaterialDetail, Sharer } from '@/records/material'
import { firstOfEach } from '@/rules/material/sharers'
import { currentStaff } from '@/utils/empowerment/rights'
import { askTwice, isAuth, sayWhy } from '@/utils/request'
import { isRefusal, type Failure } from '@/utils/request/reply'
import { useAction } from '../action'
import { useRecord } from '../record'
import { useRequest } from '../request'
import { useOwnReading } from '../signedIn'
import { pathOf } from './landingEntry'

interface Options {
  /** What the page's links call the code of the material. */
  key?: 'ccode' | 'code'
  /** The customers' page of the same material: chat cards open it. A page without sends its own cards, or none. */
  landing?: string
  /** Its cards say nothing but the title. */
  plainCard?: boolean
  /** Sharers are asked for whoever looks, not only by known staff. */
  forAll?: boolean
  /** What has to be done before the material is asked for. */
  first?: () => unknown
  take?: (material: MaterialDetail) => void
  /** Who sent it on before is known, or can't be. */
  learned?: () => void
}

/**
 * A salesperson has opened a material to send it on: who did so before him, and the chain that his own
 * forwards go on with.
 */
export function useStaffMaterial(options: Options = {}) {
  const { key = 'code', landing, plainCard = false, forAll = false, first, take, learned } = options
  const page = thisPage()
  const { query } = page
  const behaviour = useBehaviour()
  const sharing = useForwarding()
  const material = useRecord<MaterialDetail>(
    '/api/v3/material/library/detail',
    () => ({ code: query[key] }),
    { take },
  )

  onLoad(async () => {
    keepSharer(query.userId)
    behaviour.PAGE_DATA_INIT_FN({ BIND_ID: query[key] })
    await first?.()
    await material.load()
  })
  let learning: Promise<Failure | undefined> | undefined
  // Once for a page and its user, however often its material is fetched again.
  const learn = useOwnReading((code: string) => (learning = learnChain(code)))
  async function learnChain(code: string): Promise<Failure | undefined> {
    const unknown = forAll || currentStaff() ? await sharing.learn(code) : undefined
    learned?.()
    return unknown
  }
  watch(
    () => material.value?.code,
    (code) => void (code && learn(code)),
  )

  /** Before it is sent on: without his chain a new one would begin. One that got lost is asked for again. */
  async function isChainKnown(): Promise<boolean> {
    if (!material.value) return false
    const { code } = material.value
    const unknown = code && (await learning) && (await learn(code))
    return page.isTop && (!unknown || sayWhy(unknown))
  }
  const { run: forward, busy } = useAction(
    async () => (await isChainKnown()) && sharing.showShare(),
  )

  /** How often it was sent on has changed; the record of that leaves a second later. */
  const countAgain = () => void page.after(2000, () => void material.load())
  watch(
    () => sharing.sheet.isShowShare,
    (isOpen) => isOpen || countAgain(),
  )

  if (landing)
    useForwardCard(() => {
      countAgain()
      const { title, pic: imageUrl, brief: desc, rootCode = query.rootCode } = material.value ?? {}
      const path = pathOf(landing, { ccode: query[key], rootCode })
      return { title, imageUrl, ...(!plainCard && { desc }), path }
    })

  return { material, sharing, isChainKnown, forward, busy }
}

/** The sheet by which a material is sent on, and what it has to know of earlier forwards. */
export function useForwarding() {
  const { getRequest } = useRequest()
  const sharing = reactive({
    shareList: [] as Sharer[],
    /** `<share-group v-bind="sharing.sheet" @hide-pop="sharing.hideShare">` */
    sheet: { isShowShare: false, continueShareCode: '' },
    showShare: () => void (sharing.sheet.isShowShare = true),
    hideShare: () => void (sharing.sheet.isShowShare = false),
    learn(code: string) {
      void getSharers(code)
      return getChain(code)
    },
    getChain,
  })

  async function getSharers(code: string) {
    if (!isAuth()) return
    const query = { code, page: 1, limit: 10 }
    const reply = await getRequest<{ list?: Sharer[] } | null>('/manage/v3/material/share', query)
    if (reply.ok) sharing.shareList = firstOfEach(reply.data?.list ?? [])
  }

  /**
   * Where the caller's own chain goes on; whom the server refuses it begins a new one. Answers why
   * that can't be known yet.
   */
  async function getChain(code: string): Promise<Failure | undefined> {
    sharing.sheet.continueShareCode = ''
    if (!isAuth()) return undefined
    const path = '/manage/v3/material/statics/valid/share'
    const reply = await askTwice(() => getRequest<string | null>(path, { bindId: code }))
    if (reply.ok) sharing.sheet.continueShareCode = reply.data || ''
    return reply.ok || isRefusal(reply) ? undefined : reply
  }

  return sharing
}

interface ForwardCard {
  title?: string
  imageUrl?: string
  desc?: string
  path: string
  /** The code of what it shows, where the page shows several materials. */
  about?: string
}

/** The chat card of a staff page; that it was sent is on record, and so is who comes by it. */
export function useForwardCard(card: () => ForwardCard, { sendShare = true } = {}): void {
  const behaviour = useBehaviour()
  onShare(() => {
    const { path, about, ...said } = card()
    const shared = behaviour.SHARE_BEHAVIOR_FN({ path, sendShare })
    behaviour.SEND_SHARE_FN({ BIND_ID: about, CLIENT: 'app', SOURCE: '1' })
    return { ...said, path: shared.path }
  })
}
