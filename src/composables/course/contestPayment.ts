import type { Loose } from '@/records/loose'
import { hasPaid, payOrders, type PaidCheck, type PaymentEnd, type Reply } from '@/utils/request'

/** A place at a contest is paid by an order of its own, which `begin` asks the server for. */
export function useContestPayment(begin: (enlistId: Loose) => Promise<Reply<Loose>>) {
  let order: Loose | undefined
  const start = async (enlistId: Loose): Promise<PaymentEnd> => {
    const reply = await begin(enlistId)
    if (reply.ok) return payOrders((order = reply.data))
    return reply.why === 'lost' ? 'lost' : 'gone'
  }
  const check: PaidCheck = async (_, isUnderWay) =>
    order !== undefined && hasPaid.order(order, isUnderWay)
  return { start, check }
}
