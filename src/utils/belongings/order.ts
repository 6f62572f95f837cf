import type { Belongings } from '../request/belongings'

export default {
  // The customer whom staff order for.
  role: ['vipParams', 'paymentUserInfo_key'],
} satisfies Belongings
