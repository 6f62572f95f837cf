import type { Belongings } from '../request/belongings'

export default {
  person: ['isShowBalance'],
  tenant: ['appName', 'productDiy', 'tabList'],
} satisfies Belongings
