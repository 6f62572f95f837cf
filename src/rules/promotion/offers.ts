/** What every package of the promotion programme brings. */
export const benefits = [
  '专属福礼包',
  '自消费返现',
  '转介绍收益',
  '团队业绩奖励',
  '推荐奖励',
  '利润分红',
]
