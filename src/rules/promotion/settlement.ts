import type { Loose } from '@/records/loose'
import { same } from '@/rules/loose'

/** The bank card that somebody's earnings go to. */
export interface SettlementInfo {
  legalCertName?: string
  legalCertId?: string
  legalCertIdExpires?: string
  cardName?: string
  bankCode?: string
  bankUrl?: string
  cardNo?: string
  legalMp?: string
  provCode?: string
  areaCode?: string
  /** Province, blank, city, blank, detail. */
  address?: string
  /** JSON text: the photos of the identity card. */
  fileJson?: string
  channelList?: { state?: Loose; settlementState?: Loose; errMsg?: string }[] | null
}

const personStates: Record<string, string> = {
  '-1': '资料完善中',
  0: '审核中',
  1: '已实名',
  2: '审核失败',
}

export const personState = ({ channelList }: SettlementInfo): string =>
  personStates[String(channelList?.[0]?.state)] ?? ''

export function cardState({ channelList }: SettlementInfo): string {
  const { settlementState, errMsg = '' } = channelList?.[0] ?? {}
  if (same(settlementState, 0)) return errMsg || '审核中'
  if (same(settlementState, 1)) return '已绑定'
  return same(settlementState, 4) ? errMsg : ''
}

/** Whether money can go to the card: some ways of paying out need one that was checked. */
export function isCardGood(ways: string, card?: SettlementInfo): boolean {
  if (!ways) return !!card
  const { state, settlementState } = card?.channelList?.[0] ?? {}
  return !ways.includes('3') || (same(state, 1) && same(settlementState, 1))
}

/** An address as it is kept: its region, and the rest of it. */
export function addressParts(address = ''): { areaText: string; detail: string } {
  const [province = '', city, ...rest] = address.split(' ')
  if (!rest.length) return { areaText: '', detail: city ?? province }
  return { areaText: `${province} ${city} `, detail: rest.join(' ') }
}
