import type { Belongings } from '../request/belongings'

export default {
  personAtTenant: ['distribution'],
} satisfies Belongings
