import type { Activity } from '@/records/activity'
import { activities, activityBy } from '@/rules/activity/activities'
import { isOn, same } from '@/rules/loose'
import { cents } from '@/rules/money'
import { area, dateText, type Call } from '../../platform'
import { refuse } from '../../table'
import { offers, reminders, running, type Offer } from '../../tables/activity/activities'
import { openParties } from '../../steps/activity/parties'
import { isNewcomer } from '../../steps/activity/sales'
import { articles } from '../../tables/course/articles'
import { products, sells } from '../../tables/product/products'
import { inSmallShop } from '../../tables/promotion/shopGoods'
import { stores } from '../../tables/store/stores'

const HOUR = 3_600_000

export default area(({ get, post, platform }) => {
  platform.roles.push({
    title: '平台：活动的开始与结束',
    rows: ({ rows, now }) =>
      rows(offers)
        .filter(({ endTime }) => endTime > dateText(now()))
        .map((offer) => ({
          text: `${activityBy('type', offer.type)?.name}${offer.id} ${rows(products).find(({ id }) => id === offer.productId)?.title}`,
          steps: timeSteps(offer, now()),
        })),
  })

  get('/api/activity/list', (call) => call.page(found(call)))

  get('/api/activity/listNew', (call) => {
    const all = found(call)
    return { list: call.page(all), total: all.length }
  })

  const detail = (call: Call): Activity | null => {
    const offer = call.rows(offers).find(({ id }) => id === call.number('id'))
    const kind = activityBy('type', offer?.type)
    if (!offer || !kind) return null
    return {
      ...running(offer, call),
      ...inSmallShop(call, offer.id, offer.money, kind.shopProductType),
      activityPurchaseRecordListDTO: openParties(call, offer),
    }
  }
  get('/api/activity/detail', detail)
  get('/api/activity/detailNew', detail)

  post('/api/activity/remind', ({ rows, user, newId, number }) => {
    const offer = rows(offers).find(({ id }) => id === number('activityId')) ?? refuse('活动不存在')
    const isSet = rows(reminders).some((row) => row.uid === user.id && row.offerId === offer.id)
    if (isSet) return
    rows(reminders).push({ id: newId(), uid: user.id, offerId: offer.id })
    offer.makePerson++
  })

  get('/api/activity/remind/list', (call) => {
    const own = call.rows(reminders).filter(({ uid }) => uid === call.user.id)
    const reminded = call.rows(offers).filter(({ id }) => own.some(({ offerId }) => offerId === id))
    return call.page(reminded.map((offer) => running(offer, call)))
  })

  post('/api/activity/cancel/remind', ({ rows, user, number }) => {
    const index = rows(reminders).findIndex(
      (row) => row.uid === user.id && row.offerId === number('id'),
    )
    if (index < 0) return
    rows(reminders).splice(index, 1)
    const offer = rows(offers).find(({ id }) => id === number('id'))
    if (offer) offer.makePerson--
  })

  /** Whether he may buy what is for new customers, as a text. */
  post('/api/order/isnew', (call) =>
    String(!call.visitor || isNewcomer(call.platform, call.visitor.id)),
  )

  /** A help text by its code. */
  get(
    '/api/help/detailV2',
    ({ rows, text }) =>
      rows(articles).find(({ code }) => code === text('code')) ?? refuse('内容不存在或已下架'),
  )
})

/** The clock of one offer, for whoever doesn't want to wait. */
const timeSteps = (offer: Offer, now: number): Record<string, () => void> => ({
  ...(offer.startTime > dateText(now) && {
    十秒后开始: () => {
      offer.startTime = dateText(now + 10_000)
      if (offer.endTime <= offer.startTime) offer.endTime = dateText(now + HOUR)
    },
  }),
  现在结束: () => {
    offer.endTime = dateText(now)
    if (offer.startTime > offer.endTime) offer.startTime = offer.endTime
  },
})

/** What the store offers of one kind: what runs first, then what begins next, last what is over. */
export function found(call: Call, kind: unknown = call.data.type): Activity[] {
  const { rows, data, path } = call
  const store = rows(stores).find(({ id }) => same(id, data.merchantId || data.storeId))
  const keepsEnded =
    path.endsWith('listNew') &&
    [activities.group, activities.bargain].some(({ type }) => same(type, kind as string))
  return rows(offers)
    .filter(({ type, productId }) => {
      const product = rows(products).find(({ id }) => id === productId)
      return same(type, kind as string) && product && (!store || sells(store, product))
    })
    .map((offer) => running(offer, call))
    .filter((activity) => (keepsEnded || !isOn(activity.end)) && isOnDay(call, activity))
    .toSorted(
      (a, b) =>
        asked(call, a, b) ||
        Number(isOn(a.end)) - Number(isOn(b.end)) ||
        a.startTime.localeCompare(b.startTime),
    )
}

/** By what the list was asked for: pieces sold, or the price, rising with `moneySort` 2. */
function asked({ data }: Call, a: Activity, b: Activity): number {
  if (isOn(data.stockSort)) return Number(b.payQuantity) - Number(a.payQuantity)
  if (!data.moneySort) return 0
  return (cents(a.money) - cents(b.money)) * (same(data.moneySort, 2) ? 1 : -1)
}

/** `dayType` 1 asks for what runs or begins today, 2 for what begins tomorrow, and so on. */
function isOnDay({ now, number }: Call, { startTime }: Activity): boolean {
  const ahead = number('dayType') - 1
  if (ahead < 0) return true
  const day = dateText(now + ahead * 86_400_000).slice(0, 10)
  return ahead ? startTime.startsWith(day) : startTime.slice(0, 10) <= day
}
