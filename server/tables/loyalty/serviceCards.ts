import type { OrderLine } from '@/records/order'
import { same } from '@/rules/loose'
import { orderStates } from '@/rules/order/order'
import type { Platform } from '../../platform'
import { OUTSIDE, table } from '../../table'
import { piecesBack, waitsForGroup } from '../../steps/order/orderRecord'
import { orders, type KeptOrder } from '../order/orders'
import { cardOf, products } from '../product/products'

/** One visit of a service that was bought for several: each has a code of its own. */
export interface CardUse {
  /** Whoever knows the id of one on offer may take it. */
  id: number
  uid: number
  /** The order line that it was bought with. */
  orderProductId: number
  /** Where it is used follows from it. */
  productId?: number
  title: string
  pic: string
  merchantName?: string
  specs?: string
  money: string
  code: string
  expireTime: string
  /** Since when it waits for a friend, and who gave it. */
  offeredAt?: string
  giver?: number
  useTime?: string
  writeMerchant?: string
  useUser?: string
}

/** Days that a friend has to take it. */
const GIVE_DAYS = 7

const picture = `${OUTSIDE}/static/product/lotus_mint.png`

export const cardUses = table<CardUse>('cardUses', (platform) => {
  const bought = (
    uid: number,
    line: number,
    title: string,
    money: string,
    visits: Partial<CardUse>[],
  ) =>
    visits.map((visit, index) => ({
      id: line * 100 + index,
      uid,
      orderProductId: line,
      productId: 2111,
      title,
      pic: picture,
      merchantName: '半夏养生',
      money,
      code: `CK${line}${index}8`,
      expireTime: platform.daysAgo(-120),
      ...visit,
    }))
  const used = (days: number) => ({
    useTime: platform.daysAgo(days),
    writeMerchant: '半夏养生·湖滨深夜馆',
    useUser: '周启明',
  })
  return [
    ...bought(1001, 29_011, '肩颈舒缓十次卡', '980.00', [
      used(40),
      used(12),
      ...Array.from({ length: 8 }, () => ({})),
    ]),
    ...bought(1003, 29_021, '艾灸温养五次卡', '690.00', [used(9), {}, {}, {}, {}]),
    ...bought(1003, 29_031, '足疗体验三次卡', '199.00', [
      used(60),
      { expireTime: platform.daysAgo(5) },
      { expireTime: platform.daysAgo(5) },
    ]),
  ]
})

type Rows = Pick<Platform, 'rows' | 'daysAgo'>

/** The visits that a line of an order was bought for, whoever has them now. */
export const usesOf = ({ rows }: Pick<Platform, 'rows'>, lineId: unknown): CardUse[] =>
  rows(cardUses).filter(({ orderProductId }) => orderProductId === lineId)

/**
 * Codes rest while their buyer wants his money back, and end with what was paid back, in whosever hands
 * they are. Of several cards the last ones go first.
 */
function isTakenBack(platform: Rows, use: CardUse): boolean {
  const { orderProductId } = use
  const isOurs = ({ id }: { id: number }) => id === orderProductId
  const order = platform.rows(orders).find(({ purchases }) => purchases.some(isOurs))
  if (!order) return false
  if (order.state === orderStates.cancelled || waitsForGroup(order, platform)) return true
  const uses = usesOf(platform, orderProductId)
  const { quantity } = order.products[order.purchases.findIndex(isOurs)]!
  const back = (uses.length / quantity) * piecesBack(order, orderProductId, platform)
  return uses.indexOf(use) >= uses.length - back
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
