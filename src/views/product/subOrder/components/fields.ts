import { amountFields } from '@/composables/orderAmounts'
import { buyerFields } from '@/composables/buyer'
import { rowFields } from '@/composables/orderRows'
import { storeFields } from '@/composables/servingStore'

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
