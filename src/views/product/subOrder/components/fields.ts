import { buyerFields } from '@/composables/order/buyer'
import { amountFields } from '@/composables/order/orderAmounts'
import { rowFields } from '@/composables/order/orderRows'
import { storeFields } from '@/composables/order/servingStore'

/** What the order confirmation holds; the pages for addresses, stores and coupons write into it. */
export const orderFields = () => ({
  ...storeFields(),
  ...buyerFields(),
  ...rowFields(),
  ...amountFields(),
  /** The buyer would rather pick it up, where he may choose. */
  isZiti: false,
  /** When it is to be brought within the city: "3-8 9:00-10:00". */
  sendTimes: '',
})

export type OrderData = ReturnType<typeof orderFields>
