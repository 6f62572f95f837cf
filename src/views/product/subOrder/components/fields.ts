import { amountFields } from '@/composables/orderAmounts'
import { storeFields } from '@/composables/servingStore'
import type { Address } from '@/records/address'
import type { Loose } from '@/records/loose'
import type { Purchase } from '@/records/purchase'

/** What the order confirmation holds; the pages for addresses, stores and coupons write into it. */
export const orderFields = () => ({
  ...storeFields(),
  ...amountFields(),
  pageList: [] as Purchase[],
  address: {} as Partial<Address>,
  /** The buyer would rather pick it up, where he may choose. */
  isZiti: false,
  /** When it is to be brought within the city: "3-8 9:00-10:00". */
  sendTimes: '',
  /** Quoted for the address. */
  feeMoney: undefined as Loose | undefined,
  realName: '',
  phone: '',
  /** Of a buyer of goods from abroad, as his papers have it. */
  hwgName: '',
  cardNo: '',
  note: '',
  isShowView: false,
})

export type OrderData = ReturnType<typeof orderFields>
