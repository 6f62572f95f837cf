/**
 * Lists the demo's contests and gatherings as rows whose times count from today, so that the same
 * data shows events that are over, under way and still to come. Each row says what happens, where
 * and when, and holds its tickets as tuples in a fixed order that only the labels here explain.
 * Prices come as numbers or as strings, such as 38 and '68.00', so convert them before
 * calculating.
 */
type Entry = [
  title: string,
  people: number,
  money: string | number,
  vipMoney: string | number,
  marketMoney?: string | number,
]

export interface ContestRow {
  id: number
  categoryId: number
  title: string
  brief: string
  pic: string
  address: string
  /**
   * Latitude comes first, while the neighbourhoods of the community demo write `lng` before `lat`.
   */
  place?: [lat: number, lng: number]
  /** From today to the first day, and its hour. */
  days: number
  hour: number
  /** In hours. */
  lasts?: number
  /** People can sign up until it ends. */
  isOpenToTheEnd?: boolean
  /** Somebody approves each who signs up. */
  isReviewed?: boolean
  /** What else is asked besides name and phone. */
  asks?: ('cardNo' | 'sex' | 'size')[]
  /**
   * The price is for the whole ticket: 家庭票 admits 3 people for '99.00' together.
   */
  entries: Entry[]
}

/**
 * The rows are not in order of date. For example, 8106 began yesterday at 8:00 and lasts 84 hours,
 * or three and a half days, so it ends the day after tomorrow at 20:00.
 */
export const contestRows: ContestRow[] = [
  {
    id: 8101,
    categoryId: 8191,
    title: '春茶品鉴会：一席喝懂明前与雨前',
    brief: '四款新茶同席对饮，由制茶师傅现场讲解，带走一份茶样',
    pic: 'teapot',
    address: '青屿茶事·西溪店 二楼茶室',
    days: 9,
    hour: 14,
    entries: [
      ['单人席', 1, '68.00', 38, 98],
      ['双人席', 2, '128.00', '70', 196],
    ],
  },
  {
    id: 8102,
    categoryId: 8192,
    title: '亲子手作：给爸妈包一份礼盒',
    brief: '六岁以上，材料全包，一位家长陪同',
    pic: 'wrapped-gift',
    address: 'Morvane云平台旗舰店',
    days: 5,
    hour: 10,
    lasts: 2,
    entries: [['亲子名额', 2, 0, 0]],
  },
  {
    id: 8103,
    categoryId: 8194,
    title: '八段锦晨练挑战 21 天',
    brief: '每天十五分钟，坚持打卡的朋友可得养生礼包',
    pic: 'lotus',
    address: '线上参加',
    days: 12,
    hour: 7,
    lasts: 21 * 24,
    entries: [['一人参加', 1, '19.9', '0', 39]],
  },
  {
    id: 8104,
    categoryId: 8194,
    title: '包装设计大赛 · 把家乡装进盒子',
    brief: '入围作品由禾木包装免费打样，大奖一万元',
    pic: 'package',
    address: '禾木包装制造 展厅',
    days: 17,
    hour: 9,
    lasts: 8,
    isReviewed: true,
    asks: ['cardNo'],
    entries: [['参赛作品', 1, 0, 0]],
  },
  {
    id: 8105,
    categoryId: 8191,
    title: '冬日围炉煮茶',
    brief: '感谢到场的六十位茶友，明年再聚',
    pic: 'fire',
    address: '青屿茶事·西溪店',
    days: -40,
    hour: 18,
    entries: [['单人席', 1, 48, 28]],
  },
  {
    id: 8106,
    categoryId: 8193,
    title: '西溪茶市：三天逛遍十二座茶山',
    brief: '门票含一只品鉴杯，现场可随时报名入场',
    pic: 'harvest',
    address: '西溪国家湿地公园 茶市草坪',
    place: [30.2675, 120.0631],
    days: -1,
    hour: 8,
    lasts: 84,
    isOpenToTheEnd: true,
    asks: ['sex'],
    entries: [
      ['单人票', 1, '39.00', '19.00', 59],
      ['家庭票', 3, '99.00', '69.00', 177],
    ],
  },
  {
    id: 8107,
    categoryId: 8193,
    title: '茶山半程徒步',
    brief: '名额已满，明早六点在西溪店门口集合',
    pic: 'mountain',
    address: '青屿茶事·西溪店',
    days: 1,
    hour: 6,
    asks: ['size'],
    entries: [['个人', 1, 29, 9, 49]],
  },
  {
    id: 8108,
    categoryId: 8192,
    title: '包装厂开放周',
    brief: '看一只盒子怎样从纸变成礼物',
    pic: 'exhibition',
    address: '禾木包装制造',
    days: -2,
    hour: 9,
    lasts: 24 * 7,
    entries: [['参观', 1, 0, 0]],
  },
  {
    id: 8109,
    categoryId: 8192,
    title: '中秋制饼夜',
    brief: '报名开始前三天会收到提醒',
    pic: 'moon-cake',
    address: 'Morvane云平台旗舰店',
    days: 60,
    hour: 18,
    entries: [['单人', 1, 59, 39, 88]],
  },
]
