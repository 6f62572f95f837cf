import type { OrderLine } from '@/records/order'
import { same } from '@/rules/loose'
import type { Platform } from '../../platform'
import { type CardUse, cardUses } from '../../tables/loyalty/serviceCards'
import type { KeptOrder } from '../../tables/order/keptOrder'
import { lineOf, orders } from '../../tables/order/orders'
import { isCancelled, piecesBack, waitsForGroup } from '../../tables/order/orderState'
import { cardOf, products } from '../../tables/product/products'

/** Days that a friend has to take it. */
const GIVE_DAYS = 7

type Rows = Pick<Platform, 'rows' | 'daysAgo'>

/** The visits that a line of an order was bought for, whoever has them now. */
export const usesOf = ({ rows }: Pick<Platform, 'rows'>, lineId: unknown): CardUse[] =>
  rows(cardUses).filter(({ orderProductId }) => orderProductId === lineId)

/** The order that a visit was bought with. */
export const orderOf = (
  { rows }: Pick<Platform, 'rows'>,
  { orderProductId }: CardUse,
): KeptOrder | undefined =>
  rows(orders).find(({ purchases }) => purchases.some(({ id }) => id === orderProductId))

/**
 * Codes rest while their buyer wants his money back, and end with what was paid back, in whosever hands
 * they are. Of several cards the last ones go first, but none that was used already.
 */
function isTakenBack(platform: Rows, use: CardUse): boolean {
  const { orderProductId } = use
  const order = orderOf(platform, use)
  if (!order) return false
  if (isCancelled(order) || waitsForGroup(order, platform)) return true
  const uses = usesOf(platform, orderProductId)
  const { quantity } = lineOf(order, orderProductId)
  const back = (uses.length / quantity) * piecesBack(order, orderProductId, platform)
  const unused = uses.filter(({ useTime }) => !useTime)
  return unused.indexOf(use) >= unused.length - back
}

/** 1 to be used, 2 used, 3 expired or taken back, 4 on offer. */
export function stateOfUse(platform: Rows, use: CardUse): 1 | 2 | 3 | 4 {
  if (use.useTime) return 2
  if (use.expireTime < platform.daysAgo(0) || isTakenBack(platform, use)) return 3
  return (use.offeredAt ?? '') > platform.daysAgo(GIVE_DAYS) ? 4 : 1
}

export const newCode = ({ secretId }: Pick<Platform, 'secretId'>): string => `CK${secretId()}`

/** A paid service for several visits becomes as many codes. */
export function issueCards(platform: Platform, order: KeptOrder): void {
  order.products.forEach((line: OrderLine, index) => {
    if (!same(line.cardRule, 2)) return
    const product = platform.rows(products).find(({ id }) => id === line.id)!
    const days = Number(cardOf(product).cardExpire)
    for (let visit = 0; visit < (product.uses ?? 1) * line.quantity; visit++) {
      platform.rows(cardUses).push({
        id: platform.secretId(),
        uid: order.uid,
        orderProductId: order.purchases[index]!.id,
        productId: line.id,
        title: line.title,
        pic: line.pic,
        merchantName: order.merchantName,
        money: String(line.salePrice),
        code: newCode(platform),
        expireTime: platform.daysAgo(-days),
      })
    }
  })
}
