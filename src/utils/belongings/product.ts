/*
 * Files two storage keys under the person alone, not per tenant.
 */
import type { Belongings } from '../request/belongings'

export default {
  person: ['HISTORYS', 'mergeProduct'],
} satisfies Belongings
