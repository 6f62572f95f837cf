import { computed } from 'vue'
import { onLoad, thisPage } from '@/kit/page'
import { navigateTo } from '@/kit/pages'
import type { Registration, RegistrationDetail } from '@/records/clinic'
import type { Loose } from '@/records/loose'
import { patientOf } from '@/rules/clinic/registration'
import { orderTypes } from '@/rules/orderTypes'
import { payOrders } from '@/utils/request'
import { useAction } from '../action'
import { usePayment } from '../order/payment'
import { usePagedList } from '../pagedList'
import { useRecord } from '../record'

const payRegistration = (id: Loose) => payOrders(id, 'registered')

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
  const showPaid = (id: Loose) => navigateTo(detail, { id })
  const payment = usePayment({
    start: payRegistration,
    paid: showPaid,
    unconfirmed: showPaid,
  })
  async function pay({ id }: Registration): Promise<void> {
    await payment.pay(id)
    if (payment.state.is === 'gone') await list.reload()
  }
  return { list, open, run, busy, pay, isPaying: payment.busy }
}

/** The one that its page is about; `take` hears of it whenever it has been read. */
export function useOwnRegistration(take?: (order: RegistrationDetail) => void) {
  const { query } = thisPage()
  const order = useRecord<RegistrationDetail>(
    '/api/rostering/v3/register/info',
    () => ({ id: query.id }),
    { take },
  )
  onLoad(() => void order.load())

  const { run, busy } = useAction(async (step: (order: RegistrationDetail) => Promise<unknown>) => {
    if (await step(order.value!)) await order.load()
  })
  const payment = usePayment({ start: payRegistration, paid: order.load })
  async function pay(): Promise<void> {
    await payment.pay(query.id!)
    if (payment.state.is !== 'paid') await order.load()
  }
  const patient = computed(() => patientOf(order.value ?? {}))
  return { order, patient, run, busy: computed(() => busy.value || payment.busy.value), pay }
}
