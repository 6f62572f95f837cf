/*
 * Works out how a booking can be paid and takes it from a purchase row to a paid order. The
 * store's rule and the customer's choice give the way of paying, which decides the quantity. For
 * an online payment `purchase` supplies the row ids, `useOrderAmounts` the sums, and `usePayment`
 * runs the steps from `ready` through `make` and `start` to `paid`. The page calls `load` whenever
 * service or store have changed, and gets everything back as one reactive object.
 */
import { computed, reactive } from 'vue'
import { useConfig } from '@/app/config'
import { useOrderAmounts } from '@/composables/order/orderAmounts'
import { openOrder, sharerOfOrder, usePayment } from '@/composables/order/payment'
import { onLoad, onShow } from '@/kit/page'
import { redirectTo } from '@/kit/pages'
import type { Loose } from '@/records/loose'
import { payWays } from '@/rules/clinic/appointment'
import { yuan } from '@/rules/money'
import { orderTypes } from '@/rules/orderTypes'
import { getStorage, isAuth, payOrder, type Data, type Reply } from '@/utils/request'
import { appointmentSuccess } from '@/utils/requestmessage'
import type { BookingData } from './fields'
import { usePurchase } from './purchase'
import type { useServiceStore } from './store'

export type Payment = ReturnType<typeof useBookingPayment>

/**
 * How a booking is paid: online with an order of its own, which `save` sends, or at the store, as that wants
 * it or else its customer. A service that was bought before is paid.
 */
export function useBookingPayment(
  data: BookingData,
  { service, rule }: Pick<ReturnType<typeof useServiceStore>, 'service' | 'rule'>,
  save: (order: Data) => Promise<Reply<Loose>>,
) {
  const { fetchConfig } = useConfig()

  const isBought = computed(() => !!data.orderProductId)
  // A rule that hasn't arrived, or that names no number, counts as `either`, so until then the
  // customer's own choice stands.
  const allowed = computed(() => Number(rule.value?.payType) || payWays.either)
  const isChoice = computed(() => allowed.value === payWays.either)
  const way = computed(() => (isChoice.value ? data.payType : allowed.value))
  const isOnline = computed(() => !isBought.value && way.value === payWays.online)
  // With `initNum` 3 this gives 3 online but 1 at the store. A service bought before takes the
  // number from its order line, and 1 where that is empty.
  const quantity = computed(() => {
    if (isBought.value) return Number(data.orderProductNum) || 1
    return isOnline.value ? data.initNum : 1
  })

  // The rows are passed as a function because `order` is declared only further down; reading it
  // before that line has run would throw.
  const { amounts, used, usesPoints, loadCoupon, loadBalances, lostMeans, hasAskedBalances } =
    useOrderAmounts(
      data,
      () => ({
        rows: [{ price: service.value?.actualPrice ?? 0, quantity: data.initNum }],
        orderType: orderTypes.service,
        isFixed: order.isFixed.value,
      }),
      { takesOffline: false },
    )
  const purchase = usePurchase(data, () => service.value, { loadCoupon })

  /** A visitor has none yet; they are asked for when he is back from signing in. */
  const loadMeans = () => (isBought.value || !isAuth() ? undefined : loadBalances())
  function load(): void {
    if (isBought.value) return
    void purchase.load()
    void loadMeans()
  }
  // The balances wait for the config here, whereas `onShow` asks for them at once.
  onLoad(() => void fetchConfig().then(loadMeans))
  onShow(() => {
    void loadMeans()
    // A visitor who comes back from signing in has no purchase yet.
    if (service.value && isOnline.value && !purchase.ids.value && !order.isFixed.value)
      void purchase.load()
  })

  const order = usePayment({
    ready,
    sum: () => amounts.value,
    // The order is saved only after `appointmentSuccess` has settled; if that rejects, nothing is
    // sent.
    async make() {
      await appointmentSuccess()
      return save({
        ...used(),
        ids: purchase.ids.value,
        mode: 1,
        orderType: orderTypes.service,
        version: '2',
        scene: getStorage('scene'),
        merchantId: data.merchant.id,
        pid: sharerOfOrder(),
      })
    },
    // Only the wallet's share goes along, turned into yuan; without one it is 0.
    start: (id) => payOrder(id, { balance: yuan(amounts.value.wallet ?? 0) }),
    paid: (orderId) => redirectTo('/serviceProject/success/index', { orderId }),
    open: openOrder,
  })
  // The checks run in this order since a purchase can't load without its service. Ids still empty
  // after a second try, as with a quantity of 0, stop the payment.
  async function ready(): Promise<boolean> {
    if (!(await service.isKnown('项目'))) return false
    if (!purchase.ids.value) await purchase.load()
    return !!purchase.ids.value && hasAskedBalances()
  }

  return reactive({
    isBought,
    isChoice,
    way,
    isOnline,
    quantity,
    amounts,
    usesPoints,
    lostMeans,
    purchase,
    load,
    isOrdered: computed(() => !!order.orderId.value),
    notice: order.notice,
    pay: order.submit,
    busy: order.busy,
  })
}
