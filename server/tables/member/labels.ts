/*
 * Holds the labels for customers and the groups they stand in, tied by groupId. Group 0 has no row
 * among the groups.
 */
import type { Label } from '@/records/member'
import { table } from '../../table'

/** What staff call a customer by; group 0 holds the common labels. */
export interface KeptLabel extends Label {
  groupId: number
}

/**
 * Ids count up from `first`, so runs must not overlap: six names from 6601 end at 6606, and the
 * next run starts at 6607.
 */
const named = (first: number, groupId: number, names: string[], authId = 1): KeptLabel[] =>
  names.map((label, index) => ({ id: first + index, label, groupId, authId }))

/**
 * Notes on customers refer to these ids, so a name put in the middle of a run changes what they
 * mean.
 */
export const labels = table<KeptLabel>('labels', () => [
  ...named(6601, 0, ['老顾客', '爱喝绿茶', '送礼', '对价格敏感', '周末到店', '企业采购'], 1),
  ...named(6607, 0, ['带朋友来', '喜欢礼盒', '要发票', '常看直播', '住在附近', '新客'], 1),
  ...named(6621, 6611, ['高意向', '待跟进', '暂无需求']),
  ...named(6631, 6612, ['龙井', '乌龙', '普洱', '花草茶']),
  ...named(6641, 6613, ['男士', '女士'], 0),
])

export const labelGroups = table<{ id: number; groupName: string; authId: number }>(
  'labelGroups',
  () => [
    { id: 6611, groupName: '购买意向', authId: 1 },
    { id: 6612, groupName: '口味', authId: 1 },
    { id: 6613, groupName: '称呼', authId: 0 },
  ],
)
