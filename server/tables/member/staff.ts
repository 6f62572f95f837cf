import type { BusinessUser, MenuGroup } from '@/records/staff'
import { isOn, same } from '@/rules/loose'
import type { Call } from '../../platform'
import type { MenuRow } from '../../setup'
import { gathered, setups } from '../../setups'
import { OUTSIDE, refuse, table } from '../../table'
import { stores } from '../store/stores'

export interface Staff extends BusinessUser {
  /** What he may do, and what of it his business has bought: a right needs both. */
  permissions: string[]
  /** The stores that he runs; missing when he runs all that he works in, as his role lets him. */
  runs?: number[]
}

const common = ['scrm:clue:save', 'scrm:clue:update', 'scrm:clue:follow']
const everything = [
  ...common,
  'merchant:page',
  'app.btn.shop.wx',
  'app.btn.shop.h5',
  'scrm:clue:delete',
  'scrm:clue:distribution',
  'scrm:clue:invalid',
  'app:user:change:level',
  'app:user:improve:information',
  'user_mark_permission',
  'app:user:service:change',
  'sys:user:examine',
  'sys:user:update',
  'sys:user:delete',
  'scrm:customer:delete',
  'scrm:partner:delete',
  'sys:dept:update',
  'sys:pay:config',
]

/** Roles that the app tells apart by their codes. */
export const roleCodes: Record<string, string> = { 店长: 'SYS_SHOP_MANAGE' }

export type Work = Pick<Staff, 'roleList' | 'permissions'>

/** Whatever else he does already, he does this as well. */
export function joinWork(record: Staff, { roleList = [], permissions }: Work): void {
  const roles = new Map([...(record.roleList ?? []), ...roleList].map((role) => [role.name, role]))
  record.roleList = [...roles.values()]
  record.roleName = [...roles.keys()].join('、')
  record.permissions = [...new Set([...record.permissions, ...permissions])]
}

/** The people who work for a business, by their id as customers. */
export const staff = table<Staff>(
  'staff',
  () => {
    const hired = (row: Omit<Staff, 'roleName' | 'roleList'>, ...roles: string[]): Staff => ({
      ...row,
      roleName: roles.join('、'),
      roleList: roles.map((name) => ({ name, roleCode: roleCodes[name] })),
    })
    return [
      hired(
        {
          id: 1002,
          superAdmin: 0,
          identity: '2',
          realName: '周启明',
          nickName: '周掌柜',
          deptName: '门店运营部',
          companyName: 'Morvane云平台',
          permissions: [...common, 'merchant:page', 'app.btn.shop.wx', 'sys:user:examine'],
        },
        '店长',
      ),
      hired(
        {
          id: 1004,
          superAdmin: 0,
          identity: 1,
          realName: '陈立',
          nickName: '陈立',
          deptName: '渠道销售部',
          companyName: 'Morvane云平台',
          permissions: [...common, 'app.btn.shop.wx'],
        },
        '销售',
        '市场',
      ),
      hired(
        {
          id: 1005,
          superAdmin: '1',
          identity: 2,
          realName: '沈知行',
          nickName: '沈知行',
          deptName: '总经办',
          companyName: 'Morvane云平台',
          permissions: everything,
        },
        '总经理',
      ),
    ]
  },
  { ownerOf: ({ id }) => id, onceBy: ({ id }) => [id], join: joinWork },
)

/** Whether the caller works for a business; he need not act for it at the moment. */
export const isStaff = ({ rows, visitor }: Call): boolean =>
  rows(staff).some(({ id }) => id === visitor?.id)

/**
 * The business record of the caller. Business paths ask for the token that he acts with; on the others
 * his own will do.
 */
export function acting(call: Call): Staff {
  const { id } = call.path.startsWith('/manage/') ? call.staff : call.user
  return call.rows(staff).find((each) => each.id === id) ?? refuse('您还没有商家身份')
}

/** The stores that he may act for; who sees to the whole business may act for every one. */
export function managedStores(call: Call): { id: number; title: string }[] {
  if (isOn(acting(call).superAdmin)) return call.rows(stores).filter(({ type }) => !same(type, 5))
  return call.user.listMerchant ?? []
}

/** Whoever works in a store sees to its customers; its orders, money and profile need a right. */
export const runsStore = ({ rows }: Pick<Call, 'rows'>, uid: number, storeId: number): boolean =>
  rows(staff).some(
    ({ id, permissions, runs }) =>
      id === uid && permissions.includes('merchant:page') && (!runs || runs.includes(storeId)),
  )

/** The stores at whose desk he may stand. */
export const runStores = (call: Call): { id: number; title: string }[] =>
  managedStores(call).filter(({ id }) => runsStore(call, acting(call).id, id))

/** The store that a call of the business side names: "" or none stands for all that he runs. */
export function askedStores(call: Call, named: unknown = call.data.merchantId): number[] {
  const managed = runStores(call).map(({ id }) => id)
  if (!named) return managed
  const asked = managed.filter((id) => same(id, named as number))
  return asked.length ? asked : refuse('您没有管理该门店的权限')
}

/** The groups of the menu; those that domains add stand below. */
const groups: Record<string, MenuRow[]> = {
  门店经营: [['商家中心', 'department-store', '/business/index/index', 'merchant:page']],
  营销获客: [],
  客户与团队: [],
}
const menu = gathered([groups, ...setups.map(({ businessMenu }) => businessMenu)])

/** What somebody may do, by his own rights and by those that the domains give him. */
export const rightsOf = ({ id, superAdmin, permissions }: Staff): string[] => {
  const given = setups.flatMap(({ rights }) => Object.entries(rights ?? {}))
  const own = given.filter(([, ids]) => isOn(superAdmin) || ids.includes(id))
  return [...new Set([...permissions, ...own.map(([right]) => right)])]
}

/** The functions that somebody may use, as his menu shows them. */
export function menuOf(person: Staff): MenuGroup[] {
  const rights = rightsOf(person)
  return Object.entries(menu).map(([menuName, rows]) => ({
    menuName,
    children: rows
      .filter(([, , , right]) => !right || rights.includes(right))
      .map(([menuName, icon, url]) => ({
        menuName,
        icon: `${OUTSIDE}/static/icon/${icon}.png`,
        url,
      })),
  }))
}
