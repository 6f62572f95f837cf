/*
 * Finds, lists and cancels the registrations of the call's user. Each lookup starts from call.own,
 * so another customer's id is treated as unknown. States are read through stateOf rather than from
 * the row's own field.
 */
import { registrationStates as S } from '@/rules/clinic/registration'
import { same } from '@/rules/loose'
import type { Call } from '../../platform'
import { refuse } from '../../table'
import {
  registrationRecord,
  registrations,
  stateOf,
  type KeptRegistration,
} from '../../tables/clinic/registrations'
import { cancelPayments } from '../../tables/order/payments'

/** The one that a field of the call names. */
export const ownRegistration = (call: Call, field = 'id'): KeptRegistration =>
  call.own(registrations).find(({ id }) => id === call.number(field)) ?? refuse('挂号不存在')

/**
 * Without a state in the call nothing is filtered out. Rows of the same createDate fall back to
 * the higher id first, which keeps the pages stable.
 */
export const registrationList = (call: Call) =>
  call
    .page(
      call
        .own(registrations)
        .filter((order) => !call.data.state || same(stateOf(order, call.platform), call.data.state))
        .toSorted((a, b) => b.createDate.localeCompare(a.createDate) || b.id - a.id),
    )
    .map((order) => registrationRecord(order, call.platform))

/** Whether an order's id is that of a registration, which is cancelled then. */
export function cancelRegistration(call: Call): boolean {
  const order = call.own(registrations).find(({ id }) => id === call.number('id'))
  // An unknown id gives false instead of a refusal, so the caller can try it as another kind of
  // order.
  if (!order) return false
  if (stateOf(order, call.platform) !== S.unpaid) refuse('挂号状态已变化')
  cancelPayments(call, 'order', order.id)
  order.state = S.cancelled
  return true
}
