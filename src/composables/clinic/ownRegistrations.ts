import { navigateTo } from '@/kit/pages'
import type { Registration } from '@/records/clinic'
import type { Loose } from '@/records/loose'
import { orderTypes } from '@/rules/orderTypes'
import { payOrders } from '@/utils/request'
import { useAction } from '../action'
import { usePagedList } from '../pagedList'

type Step = (order: Registration) => Promise<Partial<Registration> | undefined>

/** The user's numbers with doctors; `detail` is the page that shows one. */
export function useOwnRegistrations(
  detail: string,
  state: () => Loose | undefined = () => undefined,
) {
  const list = usePagedList<Registration>('/api/order/list', () => ({
    orderType: orderTypes.registration,
    state: state(),
  }))
  const open = ({ id }: Registration) => navigateTo(detail, { id })
  /** The list stays; only the row changes. */
  const { run, busy } = useAction(async (step: Step, order: Registration) => {
    Object.assign(order, await step(order))
  })
  /** Paid or not, its detail tells how it stands; where the payment was given up, one is open already. */
  const { run: pay, busy: isPaying } = useAction(async (order: Registration) => {
    if ((await payOrders(order.id, 'registered')) !== 'unpaid') open(order)
  })
  return { list, open, run, busy, pay, isPaying }
}
