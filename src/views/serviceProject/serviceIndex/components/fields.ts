import { rosterFields } from '@/composables/clinic/roster'
import { amountFields } from '@/composables/order/orderAmounts'
import type { Therapist } from '@/records/appointment'
import type { RosterSlot, Shift } from '@/records/clinic'
import type { Relative } from '@/records/relative'
import type { Store } from '@/records/store'
import { payWays } from '@/rules/clinic/appointment'

/** What a booking holds; the pages for therapists, people and coupons write into it. */
export const bookingFields = () => ({
  ...rosterFields<{ timeObj: Shift; timeListObj: RosterSlot }>(),
  ...amountFields(),
  projectId: '',
  skuId: '',
  /** The order line of a service that was bought before: nothing is paid then. */
  orderProductId: '',
  orderProductNum: '',
  merchant: {} as Partial<Store>,
  /** The therapist. */
  doctor: {} as Partial<Therapist>,
  /** Those who come. */
  family: [] as Relative[],
  /** The user has people to choose from. */
  isHavefamily: false,
  /** The way of paying that he prefers. */
  payType: payWays.online as number,
  /** How many are bought and booked; 0 while the field is empty. */
  initNum: 1,
  showPop: false,
  agree: false,
})

export type BookingData = ReturnType<typeof bookingFields>
