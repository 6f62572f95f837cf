import type { Belongings } from '../request/belongings'

export default {
  tenant: ['distribution'],
} satisfies Belongings
