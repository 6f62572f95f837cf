import type { RefundOption, RefundReasons } from '@/records/afterSale'

const options = (first: number, ...labels: string[]): RefundOption[] =>
  labels.map((label, index) => ({ label, value: String(first + index) }))

export const reasons: RefundReasons = {
  refund: options(1, '不想要了', '拍错了，重新下单', '商家缺货', '没有按时发货', '与商家协商一致'),
  reason: options(11, '质量问题', '与页面描述不符', '审方失败', '少发或漏发', '七天无理由退货'),
  // The last three are ways that the store alone can choose.
  // prettier-ignore
  express: options(1, '云雀速运', '山海快递', '四方物流', '橙风快运', '邮政包裹', '同城急送', '自主配送', '门店自提', '无需物流'),
}
