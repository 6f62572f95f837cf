/*
 * Takes a registration through cancelling, giving back and confirming the visit, with the patient
 * asked before the deciding request goes out. A step resolves to a patch of `state` and
 * `stateName` that a caller can merge into its row, or to undefined where the patient declines or
 * nothing has changed. When a request fails, the registration is read again and the patch comes
 * from the server's state.
 */
import { showModal, showToast } from '@/kit/dialogs'
import type { Registration } from '@/records/clinic'
import type { Loose } from '@/records/loose'
import { registrationStates as S } from '@/rules/clinic/registration'
import { same } from '@/rules/loose'
import { useRequest } from '../request'

type Known = Pick<Registration, 'id' | 'state'>

/** What a patient does about his number. Each step answers what has become of it, or nothing. */
export function useRegistrationSteps() {
  const { getRequest, postRequest } = useRequest()

  // `told` changes only the toast: a refund request can say 挂号已取消 while its row gets 售后待审核.
  const become = (state: number, stateName: string, told = stateName): Partial<Registration> => {
    showToast(told)
    return { state, stateName }
  }
  const cancelled = (told: string) => become(S.cancelled, '已取消', told)
  const returned = (told: string) => become(S.returning, '售后待审核', told)

  /** A step that was refused, or brought no answer, may have been taken before: how does it stand? */
  async function standing({ id, state }: Known): Promise<Partial<Registration> | undefined> {
    const reply = await getRequest<Registration>('/api/rostering/v3/register/info', { id })
    // The state that the caller already had means no toast and no patch. With 1 in the row and 4
    // on the server, the row gets 4 and the server's name for it.
    if (!reply.ok || same(reply.data.state, state)) return undefined
    return become(Number(reply.data.state), reply.data.stateName)
  }

  const agrees = async (content: string) => (await showModal({ content })).confirm
  const send = async (path: string, body: Record<string, Loose>) =>
    (await postRequest(path, body, true)).ok
  const cancel = async (order: Known, told: string) =>
    (await send('/api/order/cancel', { id: order.id })) ? cancelled(told) : standing(order)
  const askBack = async (order: Known, told: string) =>
    (await send('/api/orderRefund/whole', { orderId: order.id })) ? returned(told) : standing(order)

  return {
    async cancel(order: Known) {
      if (!(await agrees('确认取消挂号吗'))) return undefined
      // Calls the helper above, not itself: a shorthand method doesn't bind its own name.
      return cancel(order, '挂号已取消')
    },
    /** He is told first how much of the fee comes back. */
    async giveBack(order: Known) {
      const message = await getRequest<{ refundRadio: Loose; refundMoney: Loose }>(
        '/api/rostering/v3/getRefundMsg',
        { orderId: order.id },
        true,
      )
      if (!message.ok) return standing(order)
      const { refundRadio, refundMoney } = message.data
      // A ratio of 100 gets the wording for a full refund; 80 reads 只退80%, followed by the amount
      // as the server sent it.
      const content = same(refundRadio, 100)
        ? `退号将全额退还${refundMoney}元挂号费，是否确认退号`
        : `退号将只退${refundRadio}%挂号费，共计${refundMoney}元，是否确认退号`
      const answer = await showModal({ title: '是否退号', content, confirmText: '继续退号' })
      if (!answer.confirm) return undefined
      return askBack(order, '挂号已取消')
    },
    async confirmVisit(order: Known) {
      if (!(await agrees('是否确认已就诊？'))) return undefined
      return (await send('/api/order/selfConfirmRegisterOrder', { id: order.id }))
        ? become(S.seen, '已就诊', '已就诊')
        : standing(order)
    },
    /** The online registration asks once, paid or not. */
    async cancelAny(order: Known) {
      if (!(await agrees('确认取消预约吗'))) return undefined
      // An unpaid one is cancelled outright; in any other state the whole order is put up for
      // refund, and the row then waits in `S.returning`.
      const step = same(order.state, S.unpaid) ? cancel : askBack
      return step(order, '预约已取消')
    },
  }
}
