import type { DemoPerson, User } from '@/records/user'
import { customers } from './demo/member/customers'
import type { Platform } from './platform'
import { OUTSIDE, table } from './table'

export interface Token {
  token: string
  /** Names it where records say who wrote them. */
  id?: number
  /** Missing on a visitor's token. */
  uid?: number
  /** A token of the business side. */
  business?: boolean
  /** The sign-in that a token of the business side was given to: it ends with it. */
  by?: string
  /** The phone that messages of this sign-in reach. */
  equipmentCode?: string
}

export const tokens = table<Token>('tokens', () => [], { ownerOf: ({ uid }) => uid })

/** For whom the demo's staff work. */
export const company = { projectId: 800, companyName: 'Morvane云平台' }

/** The people to sign in as, any SMS code is right: customer, store keeper, member, salesperson, manager. */
const demoPeople = ({ daysAgo }: Platform): User[] => [
  {
    id: 1001,
    registerTime: daysAgo(310),
    mobile: '13800000001',
    nickName: '林小满',
    realName: '林小满',
    gender: 2,
    avatar: `${OUTSIDE}/static/avatar/lin.png`,
    isDistriUser: 0,
    listMerchant: [],
  },
  {
    id: 1002,
    registerTime: daysAgo(640),
    mobile: '13800000002',
    nickName: '周掌柜',
    realName: '周启明',
    avatar: `${OUTSIDE}/static/avatar/zhou.png`,
    isStaff: true,
    ...company,
    isDistriUser: 0,
    listMerchant: [
      { id: 11, title: 'Morvane云平台旗舰店' },
      { id: 12, title: '青屿茶事·西溪店' },
    ],
  },
  {
    id: 1003,
    registerTime: daysAgo(275),
    mobile: '13800000003',
    nickName: '苏雨晴',
    realName: '苏雨晴',
    gender: 2,
    avatar: `${OUTSIDE}/static/avatar/su.png`,
    isDistriUser: 0,
    companyName: '晴川文化有限公司',
    listMerchant: [],
  },
  {
    id: 1004,
    registerTime: daysAgo(505),
    mobile: '13800000004',
    nickName: '陈立',
    realName: '陈立',
    avatar: `${OUTSIDE}/static/avatar/chen.png`,
    isStaff: true,
    ...company,
    isDistriUser: 2,
    listMerchant: [],
    listShopBase: [{ id: 16, merchant_id: 11 }],
  },
  {
    id: 1005,
    registerTime: daysAgo(820),
    mobile: '13800000005',
    nickName: '沈知行',
    realName: '沈知行',
    avatar: `${OUTSIDE}/static/avatar/shen.png`,
    isStaff: true,
    ...company,
    superAdmin: 1,
    isDistriUser: 0,
    listMerchant: [
      { id: 11, title: 'Morvane云平台旗舰店' },
      { id: 13, title: '禾木包装制造' },
      { id: 14, title: '微芯智能标签' },
    ],
  },
  // Members of the community.
  ...[
    ['阿禾的厨房', 'woman'],
    ['包装人老顾', 'man'],
    ['小鹿不熬夜', 'woman'],
    ['茶山阿妹', 'woman'],
  ].map(([nickName, face], index) => ({
    id: 1011 + index,
    mobile: `1390000001${index + 1}`,
    registerTime: daysAgo(120 + index * 9),
    nickName,
    avatar: `${OUTSIDE}/static/avatar/${face}_${1011 + index}.png`,
    isDistriUser: 0,
    listMerchant: [],
  })),
  ...customers.map(({ id, realName, nickName, gender, merchantId, daysAgo: days, hasPhone }) => ({
    id,
    mobile: hasPhone ? `1350000${id}` : '',
    realName,
    nickName,
    gender,
    merchantId,
    avatar: `${OUTSIDE}/static/avatar/${gender === 2 ? 'woman' : 'man'}_${id}.png`,
    registerTime: daysAgo(days),
    isDistriUser: 0,
    listMerchant: [],
  })),
]

/** Everybody has a code of his own; the posters that he shares name it. */
export function withCode(person: User): User {
  person.userCode ??= `MV${person.id}`
  return person
}

export const people = table<User>('people', (platform) => demoPeople(platform).map(withCode), {
  renew: withCode,
})

/** Whoever has closed his account is still written to and answered, under no name of his own. */
export const personOf = ({ rows }: Pick<Platform, 'rows'>, uid: number): User =>
  rows(people).find(({ id }) => id === uid) ?? { id: uid, nickName: '已注销用户' }

/** A store has another name: its people find it under that. */
export function tellStoreName(
  { rows }: Pick<Platform, 'rows'>,
  store: { id: number; title: string },
): void {
  for (const { listMerchant = [] } of rows(people))
    for (const own of listMerchant) if (own.id === store.id) own.title = store.title
}

/** Those of the demo whom nobody signs in as: they stand for everybody else. */
export const extras = ({ rows }: Pick<Platform, 'rows'>): User[] =>
  rows(people).filter(({ id }) => id > 1010 && id < 100_000)

const roles: Record<number, string> = {
  1001: '顾客',
  1002: '店主',
  1003: '会员',
  1004: '推广员',
  1005: '企业管理者',
}

/** Whom the sign-in page offers to try the app as. A real platform offers nobody. */
export const peopleToTry = (all: User[]): DemoPerson[] =>
  all
    .filter(({ id }) => id in roles)
    .map(({ id, nickName, mobile }) => ({
      name: nickName ?? '',
      mobile: mobile ?? '',
      role: roles[id]!,
    }))
