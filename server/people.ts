import type { User } from '@/records/user'
import { OUTSIDE, table } from './table'

export interface Token {
  token: string
  /** Missing on a visitor's token. */
  uid?: number
  /** A token of the business side. */
  business?: boolean
}

export const tokens = table<Token>('tokens')

/** The people to sign in as; any SMS code is right. */
export const people = table<User>('people', () => [
  {
    id: 1001,
    mobile: '13800000001',
    nickName: '林小满',
    realName: '林小满',
    avatar: `${OUTSIDE}/static/avatar/lin.png`,
    isDistriUser: 1,
    listMerchant: [],
  },
  {
    id: 1002,
    mobile: '13800000002',
    nickName: '周掌柜',
    realName: '周启明',
    avatar: `${OUTSIDE}/static/avatar/zhou.png`,
    isDistriUser: 0,
    listMerchant: [{ id: 11, title: 'Morvane云平台旗舰店' }],
  },
])
