/*
 * Loads one activity and then its product, and lays the activity's price, limit and stock over the
 * product so that the page handles a single record. The page hooks start `load`; each run takes a
 * turn and checks it after awaiting, so that a run whose turn has passed stops writing. `data` is
 * shared with the countdown, the reminders, the sharing and the offer chooser, which all work on
 * the records that `load` puts there. `isRefused` reads the resulting phase before a purchase.
 */
import { computed, markRaw, reactive, ref } from 'vue'
import { showToast } from '@/kit/dialogs'
import { onLoad, onRenew, onShow, usePage } from '@/kit/page'
import { passedTime } from '@/kit/passedTime'
import type { Activity } from '@/records/activity'
import type { Loose } from '@/records/loose'
import type { Product } from '@/records/product'
import { activities, phaseOf, piecesLeft, type ActivityKind } from '@/rules/activity/activities'
import { secondsUntil } from '@/rules/dates'
import { isOn } from '@/rules/loose'
import { currentUser, getCalculateKickback } from '@/utils/request'
import type { Failure } from '@/utils/request/reply'
import { useTurns } from '../latest'
import { landOnOffer, reportLook } from '../material/landing'
import { useOfferSharing } from '../material/offerSharing'
import { detailFields, useDetailPage } from '../product/detailPage'
import { useRequest } from '../request'
import { useReader, useStillSays } from '../signedIn'
import { useActivityCountdowns } from './activityCountdowns'
import { useActivityReminders } from './activityReminders'
import { offerFields, useOfferChoice } from './offerChoice'

interface Options {
  /** What the page says once a reminder is set, and once it is given up. */
  reminders?: { added: string; cancelled: string }
  timelineTitle?: (product?: Product) => string
  /** Runs with every record of the activity. */
  taken?: (activity: Activity) => unknown
}

const { community, seckill, group, bargain } = activities
const isOneOf = (kind: ActivityKind, ...kinds: ActivityKind[]) => kinds.includes(kind)

/**
 * The page of one product of an activity: the activity itself, which runs by the server's clock, the
 * product at its price, and the ways to be reminded of it, to buy it and to share it.
 */
