import { showToast } from '@/kit/dialogs'
import type { Loose } from '@/records/loose'
import { hasPaid, type Data, type PaymentEnd } from '@/utils/request'
import { failure as refusal } from '@/utils/request/reply'
import { balancePay } from '@/utils/route'
import { usePayment } from '../order/payment'
import { useRequest } from '../request'

interface Recharge {
  /** An offer or an amount; none where its user has been told what stands against it. */
  order: () => Data | false
  /** Told where the platform makes no order of it. */
  failure: string
  /** The money was given: `isLate` where that was known only when its user came back. */
  paid: (isLate: boolean) => unknown
  /** Perhaps it was given; the user has been told so. */
  unconfirmed: () => unknown
}

/** Puts money into the wallet; each tap recharges anew, once the former one is known not to be paid. */
export function useRecharge({ order, failure, paid, unconfirmed }: Recharge) {
  const { postRequest } = useRequest()
  let wanted: Data | false = false
  let end: PaymentEnd | undefined
  const payment = usePayment({
    async make() {
      const reply = await postRequest<Loose>('/api/rrLogs/rechargeDecision', wanted || {})
      if (!reply.ok || reply.data) return reply
      showToast(failure)
      return refusal('refused', failure)
    },
    start: async (id) => (end = await balancePay(id, '4')),
    check: hasPaid.recharge,
    async paid() {
      payment.letGo()
      await paid(end !== 'paid')
    },
    async unconfirmed() {
      showToast('充值结果确认中，请稍后查看余额')
      await unconfirmed()
    },
  })
  async function recharge(): Promise<void> {
    wanted = order()
    if (!wanted || !(await payment.giveUp())) return
    end = undefined
    await payment.submit()
    if (end === 'unpaid') payment.letGo()
  }

  return { recharge, busy: payment.busy }
}
