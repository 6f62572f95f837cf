/*
 * Counts the visitor's own orders by state for one answer, leaving out the order type named in
 * neOrderType; the completed count goes out as a string, the other three as numbers.
 */
import { same } from '@/rules/loose'
import { area } from '../platform'
import { orders } from '../tables/orders'

/** How many orders of a customer stand where. */
export default area(({ get }) => {
  get('/api/order/quantityCensus', ({ rows, visitor, data }) => {
    const own = rows(orders).filter(
      ({ uid, orderType }) => uid === visitor?.id && !same(orderType, data.neOrderType),
    )
    const count = (...states: number[]) => own.filter(({ state }) => states.includes(state)).length
    return {
      toBePaid: count(1),
      toBeShipped: count(3),
      toBeSignedIn: count(5),
      completed: String(count(7)),
    }
  })
})
