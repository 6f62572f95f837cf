import { drawings } from '../drawings'
import { article } from '../places'

/** What presents the two grades of promoters, from top to bottom. */
export default drawings([
  ['grade1_1', () => article('shopping-bags')],
  ['grade1_2', () => article('money-bag')],
  ['grade1_3', () => article('trophy')],
  ['grade2_1', () => article('handshake')],
  ['grade2_2', () => article('purse')],
  ['grade2_3', () => article('party-popper')],
])
