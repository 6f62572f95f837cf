import { isOn } from '@/rules/loose'
import { table } from '../../table'
import type { Staff } from './staff'

/** What a role lets people do. One that isn't listed is given by the platform alone. */
export interface Role {
  id: number
  name: string
  remark: string
  roleCode?: string
  isHidden?: boolean
  permissions: string[]
}

const common = ['scrm:clue:save', 'scrm:clue:update', 'scrm:clue:follow', 'app.btn.shop.wx']

export const roles = table<Role>('roles', () => [
  {
    id: 721,
    name: '店长',
    roleCode: 'SYS_SHOP_MANAGE',
    remark: '管理门店的订单、商品和会员',
    permissions: [...common, 'merchant:page', 'sys:user:examine'],
  },
  { id: 722, name: '销售', remark: '跟进线索和客户', permissions: common },
  { id: 723, name: '市场', remark: '制作和分享营销素材', permissions: common },
  {
    id: 725,
    name: '客服',
    remark: '完善会员资料，分配服务顾问',
    permissions: [
      ...common,
      'app:user:improve:information',
      'user_mark_permission',
      'app:user:service:change',
    ],
  },
  { id: 724, name: '总经理', remark: '管理整个企业', isHidden: true, permissions: common },
])

/** Gives somebody these roles, with what they let him do, in place of those that he had. */
export function giveRoles(person: Staff, given: Role[]): void {
  person.roleName = given.map(({ name }) => name).join('、')
  person.roleList = given.map(({ name, roleCode }) => ({ name, roleCode }))
  // Who sees to the whole business doesn't do so by a role.
  if (!isOn(person.superAdmin))
    person.permissions = [...new Set(given.flatMap(({ permissions }) => permissions))]
}

export interface Department {
  id: number
  name: string
  children: { id: number; name: string }[]
}

export const departments = table<Department>('companyDepartments', () => [
  {
    id: 711,
    name: '门店运营部',
    children: [
      { id: 7111, name: '旗舰店组' },
      { id: 7112, name: '西溪店组' },
    ],
  },
  { id: 712, name: '渠道销售部', children: [{ id: 7121, name: '推广组' }] },
  { id: 713, name: '总经办', children: [] },
])
