import type { Loose } from '@/records/loose'

/** Where customers come from: the names of the sources with their fields, in the order of the chart. */
const sources = [
  ['素材分享', 'materialShareUsers'],
  ['活动报名', 'matchEnlistUsers'],
  ['名片分享', 'cardShareUsers'],
  ['商品分享', 'productShareUsers'],
  ['店铺分享', 'merchantShareUsers'],
  ['文章分享', 'cmsContentShareUsers'],
  ['小程序分享', 'programShareUsers'],
  ['小程序搜索', 'wechatGroupUsers'],
  ['公众号分享', 'programUsers'],
  ['公众号搜索', 'officialAccountUsers'],
  ['企微活码', 'companyWechatCodeUsers'],
  ['微信活码', 'wechatCodeUsers'],
  ['线下客户', 'manualRecordingUsers'],
  ['5G消息', 'fiveUsers'],
  ['合伙人招募', 'partnerUsers'],
] as const

export type SourceCounts = Record<string, Loose | null | undefined>

/** The sources that brought somebody, the largest first, each with its share in percent. */
export function sharesOf(counts: SourceCounts) {
  const all = sources.map(([name, field]) => ({ name, value: Number(counts[field]) || 0 }))
  const total = all.reduce((sum, { value }) => sum + value, 0)
  return all
    .filter(({ value }) => value > 0)
    .map((source) => ({ ...source, proportion: ((source.value / total) * 100).toFixed(2) }))
    .toSorted((a, b) => b.value - a.value)
}
