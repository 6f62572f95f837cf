import type { Belongings } from '../request/belongings'

export default {
  // Whom somebody has looked up at the door of a contest: names and numbers go with every sign-out.
  role: ['signInfo'],
} satisfies Belongings
