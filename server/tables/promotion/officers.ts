/*
 * Seeds the officers with figures that shrink from place to place, and one officer, 1004, with
 * rewards for the deeds of customers. `share` and `browse` have no floor at zero: place 12 still
 * gets 12 and 88, but place 14 would fall below.
 */
import { customers } from '../../demo/member/customers'
import { table } from '../../table'

/**
 * `Figures` is derived from these names, so a name added here must also be given in each `before`.
 */
export const fields = ['share', 'browse', 'invite', 'niche', 'deal'] as const
export type Figures = Record<(typeof fields)[number], number>

/** Who recommends the brand, with what he had done before the demo began. */
export const officers = table<{ uid: number; before: Figures }>(
  'officers',
  () =>
    [1004, 1003, ...customers.slice(0, 11).map(({ id }) => id)].map((uid, place) => ({
      uid,
      before: {
        share: 96 - place * 7,
        browse: 820 - place * 61,
        invite: Math.max(0, 14 - place),
        niche: Math.max(0, 9 - place),
        deal: Math.max(0, 6 - Math.floor(place / 2)),
      },
    })),
  { stays: true, onceBy: ({ uid }) => [uid] },
)

export interface Reward {
  uid: number
  /** Whose deed earned it. */
  sourceUid: number
  state: number
  rewardNum: number
  effectTime: string
  countType: string
  /** 1 points, 2 money to spend, 3 a coupon. */
  rewardType: number
}

/**
 * Number and type both follow `place % 3`, so 5 always goes with points, 2 with money and 1 with a
 * coupon. Places 10 and 21 get state 3.
 */
export const rewards = table<Reward>(
  'officerRewards',
  ({ daysAgo }) =>
    customers.slice(0, 24).map(({ id }, place) => ({
      uid: 1004,
      sourceUid: id,
      state: place % 11 === 10 ? 3 : 1,
      rewardNum: [5, 2, 1][place % 3]!,
      effectTime: daysAgo(place * 1.7),
      countType: ['SHARE', 'BROWSE', 'INVITE', 'NICHE', 'DEAL'][place % 5]!,
      rewardType: 1 + (place % 3),
    })),
  {
    stays: true,
    // The time is part of the key, so one customer's deed can be rewarded again at another time.
    onceBy: ({ uid, sourceUid, countType, effectTime }) => [uid, sourceUid, countType, effectTime],
  },
)
