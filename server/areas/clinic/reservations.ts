/*
 * Takes, lists and cancels visits to the dentist. A new visit passes checks on its date, store and
 * service before it is kept, and a repeat of one already kept adds nothing. The other calls reach
 * only the customer's own visits, and cancelling changes the kept row instead of removing it,
 * which the serial numbers depend on.
 */
import { readDate } from '@/rules/dates'
import { same } from '@/rules/loose'
import { mobile, readFields, text } from '../../fields'
import { area, type Call } from '../../platform'
import { refuse } from '../../table'
import {
  CANCELLED,
  dentalServices,
  dentist,
  reservations,
  TO_COME,
  type KeptReservation,
} from '../../tables/clinic/reservations'
import { stores } from '../../tables/store/stores'

const find = (call: Call): KeptReservation =>
  call.own(reservations).find(({ id }) => id === call.number('id')) ?? refuse('预约不存在')

/**
 * Takes the user, the store's id and the reason for cancelling out of what the app receives.
 */
const shown = ({ uid, merchantId, reason, ...record }: KeptReservation) => record

/** Visits to the dentist. */
export default area(({ get, once, platform }) => {
  platform.roles.push(dentist)

  get('/api/reservation/service/list', ({ rows, data }) =>
    rows(dentalServices)
      .filter(({ merchantIds }) => merchantIds.some((id) => same(id, data.merchantId)))
      .map(({ id, title }) => ({ id, title })),
  )

  once('/api/reservation/service/create', (call) => {
    const { rows, data, user, newId } = call
    const fields = readFields(call, {
      name: text('请输入您的姓名', 20),
      phone: mobile('请输入正确的手机号码'),
      brief: text('请输入症状描述'),
      appointmentTime: text('请选择预约时间'),
    })
    const day = readDate(fields.appointmentTime)
    if (Number.isNaN(day.getTime())) refuse('请选择预约时间')
    // This compares text, which follows the calendar only while both dates are written alike, year
    // first and with leading zeros. A visit for today passes.
    if (fields.appointmentTime < platform.today()) refuse('预约时间已过，请重新选择')
    const store = rows(stores).find(({ id }) => same(id, data.merchantId)) ?? refuse('请选择门店')
    const service = rows(dentalServices).find(({ id }) => same(id, data.productId))
    // The service is optional, but one that is named must exist and be offered at this store; an
    // unknown id is refused the same way.
    if (data.productId && !service?.merchantIds.includes(store.id)) refuse('该门店暂无此服务')
    // Cancelled visits stay in this list, so the serial number made from its length isn't given
    // out twice. With two visits kept, one of them cancelled, the next is number 3.
    const ofDay = rows(reservations).filter(
      ({ merchantId, appointmentTime }) =>
        merchantId === store.id && appointmentTime === fields.appointmentTime,
    )
    // An answer that got lost is asked for again: it is the same visit.
    const isTwin = ofDay.some(
      (kept) =>
        kept.uid === user.id &&
        kept.state === TO_COME &&
        kept.name === fields.name &&
        kept.serviceTitle === service?.title,
    )
    // A changed phone or description doesn't make another visit, since neither is compared.
    if (isTwin) return
    rows(reservations).push({
      ...fields,
      id: newId(),
      uid: user.id,
      merchantId: store.id,
      storeName: store.title,
      serialNumber: ofDay.length + 1,
      serviceTitle: service?.title,
      state: TO_COME,
    })
  })

  get('/api/reservation/service/record/list', (call) => {
    // Higher ids come first; toSorted leaves the order of the table alone.
    const found = call
      .own(reservations)
      .filter(({ state }) => !call.data.state || same(state, call.data.state))
      .toSorted((a, b) => b.id - a.id)
    return { list: call.page(found).map(shown), total: found.length }
  })
  get('/api/reservation/service/record/detail', (call) => shown(find(call)))

  once('/api/reservation/service/cancel', (call) => {
    const kept = find(call)
    // The state is checked before the reason is read, so a second cancellation can't overwrite the
    // first reason.
    if (kept.state !== TO_COME) refuse('预约状态已变化，请刷新后再试')
    const { reason } = readFields(call, { reason: text('请选择取消原因') })
    Object.assign(kept, { reason, state: CANCELLED })
  })
})
