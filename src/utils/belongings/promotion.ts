/*
 * Files two storage keys under a person at one tenant.
 */
import type { Belongings } from '../request/belongings'

export default {
  personAtTenant: ['distribution', 'pidCode'],
} satisfies Belongings
