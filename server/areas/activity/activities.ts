import type { Activity } from '@/records/activity'
import { same } from '@/rules/loose'
import { area, dateText, type Call } from '../../platform'
import { refuse } from '../../table'
import { offers, reminders, running } from '../../tables/activity/activities'
import { products, sells } from '../../tables/product/products'
import { stores } from '../../tables/store/stores'

export default area(({ get, post }) => {
  get('/api/activity/list', (call) => call.page(found(call)))

  get('/api/activity/listNew', (call) => {
    const all = found(call)
    return { list: call.page(all), total: all.length }
  })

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
})

/** What the store offers of one kind, what ends or begins first on top. */
export function found(call: Call, kind: unknown = call.data.type): Activity[] {
  const { rows, data } = call
  const store = rows(stores).find(({ id }) => same(id, data.merchantId || data.storeId))
  return rows(offers)
    .filter(({ type, productId }) => {
      const product = rows(products).find(({ id }) => id === productId)
      return same(type, kind as string) && product && (!store || sells(store, product))
    })
    .map((offer) => running(offer, call))
    .filter((activity) => !activity.end && isOn(call, activity))
    .toSorted((a, b) => a.startTime.localeCompare(b.startTime))
}

/** `dayType` 1 asks for what runs or begins today, 2 for what begins tomorrow, and so on. */
function isOn({ now, number }: Call, { startTime }: Activity): boolean {
  const ahead = number('dayType') - 1
  if (ahead < 0) return true
  const day = dateText(now + ahead * 86_400_000).slice(0, 10)
  return ahead ? startTime.startsWith(day) : startTime.slice(0, 10) <= day
}
