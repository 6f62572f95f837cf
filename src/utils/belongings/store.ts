import type { Belongings } from '../request/belongings'

export default {
  person: ['MERCHANT', 'smallShop', 'user_merchantId'],
  role: ['manage_merchant', 'cwSetDefaultConfig'],
  tenant: ['MERCHANT', 'smallShop', 'user_merchantId', 'defaultMerchant'],
} satisfies Belongings
