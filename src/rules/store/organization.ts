import type { Loose } from '@/records/loose'
import { same } from '../loose'

/** A business by what it is: 5 packaging factory, 7 chip maker, else a brand merchant. */
type Organization = { organizationType?: Loose } | undefined

export const isFactory = (store: Organization): boolean => same(store?.organizationType, 5)
export const isChipMaker = (store: Organization): boolean => same(store?.organizationType, 7)
export const makesPackaging = (store: Organization): boolean =>
  isFactory(store) || isChipMaker(store)

export function organizationName(store: Organization): string {
  if (isFactory(store)) return '三级厂商'
  return isChipMaker(store) ? '芯片厂商' : '品牌厂商'
}
