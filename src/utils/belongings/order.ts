import type { Belongings } from '../request/belongings'

export default {
  person: ['isAgreeXz'],
  // The customer whom staff order for.
  role: ['vipParams', 'paymentUserInfo_key'],
} satisfies Belongings
