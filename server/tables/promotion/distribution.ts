import { table } from '../../table'

/** What somebody who wants to promote has told of himself; one that was refused is gone. */
export interface Application {
  uid: number
  /** The grade that he applies for. */
  level: 1 | 2
  isAccepted: boolean
  title: string
  phone: string
  address: string
}
export const applications = table<Application>('promoterApplications', () => [], {
  ownerOf: ({ uid }) => uid,
  onceBy: ({ uid, level }) => [uid, level],
  join: (kept, { isAccepted }) => {
    kept.isAccepted ||= isAccepted
  },
})

/** What a promoter has noted about a customer of his. */
export const customerNotes = table<{ by: number; uid: number; text: string }>(
  'customerNotes',
  () => [],
  { ownerOf: ({ uid }) => uid, onceBy: ({ by, uid }) => [by, uid] },
)

/** How the tenant's promotion programme works. */
export const distribution = table('distribution', () => [
  {
    distributionIsOpen: '1',
    distributionIsExamine: 1,
    distributionApply: 1,
    // So many customers brought.
    distributionType: 4,
    distributionValue: 5,
    distributionNeedParam: '1,2,7',
    salesStatisticsMethod: '4,1',
    distributionIsSubCommission: 0,
    distributionSmallShopOpen: 1,
  },
])
