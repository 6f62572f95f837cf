import type { Call } from '../../platform'

/** Orders that hold no goods: each kind finds and shows its own. */
const kinds: ((call: Call) => unknown)[] = []

/** Lets "/api/order/detail" answer orders of another kind; `find` answers nothing for all others. */
export const showOrders = (find: (call: Call) => unknown) => void kinds.push(find)

export function otherOrder(call: Call): unknown {
  for (const find of kinds) {
    const order = find(call)
    if (order) return order
  }
  return undefined
}
