import { table } from '../../table'

/** A card that a customer bought elsewhere: who types its number and password gets its money once. */
export interface RechargeCard {
  id: number
  password: string
  /** In cents. */
  amount: number
  /** Whose wallet got it. */
  uid?: number
}

export const rechargeCards = table<RechargeCard>(
  'rechargeCards',
  () => [
    { id: 80010001, password: '246810', amount: 50_00 },
    { id: 80010002, password: '135791', amount: 200_00 },
    { id: 80010003, password: '112358', amount: 100_00 },
  ],
  { stays: true },
)
