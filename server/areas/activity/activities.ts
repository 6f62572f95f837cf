/*
 * Serves what customers see of the offers, and keeps the reminders they set on them. Lists and
 * details are worked out from the tables at each call; foundActivities picks and call.page cuts.
 * Setting and cancelling a reminder change the same two things together, a row in reminders and
 * the offer's makePerson. A role for the desk moves an offer's start and end by writing to the
 * kept row itself, so the next reading of that row sees the new times.
 */
import type { Activity } from '@/records/activity'
import { activityBy } from '@/rules/activity/activities'
import { area, dateText, type Call } from '../../platform'
import { foundActivities } from '../../steps/activity/foundActivities'
import { openParties } from '../../steps/activity/parties'
import { isNewcomer } from '../../steps/activity/sales'
import { refuse } from '../../table'
import { isSold, running } from '../../tables/activity/activities'
import { offers, reminders, type Offer } from '../../tables/activity/offers'
import { articles } from '../../tables/course/articles'
import { products } from '../../tables/product/products'
import { inSmallShop } from '../../tables/promotion/shopGoods'

const HOUR = 3_600_000

export default area(({ get, post, platform }) => {
  platform.roles.push({
    title: '平台：活动的开始与结束',
    // Offers that are over drop out, so an ended one has no steps any more. Times are compared as
    // texts, both sides in the form that dateText gives.
    rows: ({ rows, now }) =>
      rows(offers)
        .filter(({ endTime }) => endTime > dateText(now()))
        .map((offer) => ({
          text: `${activityBy('type', offer.type)?.name}${offer.id} ${rows(products).find(({ id }) => id === offer.productId)?.title}`,
          steps: timeSteps(offer, now()),
        })),
  })

  get('/api/activity/list', (call) => call.page(foundActivities(call)))

  get('/api/activity/listNew', (call) => {
    const all = foundActivities(call)
    // The total counts everything found, not just the page.
    return { list: call.page(all), total: all.length }
  })

  const detail = (call: Call): Activity | null => {
    const offer = call.rows(offers).find(({ id }) => id === call.number('id'))
    const kind = activityBy('type', offer?.type)
    // An offer whose type the rules don't know is answered like a missing one, since its kind is
    // needed below for the small shop's price.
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
    // One reminder for each user and offer: asking again changes nothing, so makePerson isn't
    // raised twice.
    const isSet = rows(reminders).some((row) => row.uid === user.id && row.offerId === offer.id)
    if (isSet) return
    rows(reminders).push({ id: newId(), uid: user.id, offerId: offer.id })
    offer.makePerson++
  })

  get('/api/activity/remind/list', (call) => {
    const own = call.rows(reminders).filter(({ uid }) => uid === call.user.id)
    // An offer that is no longer sold is left out here, though its reminder stays in the table.
    const reminded = call
      .rows(offers)
      .filter((offer) => own.some(({ offerId }) => offerId === offer.id) && isSold(call, offer))
    return call.page(reminded.map((offer) => running(offer, call)))
  })

  post('/api/activity/cancel/remind', ({ rows, user, number }) => {
    // The id is that of the offer, not of the reminder. Removing one row is enough because setting
    // adds no second one.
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
      // Keeps the end after the new start. At 12:00:00, an offer set for 12:00:03 to 12:00:05
      // would start at 12:00:10, so its end moves to 13:00:00.
      if (offer.endTime <= offer.startTime) offer.endTime = dateText(now + HOUR)
    },
  }),
  现在结束: () => {
    offer.endTime = dateText(now)
    // An offer that is ended before it began gets its start pulled back to the same moment, so
    // that it doesn't start after its end.
    if (offer.startTime > offer.endTime) offer.startTime = offer.endTime
  },
})