export function useActivityDetail(
  kind: ActivityKind,
  { reminders, timelineTitle, taken }: Options = {},
) {
  const { data, page } = usePage({
    ...detailFields(),
    ...offerFields(),
    /** The server knows no such activity, or knows it no more. */
    activityEnd: false,
    commissionMoney: 0 as Loose,
  })
  const { read, toggle } = useRequest()
  const stillSays = useStillSays()
  const reader = useReader(load, { source: () => data.pro })
  const hasFailed = ref(false)
  const failure = ref<Failure>()
  const takeTurn = useTurns()
  // The `passedTime()` reading in ms at which `data.act` came. `secondsTo` subtracts what has
  // passed since: 100 seconds to go on arrival and 30,400 ms later make 100 - 30 = 70.
  let arrival = 0
  const isJoint = isOneOf(kind, group, bargain)

  const { refresh, ...viewer } = useDetailPage(data, load, {
    isFetched: kind === community,
  })
  // Each load stores a new activity object, so the countdown notes a fresh arrival for it instead
  // of going on from the old one.
  useActivityCountdowns(() => (data.act ? [data.act] : []))
  // Without `member`, as for seckill, the reminder skips the check for members' prices.
  const { toggleRemind } = useActivityReminders({
    ...reminders,
    member: kind === seckill ? undefined : viewer,
  })
  const { shared, openShare } = useOfferSharing({
    query: () => data.query,
    shareInfoType: kind.recordType,
    // Getters, because the product comes only after this call and is replaced by later loads.
    title: () => data.pro?.title,
    pic: () => data.pro?.pic,
    timelineTitle: timelineTitle && (() => timelineTitle(data.pro)),
    hasBareCodes: isJoint,
  })

  onLoad((query) => {
    data.scene = query.scene ?? ''
    data.query = { ...query }
    landOnOffer(query)
  })
  onShow(() => {
    if (data.freshen) reportLook(page.route, kind.recordType, data.query)
    refresh()
    // The store finder has decided the store already.
    if (data.freshen && !data.switch) void load()
  })

  // With `freshen` set, loading is left to the show handler.
  onRenew(() => void (data.freshen || load()))

  async function load(): Promise<void> {
    const isMine = takeTurn()
    reader.begins()
    hasFailed.value = false
    const { acid, id, merchantId } = data.query
    const reply = await read<Activity | number | null>(
      isJoint ? '/api/activity/detailNew' : '/api/activity/detail',
      {
        id: acid,
        type: isJoint ? kind.type : undefined,
        merchantId: kind === seckill ? undefined : merchantId,
        shopId: currentUser()?.listShopBase?.[0]?.id,
      },
    )
    if (!isMine()) return
    if (!reply.ok) {
      // A product that is already on the page stays there; only its mark is renewed. That waits
      // for another reply, so the turn is checked again before the failure is shown.
      if (data.pro) await renewMark()
      return isMine() ? fail(reply) : undefined
    }
    // The reply can also be a number or null; both count as no activity and set `activityEnd`.
    const found = reply.data && typeof reply.data === 'object' ? reply.data : undefined
    data.activityEnd = !found
    if (!found) return reader.ends()
    data.act = { ...found, isRemind: !!found.remindId }
    arrival = passedTime()
    void taken?.(data.act)
    const answer = await read<Product | null>('/api/product/detail', { id })
    if (!isMine()) return
    if (!answer.ok) return fail(answer)
    reader.ends()
    reader.tells()
    data.activityEnd = !answer.data
    if (!answer.data) return
    takeProduct(answer.data, found)
    // Comes last, so the product is already in place while the commission is awaited.
    const commission = await getCalculateKickback(answer.data.id, found.id)
    if (isMine()) data.commissionMoney = commission ?? 0
  }

  /** The product can be marked though its activity can't be had. */
  async function renewMark() {
    const answer = await read<Product | null>('/api/product/detail', { id: data.query.id })
    // `data.pro` is tested after the await, since the mark is written into whatever product is
    // there by then.
    if (!answer.ok || !answer.data || !data.pro) return
    data.pro.isCollect = answer.data.isCollect
    reader.tells()
  }

  function fail(reply: Failure) {
    reader.ends()
    hasFailed.value = true
    failure.value = reply
  }

  function takeProduct(product: Product, activity: Activity) {
    const { salePrice, actualPrice } = product
    // Kept before the activity's price replaces `salePrice`; `chooseAlone` falls back on it for an
    // ordinary purchase.
    data.own = { salePrice, actualPrice }
    data.pro = {
      ...product,
      salePrice: activity.money,
      stock: piecesLeft(activity),
      maxBuy: activity.maxBuy,
      payQuantity: undefined,
      properties: product.propertiesList?.map(({ value }) => value).join(' / '),
    }
  }

  async function collect(): Promise<void> {
    if (!(await stillSays(() => data.pro, 'isCollect'))) return
    // Read only after the wait, because a load may have replaced the product meanwhile.
    const { id, isCollect } = data.pro!
    const reply = await toggle('/api/collect', { bindId: id, type: 1 }, isOn(isCollect))
    if (reply.ok) data.pro!.isCollect = !isOn(isCollect)
  }

  /** By the server's time, which goes on since the activity has come. */
  const secondsTo = (moment: string): number =>
    secondsUntil(moment, data.act?.nowTime) - Math.round((passedTime() - arrival) / 1000)

  // `reactive` unwraps the refs, so `isRefused` can compare `phase` with plain strings.
  return reactive({
    // Compared with those of the table.
    kind: markRaw(kind),
    secondsTo,
    data,
    phase: computed(() => (data.act ? phaseOf(data.act) : 'coming')),
    hasFailed,
    failure,
    load,
    ...viewer,
    shared,
    openShare,
    toggleRemind: () => toggleRemind(data.act!),
    ...useOfferChoice(data, viewer.isOnlyLooking),
    collect,
  })
}
export type ActivityDetail = ReturnType<typeof useActivityDetail>

/** Says why nobody can buy it now. */
export function isRefused({ data, phase }: ActivityDetail, testsPieces = false): boolean {
  // The order matters: without an activity the phase is 'coming', so `data.act!` is not reached.
  // When pieces are tested, an activity that is both over and sold out is reported as sold out.
  if (phase === 'coming') showToast('活动还未开始')
  else if (testsPieces && !piecesLeft(data.act!)) showToast('活动产品已售罄')
  else if (phase === 'over') showToast('活动已结束')
  else return false
  return true
}
