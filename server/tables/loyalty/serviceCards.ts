import { OUTSIDE, table } from '../../table'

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

const picture = `${OUTSIDE}/static/product/lotus_mint.png`

export const cardUses = table<CardUse>(
  'cardUses',
  (platform) => {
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
  },
  { stays: true },
)
