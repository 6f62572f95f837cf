/*
 * Holds the clinic's departments as a flat list in which `parentId` points to the row above, and
 * derives from it the bottom rows and a nested tree of labels and values.
 */
import type { Department } from '@/records/clinic'
import { table } from '../../table'

export interface KeptDepartment {
  id: number
  name: string
  parentId?: number
  /** On a scale of 10. */
  score?: number
  /** The stores that have it. */
  merchantIds: number[]
}

export const departments = table<KeptDepartment>(
  'departments',
  () => [
    { id: 301, name: '中医科', merchantIds: [15, 11] },
    { id: 3011, name: '中医内科', parentId: 301, score: 9.4, merchantIds: [15, 11] },
    { id: 3012, name: '中医妇科', parentId: 301, score: 8, merchantIds: [15] },
    { id: 302, name: '针灸推拿科', score: 7, merchantIds: [15, 11] },
    { id: 303, name: '睡眠门诊', merchantIds: [15] },
  ],
  { settings: true },
)

/** Those where doctors sit: the ones without others below them. */
export const leaves = (all: KeptDepartment[]): KeptDepartment[] =>
  all.filter(({ id }) => !all.some(({ parentId }) => parentId === id))

export function departmentTree(all: KeptDepartment[], parentId?: number): Department[] {
  // Without a `parentId` the rows that have none match, so the top is 301, 302 and 303; the call
  // for 301 then finds 3011 and 3012. A leaf gets an empty `children`.
  return all
    .filter((department) => department.parentId === parentId)
    .map(({ id, name }) => ({ label: name, value: id, children: departmentTree(all, id) }))
}
