import { table } from '../../table'

/** What an order that a promoter brought earns him; it is settled when the order is completed. */
export interface Commission {
  id: number
  uid: number
  money: string
  isSettled: boolean
  /** Paid out to his card. */
  isWithdrawn: boolean
  createDate: string
}

export const commissions = table<Commission>('commissions', ({ daysAgo }) =>
  [
    ['46.80', 64],
    ['120.00', 50],
    ['88.50', 41],
    ['19.90', 26],
    ['64.20', 17],
    ['32.00', 6],
    ['15.60', 2],
  ].map(([money, days], index) => ({
    id: 7001 + index,
    uid: 1004,
    money: String(money),
    isSettled: Number(days) > 15,
    isWithdrawn: Number(days) > 45,
    createDate: daysAgo(Number(days)),
  })),
)

/** How the tenant's promotion programme works. */
export const distribution = table('distribution', () => [
  {
    distributionIsOpen: '1',
    distributionIsExamine: 1,
    distributionApply: 1,
    distributionType: 0,
    distributionNeedParam: '1,2,7',
    salesStatisticsMethod: '4,1',
    distributionIsSubCommission: 0,
    distributionSmallShopOpen: 1,
  },
])
