/*
 * Turns an order's state into the closing message of a consultation: still waiting, failed with a
 * reason, refused, succeeded, or a neutral line for other states.
 */
import type { Order } from '@/records/order'
import { orderStates as S } from '../order/order'

/** What a patient reads when the doctor has ended their talk. */
export function endOfTalk(order: Pick<Order, 'state' | 'orderDrugUser'> | undefined): string {
  // Without an order or a state it counts as still consulting, so the patient is told to wait.
  const { state = S.consulting, orderDrugUser } = order ?? {}
  if (state === S.consulting) return '医生在线问诊结束，处方稍后就会开出来，请关注您的订单！'
  if (state === S.notPrescribed) return `因${orderDrugUser?.reasons ?? ''}，开方失败，请重新开方`
  if (state === S.prescriptionRefused) return '处方审核失败，请重新开方'
  const goesOn =
    (state >= S.paid && state <= S.completed) ||
    state === S.prescriptionChecked ||
    state === S.prescriptionPending
  return goesOn ? '您的订单开方成功！' : '医生在线问诊结束，请关注您的订单！'
}
