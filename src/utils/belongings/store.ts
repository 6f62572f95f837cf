import type { Belongings } from '../request/belongings'

export default {
  person: ['MERCHANT', 'smallShop', 'user_merchantId'],
  role: ['manage_merchant'],
  tenant: ['MERCHANT', 'smallShop', 'user_merchantId', 'defaultMerchant'],
} satisfies Belongings
