/** A post of the demo community in short; `server/tables/community/posts.ts` makes the kept record of it. */
export interface Piece {
  /**
   * One author may have many pieces; 1011 also writes the whole spring menu at the end of the
   * list.
   */
  uid: number
  /** How many hours ago it was written. */
  age: number
  /**
   * One entry for each paragraph: the post about going to bed early has an opening and five
   * numbered points, so six entries.
   */
  text: string[]
  /** Names below `/static/article/` or `/static/product/`. */
  pictures?: string[]
  /**
   * A bare name without folder or ending, such as "tea". The piece that has a video has no
   * pictures.
   */
  video?: string
  /**
   * Pieces belong together by the exact text of the topic, so a different spelling would make
   * another topic.
   */
  topic?: string
  productIds?: number[]
  /**
   * `options` maps each choice to its votes, and the choices keep the order in which they are
   * written, as long as no name is a whole number: JavaScript puts such keys first. `daysLeft`
   * counts from now; -1 belongs to a poll whose result has already been announced.
   */
  poll?: { title: string; options: Record<string, number>; daysLeft: number }
  /**
   * Starting figures, written by hand. They range from 0 to 25300 and so show short and long
   * numbers side by side.
   */
  seen: number
  liked: number
  /**
   * May be left out, as in the piece that passes on another one.
   */
  commented?: number
  isQuestion?: boolean
  /** Where it was written. */
  place?: { name: string; address: string; lng: number; lat: number }
  /** The neighbourhood team that it was written for. */
  teamId?: number
  /** Stands for the post of this place in the list. */
  source?: number
}

/**
 * Kept from the newest to the oldest, with `age` rising from 0.4 hours. `source` points to a place
 * in this list, so a piece put in or removed before that place makes it point to a different post.
 * The last six are generated from dish names: the first is 170 hours old and each further one a
 * day older, up to 290, while views rise by 37 from 640 to 825. Even places show the pot, odd ones
 * the rice.
 */
