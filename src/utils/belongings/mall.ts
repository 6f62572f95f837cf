/*
 * Lists the storage keys that belong to the tenant, whoever is signed in.
 */
import type { Belongings } from '../request/belongings'

export default {
  tenant: ['appName', 'productDiy', 'tabList'],
} satisfies Belongings
