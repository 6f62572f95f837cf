import { OUTSIDE, table } from '../../table'

/** Electronic business cards of people who sell. */
export const cards = table('cards', () => [
  {
    id: 3101,
    uid: 1004,
    realName: '陈立',
    avatar: `${OUTSIDE}/static/avatar/chen.png`,
    mobile: '13800000004',
    companyName: 'Morvane云平台',
  },
])