export const pieces: Piece[] = [
  {
    uid: 1014,
    age: 0.4,
    text: [
      '今早头一锅龙井出来了，锅温二百二，满屋子豆花香。',
      '想看炒茶的点开视频，声音也开一下。',
    ],
    video: 'tea',
    topic: '春茶上新',
    productIds: [2001],
    seen: 268,
    liked: 57,
    commented: 12,
  },
  {
    uid: 1011,
    age: 2,
    text: ['周末快手早餐：杂粮粥、溏心蛋、一小碟酱菜，二十分钟端上桌。'],
    pictures: ['article/pot-of-food', 'article/egg', 'article/cooked-rice'],
    topic: '今天吃什么',
    productIds: [2305, 2306, 2307],
    seen: 1860,
    liked: 98,
    commented: 14,
  },
  {
    uid: 1012,
    age: 5,
    text: ['下一款礼盒想听听大家的：开盖方式选哪种？票数最高的我去打样，送三位投票的朋友。'],
    topic: '包装那点事',
    poll: {
      title: '礼盒开盖方式',
      options: { 天地盖: 46, 抽屉式: 71, 翻盖磁吸: 63 },
      daysLeft: 4,
    },
    seen: 942,
    liked: 99,
    commented: 18,
  },
  {
    uid: 1013,
    age: 9,
    text: [
      '熬夜三年，改早睡第三十天，说几点真实感受：',
      '一、前七天最难，躺下也睡不着，别急着放弃，灯先关掉。',
      '二、睡前一小时手机放客厅，比任何软件都管用。',
      '三、早起的第一杯水喝温的，胃会谢谢你。',
      '四、周末也别补到中午，生物钟一乱又得重来。',
      '五、体重没怎么变，但下午真的不困了，同事都说我脸色好了不少。',
    ],
    seen: 25300,
    liked: 1204,
    commented: 36,
  },
  {
    uid: 1003,
    age: 20,
    text: ['公司年礼定下来了，打样比效果图还好看，感谢云朵礼造的小伙伴陪我改了六版。'],
    pictures: ['product/giftbox_crown_plum_礼', 'product/bag_ribbon_rose_喜'],
    topic: '包装那点事',
    seen: 716,
    liked: 45,
    commented: 8,
  },
  {
    uid: 1001,
    age: 26,
    text: ['给妈妈买的艾草颈枕到了，她嘴上说浪费钱，转头就发给了小姐妹。'],
    pictures: ['article/lotus'],
    place: {
      name: '杭州人民广场',
      address: '浙江省杭州市上城区人民广场',
      lng: 120.1561,
      lat: 30.2761,
    },
    teamId: 8801,
    productIds: [2105],
    seen: 388,
    liked: 76,
    commented: 9,
  },
  {
    uid: 1011,
    age: 50,
    text: ['上周的投票结果出来了，下期就教大家做青团。'],
    topic: '今天吃什么',
    poll: {
      title: '想学哪道春日点心',
      options: { 青团: 128, 荠菜春卷: 67, 艾草糕: 52 },
      daysLeft: -1,
    },
    seen: 1503,
    liked: 88,
    commented: 11,
  },
  {
    uid: 1002,
    age: 54,
    text: ['说得真好，转给店里的小伙伴都看看。'],
    source: 3,
    seen: 0,
    liked: 0,
  },
  {
    uid: 1012,
    age: 75,
    text: ['旧纸箱别扔：裁成隔板，抽屉立刻整齐。附尺寸图，照着剪就行。'],
    pictures: [
      'article/package',
      'article/scissors',
      'article/straight-ruler',
      'article/card-file-box',
    ],
    topic: '包装那点事',
    seen: 5210,
    liked: 412,
    commented: 16,
  },
  {
    uid: 1014,
    age: 98,
    text: ['茶山下雪了，今年的春茶会晚几天，好饭不怕晚。'],
    pictures: ['article/snow-capped-mountain', 'article/herb'],
    topic: '春茶上新',
    seen: 9999,
    liked: 998,
    commented: 21,
  },
  {
    uid: 1013,
    age: 130,
    text: ['求推荐适合办公室的小茶具，不占地方、好洗的那种。'],
    isQuestion: true,
    seen: 233,
    liked: 6,
    commented: 13,
  },
  {
    uid: 1011,
    age: 150,
    text: ['小区厨艺角开张第一天，九道菜都是邻居端来的，盘子空得比我拍照还快。'],
    pictures: [
      'article/pot-of-food',
      'article/cooked-rice',
      'article/egg',
      'article/herb',
      'article/lotus',
      'article/package',
      'article/scissors',
      'article/straight-ruler',
      'article/card-file-box',
    ],
    topic: '今天吃什么',
    place: {
      name: '杭州市民中心',
      address: '浙江省杭州市拱墅区市民中心',
      lng: 120.1641,
      lat: 30.2681,
    },
    teamId: 8801,
    seen: 1288,
    liked: 132,
    commented: 7,
  },
  ...['青团', '油焖春笋', '腌笃鲜', '荠菜豆腐羹', '香椿炒蛋', '马兰头香干'].map((dish, index) => ({
    uid: 1011,
    age: 170 + index * 24,
    text: [`春日菜单第${index + 1}道：${dish}。做法写在评论里，慢慢来，不着急。`],
    pictures: [index % 2 ? 'article/cooked-rice' : 'article/pot-of-food'],
    topic: '今天吃什么',
    seen: 640 + index * 37,
    liked: 41 + index,
    commented: 3,
  })),
]

/** What readers write under posts, and what comes back. */
export const remarks = [
  '收藏了，周末就照着做。',
  '写得真细，一看就是自己试过的。',
  '我家也是这样，哈哈。',
  '请问在哪里可以买到同款？',
  '第二点太真实了。',
  '谢谢分享，对我很有用。',
  '上次照你说的试了，果然好。',
  '有没有更详细的图？想学。',
  '蹲一个后续。',
  '已经转给我妈了。',
  '同问，价格大概多少？',
  '看饿了。',
  '配色真舒服。',
  '坚持下来的人都了不起。',
  '我投了第二个，手感最好。',
  '新手也能做吗？',
  '比我想象的简单。',
  '刚好需要，来得太及时了。',
  '这个角度拍得好。',
  '期待下一期。',
]
/**
 * These name no product, price or post, so a reply doesn't tie itself to one particular remark.
 * Keep new ones just as general.
 */
export const answers = ['可以的，私信我。', '谢谢喜欢～', '下次拍给你看。', '我也想知道。']
