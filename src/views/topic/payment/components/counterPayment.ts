import { useForm } from '@/composables/form'
import { usePayment } from '@/composables/order/payment'
import { showModal } from '@/kit/dialogs'
import type { Loose } from '@/records/loose'
import {
  getStorage,
  hasPaid,
  isLogins,
  payOrder,
  receipt,
  removeStorage,
  setStorage,
  type Reply,
} from '@/utils/request'

export const paymentFields = () => ({
  money: '',
  note: '',
  /** The store has settled the amount. */
  isLocked: false,
})

/** The payment that was begun last, until it is known to be paid. */
interface Begun {
  id: Loose
  begun: number
  payee: string
  money: string
  note: string
}
const KEPT = 'counterPayment'
/** Nobody goes on with it later than this. */
const HOUR = 3_600_000

interface Counter {
  /** Whom it is for: a payment to another counter is another one. */
  payee: () => string
  /** A receipt is paid by phone, an order also on the cashier page. */
  door: () => 'order' | 'receipt'
  save: () => Promise<Reply<Loose>>
  paid: () => void
}

/**
 * A payment at a counter. Whoever scans its code again, or loads the app anew, doesn't pay twice; another
 * amount or another note is another payment.
 */
export function useCounterPayment(
  data: ReturnType<typeof paymentFields>,
  { payee, door, save, paid }: Counter,
) {
  const { begin, isTouched } = useForm(data, { fields: ['money', 'note'] })
  const described = ({ money, note }: Pick<Begun, 'money' | 'note'> = data) =>
    JSON.stringify([money, note])
  /** What was last paid for. */
  let former = ''

  const payment = usePayment({
    async make() {
      const reply = await save()
      const { money, note } = data
      if (reply.ok) keep({ id: reply.data, begun: Date.now(), payee: payee(), money, note })
      return reply
    },
    start: (id) => (door() === 'receipt' ? receipt(id) : payOrder(id)),
    check: (id, isUnderWay) => hasPaid[door()](id, isUnderWay),
    paid() {
      if (described() !== former) return void tellFormer()
      removeStorage(KEPT)
      paid()
    },
  })
  const keep = (begun: Begun) => setStorage(KEPT, begun)
  const kept = () => getStorage<Begun | ''>(KEPT) || undefined

  /** Whoever has typed another amount since learns that it was the former one that he has paid. */
  async function tellFormer(): Promise<void> {
    const begun = kept()
    if (!begun) return
    removeStorage(KEPT)
    payment.letGo()
    const content = `您刚才的付款￥${begun.money}已成功，请勿重复付款`
    await showModal({ content, showCancel: false, confirmText: '我知道了' })
    if (!data.isLocked) begin({ money: '', note: '' })
  }

  /** Goes on with what was begun here before. */
  async function takeUpFormer(): Promise<void> {
    const begun = kept()
    if (!begun || begun.payee !== payee() || Date.now() - begun.begun > HOUR) return
    if (!isTouched()) begin({ money: begun.money, note: begun.note })
    former = described(begun)
    // After a reload the page still holds it, and asks how it stands when it shows.
    if (payment.orderId.value) return
    if (await payment.takeUp(begun.id)) await tellFormer()
  }

  async function submit(): Promise<void> {
    if (!isLogins(true)) return
    const wanted = described()
    if (wanted !== former && !(await payment.giveUp())) return
    former = wanted
    await payment.submit()
  }

  return { busy: payment.busy, isUnconfirmed: payment.isUnconfirmed, takeUpFormer, submit }
}
