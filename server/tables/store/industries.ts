/*
 * Expands a compact table into the two-level list of trades, numbering each child from its parent:
 * 食品茶饮 is 9100, so its third child, 点心零食, becomes 9103.
 */
import type { Industry } from '@/records/industry'

const names: [id: number, name: string, children: string[]][] = [
  [9100, '食品茶饮', ['茶叶茶具', '粮油生鲜', '点心零食', '酒水饮料']],
  [9200, '医疗健康', ['养生理疗', '中医诊所', '滋补保健', '护理器械']],
  [9300, '包装印刷', ['纸品包装', '智能标签', '商务印刷']],
  [9400, '礼品家居', ['礼品文创', '香氛洗护', '家居日用']],
  [9500, '文化教育', ['兴趣培训', '图书音像']],
  [9600, '生活服务', ['餐饮', '美容美发', '家政']],
]

/**
 * Ids follow position, so a child inserted midway renumbers those behind it, while store and
 * application records keep the old numbers.
 */
export const industries: Industry[] = names.map(([id, name, children]) => ({
  id,
  name,
  children: children.map((name, index) => ({ id: id + index + 1, name })),
}))
