import type { Loose } from '@/records/loose'
import { same } from '@/rules/loose'
import { people } from '../../people'
import type { Platform } from '../../platform'
import { table } from '../../table'
import { staff } from './staff'

/** Somebody's place in the company, with an id beside the one that he has as a user. */
export interface TeamMember {
  id: number
  uid: number
  mobile: string
  /** 0 a man, 1 a woman. */
  gender: Loose
  deptId?: number
  roleIds: number[]
  createDate: string
}

export const team = table<TeamMember>(
  'team',
  ({ daysAgo }) => [
    {
      id: 301,
      uid: 1002,
      mobile: '13800000002',
      gender: 0,
      deptId: 711,
      roleIds: [721],
      createDate: daysAgo(420),
    },
    {
      id: 302,
      uid: 1004,
      mobile: '13800000004',
      gender: 0,
      deptId: 712,
      roleIds: [722, 723],
      createDate: daysAgo(300),
    },
    {
      id: 303,
      uid: 1005,
      mobile: '13800000005',
      gender: 0,
      deptId: 713,
      roleIds: [724],
      createDate: daysAgo(800),
    },
  ],
  { ownerOf: ({ uid }) => uid, onceBy: ({ uid }) => [uid] },
)

type Rows = Pick<Platform, 'rows'>

/** The people of the company as lists name them. */
export const teamRows = ({ rows }: Rows) =>
  rows(team).flatMap((member) => {
    const record = rows(staff).find(({ id }) => id === member.uid)
    const person = rows(people).find(({ id }) => id === member.uid)
    return record && person ? [{ member, record, person }] : []
  })

export const memberOfTeam = ({ rows }: Rows, id: unknown): TeamMember | undefined =>
  rows(team).find((member) => same(member.id, id as number))

/** What the company has bought: places for promoters and for staff. */
export const seats = table('seats', () => [
  { id: 1, name: '合伙人', bought: 50 },
  { id: 2, name: '员工', bought: 50 },
])

/** How many are in use. */
export const seatsTaken = ({ rows }: Rows, kind: number): number =>
  kind === 2
    ? rows(team).length
    : rows(people).filter(({ isDistriUser }) => same(isDistriUser, 2)).length
