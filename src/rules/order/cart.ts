import type { Config } from '@/records/config'
import type { Loose } from '@/records/loose'
import type { Purchase } from '@/records/purchase'
import type { Store } from '@/records/store'
import { CITY, isGoods, waysOf } from '../delivery'
import { same } from '../loose'
import { cents, yuan } from '../money'
import { kindOfOrder } from './checkout'

/** A row of the cart as its page shows it. */
export interface CartRow extends Purchase {
  isActive: boolean
}

/** What one store, or one small shop of a store, has in the cart. */
export interface CartGroup extends Pick<
  Purchase,
  'merchantId' | 'merchantName' | 'shopId' | 'shopName'
> {
  list: CartRow[]
}

/** What is selected outlives the page; a row whose delivery has changed is another one. */
export type RememberedRow = Pick<Purchase, 'id' | 'deliverWay'>

export const isSeller = (a: Partial<CartGroup>, b: Partial<CartGroup>): boolean =>
  same(a.merchantId ?? '', b.merchantId ?? '') && same(a.shopId ?? '', b.shopId ?? '')

/** Why a row can be neither bought nor changed. */
export function hindrance(row: Purchase): 'soldOut' | 'invalid' | 'ended' | undefined {
  if (Number(row.store) <= 0) return 'soldOut'
  if (same(row.isInvalid, 1)) return 'invalid'
  return same(row.activityState, 0) ? 'ended' : undefined
}

/** The quantity that takes the place of one which cannot be bought, and why. */
export function tooMany({ store, maxBuy }: Purchase, quantity: number) {
  if (Number(maxBuy) > 0 && quantity > Number(maxBuy))
    return { limit: Number(maxBuy), text: `非常的抱歉，本产品最多可购买${maxBuy}` }
  if (quantity > Number(store))
    return { limit: Number(store), text: `非常的抱歉，本产品库存量剩余${store}` }
  return undefined
}

export const hindrances = {
  soldOut: '商品已售罄',
  invalid: '商品已下架或失效',
  ended: '活动已结束',
}

/** The rows by store and small shop, in their order; those of no store are the current store's. */
export function groupRows(
  rows: Purchase[],
  remembered: RememberedRow[] = [],
  current?: Pick<Store, 'id' | 'title'>,
): CartGroup[] {
  const groups: CartGroup[] = []
  for (const purchase of rows) {
    const isOwn = !!purchase.merchantId
    const merchantId = isOwn ? purchase.merchantId : current?.id
    const merchantName = isOwn ? purchase.merchantName : current?.title
    const wasChosen = remembered.some(
      ({ id, deliverWay }) => id === purchase.id && deliverWay === purchase.deliverWay,
    )
    const isActive = wasChosen && !hindrance(purchase)
    const row = { ...purchase, merchantId, merchantName, isActive }
    const { shopId, shopName } = row
    let group = groups.find((each) => isSeller(each, row))
    if (!group) groups.push((group = { merchantId, merchantName, shopId, shopName, list: [] }))
    group.list.push(row)
  }
  return groups
}

const rowsOf = (groups: CartGroup[]) => groups.flatMap(({ list }) => list)

export const chosenRows = (groups: CartGroup[]): CartRow[] =>
  rowsOf(groups).filter(({ isActive }) => isActive)

export const isWhole = ({ list }: CartGroup): boolean => list.every(({ isActive }) => isActive)

/** The codes that stand in every one of the lists. */
export const getTheSame = (lists: number[][]): number[] =>
  (lists[0] ?? []).filter((code) => lists.every((list) => list.includes(code)))

const formOf = ({ productForm = 1 }: Purchase) => Number(productForm)
const activityOf = ({ activityType }: Purchase) => Number(activityType) || 99

/** What was tapped: a row, a group, or everything. */
export interface Tap {
  group?: CartGroup
  row?: CartRow
}

export interface CartRules {
  /** Rows are chosen to be deleted: nearly all of them go together. */
  isEdit?: boolean
  /** Goods, services and activities may be chosen together, as staff may. */
  mixesKinds?: boolean
}

interface Choice {
  chosen: CartRow[]
  refusal?: string
}

/**
 * What is chosen after a tap, and why it was refused. One order goes to one store: whoever taps in
 * another store has left the former one's rows, even when the tap is then refused.
 */
