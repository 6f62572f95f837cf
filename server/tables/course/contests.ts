import type { Contest } from '@/records/contest'
import { dateText } from '../../platform'
import { OUTSIDE, table } from '../../table'

export interface KeptContest extends Omit<Contest, 'state' | 'isEnlist'> {
  /** Between these two a customer can sign up. */
  enlistStartTime: string
  enlistEndTime: string
  startTime: string
  endTime: string
  address: string
}

const DAY = 86_400_000

export const contests = table<KeptContest>(
  'contests',
  ({ now }) => {
    const today = new Date(now()).setHours(0, 0, 0, 0)
    const at = (days: number, hour = 0) => dateText(today + days * DAY + hour * 3_600_000)
    const held = ({
      days,
      hour,
      lasts = 3,
      ...contest
    }: Pick<Contest, 'id' | 'title' | 'brief' | 'money' | 'vipMoney'> & {
      pic: string
      address: string
      /** From today to the first day. */
      days: number
      hour: number
      lasts?: number
    }): KeptContest => ({
      ...contest,
      pic: `${OUTSIDE}/static/article/${contest.pic}.png`,
      enlistStartTime: at(days - 21),
      enlistEndTime: at(days - 1),
      startTime: at(days, hour),
      endTime: at(days, hour + lasts),
    })
    return [
      held({
        id: 8101,
        title: '春茶品鉴会：一席喝懂明前与雨前',
        brief: '四款新茶同席对饮，由制茶师傅现场讲解，带走一份茶样',
        pic: 'teapot',
        address: '青屿茶事·西溪店 二楼茶室',
        money: '68.00',
        vipMoney: 38,
        days: 9,
        hour: 14,
      }),
      held({
        id: 8102,
        title: '亲子手作：给爸妈包一份礼盒',
        brief: '六岁以上，材料全包，一位家长陪同',
        pic: 'wrapped-gift',
        address: 'Morvane云平台旗舰店',
        money: 0,
        vipMoney: 0,
        days: 5,
        hour: 10,
        lasts: 2,
      }),
      held({
        id: 8103,
        title: '八段锦晨练挑战 21 天',
        brief: '每天十五分钟，坚持打卡的朋友可得养生礼包',
        pic: 'lotus',
        address: '线上参加',
        money: '19.9',
        vipMoney: '0',
        days: 12,
        hour: 7,
        lasts: 21 * 24,
      }),
      held({
        id: 8104,
        title: '包装设计大赛 · 把家乡装进盒子',
        brief: '入围作品由禾木包装免费打样，大奖一万元',
        pic: 'package',
        address: '禾木包装制造 展厅',
        money: 0,
        days: 17,
        hour: 9,
        lasts: 8,
      }),
      held({
        id: 8105,
        title: '冬日围炉煮茶',
        brief: '感谢到场的六十位茶友，明年再聚',
        pic: 'fire',
        address: '青屿茶事·西溪店',
        money: 48,
        days: -40,
        hour: 18,
      }),
    ]
  },
  { daily: true },
)

/** Who has signed up for what. */
export const enlists = table<{ id: number; uid: number; matchId: number }>('enlists', () => [
  { id: 8201, uid: 1001, matchId: 8102 },
  { id: 8202, uid: 1003, matchId: 8101 },
])
