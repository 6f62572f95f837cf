/*
 * Founds the demo's teams from the list of neighbourhoods and fills them with members. Both tables
 * number teams by the same index, from 8801, so they must go through the list in the same order.
 */
import { customers } from '../../demo/member/customers'
import { neighbourhoods } from '../../demo/community/teams'
import { OUTSIDE, table } from '../../table'
import { placed, type Located } from './posts'

export interface KeptTeam extends Located {
  id: number
  /** The captain, who founded it. */
  uid: number
  title: string
  description: string
  url: string
  /** 0 with the platform, 1 passed, 2 refused. */
  auditStatus: number
  auditContent?: string
}

const FIRST = 8801

export const teams = table<KeptTeam>(
  'teams',
  () =>
    neighbourhoods.map(({ picture, place, ...team }, index) => ({
      id: FIRST + index,
      ...team,
      ...placed({ place }),
      url: picture ? `${OUTSIDE}/static/${picture}.png` : '',
    })),
  { stays: true },
)

/**
 * The captain comes first, then a run of customers: up to 14 for the first team, 9 from the fourth
 * customer on, 4 from the seventh on; later teams have the captain alone.
 */
export const teamMembers = table<{ id: number; uid: number; teamId: number }>(
  'teamMembers',
  () =>
    neighbourhoods
      .flatMap(({ uid }, index) => [
        { uid, teamId: FIRST + index },
        ...customers
          .slice(index * 3, index < 3 ? index * 3 + 14 - index * 5 : 0)
          .map(({ id }) => ({ uid: id, teamId: FIRST + index })),
      ])
      .map((member, index) => ({ id: 8901 + index, ...member })),
  { stays: true, onceBy: ({ uid, teamId }) => [uid, teamId] },
)