export function choose(groups: CartGroup[], tap: Tap, rules: CartRules = {}): Choice {
  const { group, row } = tap
  const { isEdit, mixesKinds } = rules
  const tapped = row ? [row] : (group?.list ?? rowsOf(groups))
  let kept = chosenRows(groups)
  if (tapped.every(({ isActive }) => isActive))
    return { chosen: kept.filter((each) => !tapped.includes(each)) }

  const refuse = (refusal: string) => ({ chosen: kept, refusal })
  // Where every store has chosen rows, mostly the only one, these set the activity.
  const isBound = groups.every(({ list }) => list.some(({ isActive }) => isActive))
  const activity = activityOf((isBound && kept[0]) || tapped[0]!)
  const added: CartRow[] = []
  for (const each of tapped) {
    if (!isEdit) {
      const reason = hindrance(each)
      if (reason) return refuse(each.title + hindrances[reason])
      if (!group && groups.length > 1) return refuse('门店与门店之间不能一起下单')
      const isMixed = tapped.some((other) => formOf(other) !== formOf(each))
      if (isMixed && !mixesKinds) return refuse('不同类型产品不支持一起下单')
    }
    if (group && kept.some(({ merchantId }) => !same(merchantId, each.merchantId))) kept = []
    const common = getTheSame([...kept, ...added].map(waysOf))
    const fits =
      !common.length ||
      (waysOf(each).some((way) => common.includes(way)) &&
        (mixesKinds || activityOf(each) === activity))
    if (!isEdit && !fits) return refuse('暂不支持一起下单')
    const neighbour = row && group?.list.find(({ isActive }) => isActive)
    if (neighbour && !mixesKinds && formOf(neighbour) !== formOf(each))
      return refuse('不同类型产品不支持一起下单')
    added.push(each)
  }
  return { chosen: [...new Set([...kept, ...added])] }
}

const amountOf = (rows: CartRow[]) =>
  rows.reduce((sum, { price, quantity }) => sum + cents(price) * (quantity || 0), 0)

export const totalsOf = (rows: CartRow[]) => ({
  count: rows.length,
  money: yuan(amountOf(rows)),
  integral: rows.reduce((sum, { integral, quantity }) => sum + Number(integral || 0) * quantity, 0),
})

/**
 * What each group still lacks, in cents: to the least that may be ordered, and to free shipping. What
 * is chosen counts for the groups below it too.
 */
export function shortfalls(groups: CartGroup[], config: Config) {
  let sum = 0
  return groups.map(({ list }) => {
    const amount = amountOf(list.filter(({ isActive }) => isActive))
    sum += amount
    const reached = amount ? sum : 0
    return {
      merchantMoney: cents(config.Min_Order_Money) - reached,
      freeShipping: cents(config.Free_Shipping) - reached,
    }
  })
}

/** What a group's head says of its shortfall; nothing where the tenant sets no limits. */
export function shortfallHint(
  { merchantMoney, freeShipping }: ReturnType<typeof shortfalls>[number],
  config: Config,
): { text: string; isShort: boolean } | undefined {
  if (merchantMoney > 0) return { text: `还差${yuan(merchantMoney)}元下单`, isShort: true }
  if (!(cents(config.Express_Fee) > 0 && cents(config.Free_Shipping) > 0)) return undefined
  return freeShipping > 0
    ? { text: `还差${yuan(freeShipping)}元包邮`, isShort: true }
    : { text: '已免运费', isShort: false }
}

interface Settling extends CartRules {
  config: Config
  /** The cart of the points shop. */
  isPoints: boolean
  /** The store that the customer is bound to. */
  boundStore?: Loose
}

interface Settlement {
  /** What the order confirmation is opened with. */
  order?: { ids: string; shopId?: Loose; orderType: number; merchantId?: Loose }
  /** Why there is none. */
  refusal?: string
  /** The reason needs more than a glance. */
  isModal?: boolean
}

/** What becomes of the chosen rows. */
export function settle(groups: CartGroup[], settling: Settling): Settlement {
  const { config, isPoints, boundStore, mixesKinds } = settling
  const rows = chosenRows(groups)
  const goods = rows.filter(isGoods)
  if (!mixesKinds && goods.length && goods.length < rows.length)
    return { refusal: '暂不支持一起下单' }
  const missing = cents(config.Min_Order_Money) - amountOf(rows)
  if (cents(config.Min_Order_Money) && missing > 0) return { refusal: `还差${yuan(missing)}元下单` }
  const [seller] = rows
  if (!seller) return { refusal: '未选择结算商品' }
  if (!rows.every((row) => isSeller(row, seller)))
    return { refusal: '门店与门店之间不能一起下单', isModal: true }

  const isCity = (row: CartRow) => waysOf(row).includes(CITY)
  return {
    order: {
      ids: rows.map(({ id }) => id).join(),
      shopId: boundStore || rows.every(isCity) ? undefined : seller.shopId,
      orderType: kindOfOrder(rows, { isCity: rows.some(isCity), isPoints }),
      merchantId: boundStore || seller.merchantId,
    },
  }
}
