import type { Platform } from '../../platform'
import { table } from '../../table'
import { isPromoter } from '../../steps/promotion/earners'

type Records = Pick<Platform, 'rows'>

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
export const applications = table<Application>('promoterApplications')

/** His application that is under review. */
export const openApplication = ({ rows }: Records, uid: number): Application | undefined =>
  rows(applications).find((row) => row.uid === uid && !row.isAccepted)

/** 0 for who promotes nothing, else 1 or 2. */
export function gradeOf(records: Records, uid?: number): 0 | 1 | 2 {
  if (!isPromoter(records, uid)) return 0
  const isSecond = ({ level, isAccepted, ...row }: Application) =>
    row.uid === uid && isAccepted && level === 2
  return records.rows(applications).some(isSecond) ? 2 : 1
}

/** What a promoter has noted about a customer of his. */
export const customerNotes = table<{ by: number; uid: number; text: string }>('customerNotes')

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
