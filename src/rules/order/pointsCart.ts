import { same } from '../loose'
import { orderTypes } from '../orderTypes'
import {
  chosenRows,
  groupRows,
  hindrance,
  hindrances,
  isWhole,
  type CartGroup,
  type CartRow,
  type choose,
  type settle,
} from './cart'

/** The cart of the points shop has rules of its own: what comes at once stands apart, and is ordered apart. */

const isInstant = ({ isTimely }: Pick<CartRow, 'isTimely'>) => same(isTimely, 1)

/** The rows by store, those that come at once after the others. */
export const groupPoints: typeof groupRows = (rows, remembered, current) => {
  const ordinary = rows.filter((row) => !isInstant(row))
  return [
    ...groupRows(ordinary, remembered, current),
    ...groupRows(rows.filter(isInstant), remembered, current).map((group) => ({
      ...group,
      merchantName: `${group.merchantName ?? ''}及时达`,
    })),
  ]
}

/** Anything goes together until it is settled; what can't be bought can only be chosen to be deleted. */
export const choosePoints: typeof choose = (groups, { group, row }, { isEdit } = {}) => {
  const chosen = chosenRows(groups)
  const tapped = row ? [row] : (group?.list ?? groups.flatMap(({ list }) => list))
  const barred = isEdit ? undefined : tapped.find(hindrance)
  if (barred) return { chosen, refusal: barred.title + hindrances[hindrance(barred)!] }
  const isMarked = row ? row.isActive : group ? isWhole(group) : groups.every(isWhole)
  const rest = chosen.filter((each) => !tapped.includes(each))
  return { chosen: isMarked ? rest : [...rest, ...tapped] }
}

/** One order goes to one store, at once or not. */
export const settlePoints: typeof settle = (groups: CartGroup[]) => {
  const rows = chosenRows(groups)
  const [first] = rows
  if (!first) return { refusal: '未选择结算商品' }
  if (rows.some((row) => isInstant(row) !== isInstant(first)))
    return { refusal: '及时达商品和非及时达商品不能一起下单', isModal: true }
  if (rows.some(({ merchantId }) => !same(merchantId ?? '', first.merchantId ?? '')))
    return { refusal: '门店与门店之间不能一起下单', isModal: true }
  const ids = rows.map(({ id }) => id).join()
  return { order: { ids, orderType: orderTypes.points, merchantId: first.merchantId } }
}
