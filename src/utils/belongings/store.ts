/*
 * Splits store keys by owner: defaultMerchant is the tenant's, the customer's chosen MERCHANT and
 * smallShop are personal there.
 */
import type { Belongings } from '../request/belongings'

export default {
  role: ['manage_merchant', 'cwSetDefaultConfig'],
  tenant: ['defaultMerchant'],
  personAtTenant: ['MERCHANT', 'smallShop', 'user_merchantId'],
} satisfies Belongings
