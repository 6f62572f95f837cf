import { showModal, showToast } from '@/kit/dialogs'
import type { Registration } from '@/records/clinic'
import type { Loose } from '@/records/loose'
import { registrationStates as S } from '@/rules/clinic/registration'
import { same } from '@/rules/loose'
import { useRequest } from '../request'

type Named = Pick<Registration, 'id'>

/** What a patient does about his number. Each step answers what has become of it, or nothing. */
export function useRegistrationSteps() {
  const { getRequest, postRequest } = useRequest()

  const become = (state: number, stateName: string, told: string): Partial<Registration> => {
    showToast(told)
    return { state, stateName }
  }
  const cancelled = (told: string) => become(S.cancelled, '已取消', told)
  const returned = (told: string) => become(S.returning, '售后待审核', told)

  const agrees = async (content: string) => (await showModal({ content })).confirm
  const send = async (path: string, body: Record<string, Loose>) =>
    (await postRequest(path, body, true)).ok

  return {
    async cancel({ id }: Named) {
      if (!(await agrees('确认取消挂号吗'))) return undefined
      return (await send('/api/order/cancel', { id })) ? cancelled('挂号已取消') : undefined
    },
    /** He is told first how much of the fee comes back. */
    async giveBack({ id }: Named) {
      const message = await getRequest<{ refundRadio: Loose; refundMoney: Loose }>(
        '/api/rostering/v3/getRefundMsg',
        { orderId: id },
        true,
      )
      if (!message.ok) return undefined
      const { refundRadio, refundMoney } = message.data
      const content = same(refundRadio, 100)
        ? `退号将全额退还${refundMoney}元挂号费，是否确认退号`
        : `退号将只退${refundRadio}%挂号费，共计${refundMoney}元，是否确认退号`
      const answer = await showModal({ title: '是否退号', content, confirmText: '继续退号' })
      if (!answer.confirm) return undefined
      return (await send('/api/orderRefund/whole', { orderId: id }))
        ? returned('挂号已取消')
        : undefined
    },
    async confirmVisit({ id }: Named) {
      if (!(await agrees('是否确认已就诊？'))) return undefined
      return (await send('/api/order/selfConfirmRegisterOrder', { id }))
        ? become(S.seen, '已就诊', '已就诊')
        : undefined
    },
    /** The online registration asks once, paid or not. */
    async cancelAny({ id, state }: Pick<Registration, 'id' | 'state'>) {
      if (!(await agrees('确认取消预约吗'))) return undefined
      if (same(state, S.unpaid))
        return (await send('/api/order/cancel', { id })) ? cancelled('预约已取消') : undefined
      return (await send('/api/orderRefund/whole', { orderId: id }))
        ? returned('预约已取消')
        : undefined
    },
  }
}
