/*
 * Seeds the requests to take money out and the cards that money is paid to. Withdrawals of a store
 * and of a person share one table and are told apart by `storeId`, which the personal ones lack.
 * Within each group the seeded ids grow as the requests get younger.
 */
import { table } from '../../table'

export interface Withdrawal {
  id: number
  uid: number
  /** Set when the money is a store's. */
  storeId?: number
  /** In cents. */
  money: number
  /** 1 asked for, 2 paid out, 3 refused: the money is back. */
  state: number
  /**
   * Among the seeded rows, only those in state 3 have one.
   */
  reason?: string
  time: string
}

/**
 * The amounts are cents written so that the yuan can be read: 320_00 is 320 yuan. Store rows count
 * from 7851 and personal ones from 7801, which leaves room for 50 personal rows before the ids
 * would meet.
 */
export const withdrawals = table<Withdrawal>(
  'withdrawals',
  ({ daysAgo }) => [
    ...[
      [320_00, 2, 260],
      [280_00, 2, 200],
      [450_00, 3, 160],
      [450_00, 2, 158],
      [300_00, 2, 120],
      [260_00, 2, 90],
      [380_00, 2, 61],
      [200_00, 2, 40],
      [240_00, 2, 24],
      [150_00, 2, 12],
      [180_00, 2, 5],
      [120_00, 1, 0.1],
    ].map(([money = 0, state = 2, days = 0], index) => ({
      id: 7851 + index,
      uid: 1002,
      storeId: 12,
      money,
      state,
      reason: state === 3 ? '银行卡信息与实名信息不符' : undefined,
      time: daysAgo(days),
    })),
    ...[
      [40_00, 2, 300],
      [35_00, 3, 240],
      [60_00, 2, 150],
      [20_00, 2, 95],
      [15_00, 2, 41],
    ].map(([money = 0, state = 2, days = 0], index) => ({
      id: 7801 + index,
      uid: 1004,
      money,
      state,
      reason: state === 3 ? '银行卡信息与实名信息不符' : undefined,
      time: daysAgo(days),
    })),
  ],
  { stays: true },
)

export interface SettlementCard {
  uid: number
  /** What its owner has sent. */
  fields: Record<string, unknown>
  /** The check of the person and that of the card: 0 under way, 1 passed, 2 and 4 refused. */
  state: number
  settlementState: number
  errMsg?: string
}

/**
 * Keyed by `uid` alone: a person has one card.
 */
export const settlementCards = table<SettlementCard>(
  'settlementCards',
  () => [
    {
      uid: 1004,
      fields: {
        legalCertName: '陈立',
        legalCertId: '330106199003071234',
        legalCertIdExpires: '2035-06-01',
        cardName: '陈立',
        bankCode: '03080000',
        cardNo: '6225 8800 1234 5678',
        legalMp: '13800000004',
        provCode: '0033',
        areaCode: '3310',
        address: '浙江省 杭州市 文三路90号',
        fileJson: '{}',
      },
      state: 1,
      settlementState: 1,
    },
  ],
  { stays: true, onceBy: ({ uid }) => [uid] },
)
