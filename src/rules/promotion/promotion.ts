import type { Loose } from '@/records/loose'
import { same } from '@/rules/loose'
import { cents, yuan } from '@/rules/money'

/** How the tenant's promotion programme works. */
export interface Distribution {
  distributionIsExamine?: Loose
  distributionApply?: Loose
  /** What has to be reached first: 0 nothing, 1 money spent, 2 orders, 4 friends brought. */
  distributionType?: Loose
  distributionValue?: Loose
  userValue?: Loose | null
  /** The digits of the details that an applicant gives. */
  distributionNeedParam?: string
  salesStatisticsMethod?: string
  distributionIsSubCommission?: Loose
}

const thresholds: Record<string, { need: string; unit: string; progress: string }> = {
  1: { need: '需要订单总金额', unit: '元', progress: '累计完成金额' },
  2: { need: '需要订单总数量', unit: '单', progress: '累计完成' },
  4: { need: '推荐用户注册数', unit: '人', progress: '累计邀请注册' },
}

/** How far somebody is from what the programme asks for; nothing when it asks for nothing. */
export function thresholdOf({ distributionType, distributionValue, userValue }: Distribution) {
  if (same(distributionType, 0)) return undefined
  const [whole, done] = [distributionValue ?? 0, userValue ?? 0]
  const share = (Number(done) / Number(whole)) * 100
  return {
    ...(thresholds[String(distributionType)] ?? { need: '', unit: '', progress: '' }),
    whole,
    done,
    left: Number(yuan(Math.max(0, cents(whole) - cents(done)))),
    percent: Number.isFinite(share) ? Math.min(100, Math.trunc(share)) : 100,
  }
}

const saleTypes = [
  { code: '4', name: '自购' },
  { code: '1', name: '直推' },
  { code: '2', name: '分销商' },
  { code: '3', name: '间推' },
]

/** The kinds of orders that the tenant tells apart, after "all of them". */
export function saleTabs(programme: Distribution): { code: string; name: string }[] {
  const { salesStatisticsMethod, distributionIsSubCommission } = programme
  const codes = (
    salesStatisticsMethod || (same(distributionIsSubCommission, 1) ? '1,4' : '1,2')
  ).split(',')
  return [{ code: '', name: '全部' }, ...saleTypes.filter(({ code }) => codes.includes(code))]
}

/** What an amount to be taken out is refused for; nothing when it can go. */
export function withdrawalProblem(
  amount: string,
  { able, least }: { able: Loose; least: Loose },
): string | undefined {
  if (!/^\d+(\.\d{1,2})?$/.test(amount) || !cents(amount)) return '请输入提现金额'
  if (cents(amount) > cents(able)) return '提现金额不能大于可提金额'
  return cents(amount) < cents(least) ? '提现金额不能低于最小提现金额' : undefined
}

/** The periods of reports on sales, by the number that the server knows them by. */
export const salePeriods = ['今天', '本周', '本月', '季度', '今年'].map((name, index) => ({
  name,
  dayType: index + 1,
}))

interface SaleKind {
  name: string
  income: string
  route?: string
}
export const saleKinds: Record<string, SaleKind> = {
  1: { name: '合伙人', income: '佣金', route: '/promote/sales/sales' },
  2: { name: '服务', income: '服务提成' },
  3: { name: '个人', income: '销售提成', route: '/promote/performance/personal/index' },
  4: { name: '团队', income: '团队奖励', route: '/promote/performance/team/index' },
  5: { name: '直播间', income: '直播间提成' },
  6: { name: '公会', income: '公会提成' },
}
