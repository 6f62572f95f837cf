import type { OrderLine } from '@/records/order'
import { same } from '@/rules/loose'
import type { Platform } from '../../platform'
import { OUTSIDE, refuse, table } from '../../table'
import type { KeptOrder } from '../order/orders'
import { cardOf, products } from '../product/products'

/** One visit of a service that was bought for several: each has a code of its own. */
export interface CardUse {
  /** Whoever knows the id of one on offer may take it. */
  id: number
  uid: number
  /** The order line that it was bought with. */
  orderProductId: number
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

/** 1 to be used, 2 used, 3 expired, 4 on offer. */
export function stateOfUse({ daysAgo }: Pick<Platform, 'daysAgo'>, use: CardUse): 1 | 2 | 3 | 4 {
  if (use.useTime) return 2
  if (use.expireTime < daysAgo(0)) return 3
  return (use.offeredAt ?? '') > daysAgo(GIVE_DAYS) ? 4 : 1
}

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
        title: line.title,
        pic: line.pic,
        merchantName: order.merchantName,
        money: String(line.salePrice),
        code: `CK${platform.secretId()}`,
        expireTime: platform.daysAgo(-days),
      })
    }
  })
}

/** A store serves one visit. */
export function redeemUse(
  platform: Platform,
  use: CardUse,
  by: { writeMerchant: string; useUser: string },
): void {
  if (stateOfUse(platform, use) !== 1) refuse('该次卡已使用、已过期或正在转赠')
  Object.assign(use, by, { useTime: platform.daysAgo(0) })
}
