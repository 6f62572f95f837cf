/*
 * Turns lists of job names into a tree of two levels, with ids made from their places.
 */
import type { Industry } from '@/records/industry'

const names: [name: string, jobs: string[]][] = [
  ['销售', ['客户顾问', '销售经理', '大客户经理', '渠道经理', '门店店长', '导购']],
  ['市场', ['市场专员', '品牌经理', '新媒体运营', '活动策划']],
  ['产品与设计', ['产品经理', '包装设计师', '打样工程师']],
  ['服务', ['客服专员', '售后工程师', '茶艺师', '健康顾问']],
  ['管理', ['总经理', '运营总监', '行政主管', '财务主管']],
]

/** What people call their work on business cards. */
export const positions: Industry[] = names.map(([name, jobs], index) => {
  // The second group is 200 and its third job 203; a hundredth job would take the next group's id.
  const id = 100 * (index + 1)
  return { id, name, children: jobs.map((job, place) => ({ id: id + place + 1, name: job })) }
})
