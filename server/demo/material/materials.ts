/*
 * Gathers the demo's library into one list, `pieces`: films and scripts are spun out of short
 * tuples, brochures come ready-made from their own module, and the rest is written out. A piece
 * belongs to a shelf by its `categoryId`, and its `rootCode` repeats the kind of that shelf. Ids
 * are partly counted up from a base, so the ranges have to be kept apart by hand.
 */
import { OUTSIDE } from '../../table'
import { brochures } from './brochures'
import { picture, tea, type Piece } from './piece'

/**
 * The `categoryId` and `rootCode` of a piece have to agree with a row here: films use 2721 with
 * 'video', files 2731 with 'file'. The posters' shelf has no piece in this module.
 */
export const shelves: [id: number, rootCode: string, name: string][] = [
  [2711, 'poster', '节日海报'],
  [2721, 'video', '茶与生活'],
  [2731, 'file', '产品资料'],
  [2741, 'brochure', '活动彩页'],
  [2751, 'hair_circle', '每日发圈'],
  [2761, 'marketing_script', '开场白'],
]

/**
 * Title, picture and `videoType`. The position counts too: it gives the id, the author and whether
 * a tea is linked, so add new films at the end. There is room for 20, because the next would get
 * 2821 + 20 = 2841, the id of the first brochure.
 */
const films = [
  ['清晨六点的茶山', 'tea-field', 1],
  ['一片叶子的十二道工序', 'gift-workshop', 2],
  ['水温差十度，香气差一截', 'teapot', 1],
  ['把春天装进罐子里', 'sunrise', 1],
  ['礼盒是怎么折出来的', 'wrapped-gift', 2],
  ['茶席上的三件小事', 'lantern', 1],
  ['桂花乌龙的第一泡', 'herb', 1],
  ['开店第一天，摆什么', 'convenience-store', 1],
  ['给爸妈的下午茶', 'teapot', 1],
  ['烫金原来是这样压上去的', 'gift-workshop', 2],
  ['雨前和明前，怎么分', 'tea-field', 1],
  ['收一罐好茶的正确姿势', 'sunrise', 1],
] as const

/**
 * Title and text, where `<br/>` breaks the line. `as const` keeps each row a pair, so that taking
 * it apart below gives two strings.
 */
const scripts = [
  ['客户说太贵了', '我懂，价格是要好好看。<br/>您更在意口感，还是包装？我按您的预算重新配一版。'],
  [
    '客户说再考虑考虑',
    '没问题，您慢慢想。<br/>方便问一下，是价格、交期还是样式让您犹豫？我先帮您把这一条弄清楚。',
  ],
  ['客户要比三家', '应该的。<br/>我把用料和克重写成一张表发您，拿着它去比，一目了然。'],
  ['客户嫌起订量高', '第一次合作，五十个也做。<br/>等您卖顺了，我们再谈一千个的价。'],
  ['客户催交期', '您的礼盒今天上了印刷机。<br/>周四下午我拍成品给您看，周五发出。'],
  [
    '客户收到货不满意',
    '真对不起，让您糟心了。<br/>麻烦拍两张照片给我，今天之内给您一个说法，补发还是退款由您定。',
  ],
  ['客户很久没回消息', '上次说的茶样还给您留着。<br/>这周要是方便，我顺路送过去，您不用特意等。'],
  [
    '请老客户介绍朋友',
    '您的朋友要是也在找礼盒，直接报您的名字。<br/>我按老客户的价给他，也给您备一份新茶。',
  ],
  [
    '节前提醒备礼',
    '离中秋还有四十天。<br/>现在定，能挑盒型，也不用付加急费。要不要先把去年的单子发您看看？',
  ],
  ['邀请到店喝茶', '周六下午店里开新茶。<br/>不买也没关系，来坐坐，泡三款给您比比看。'],
  ['介绍会员的好处', '一年喝两斤以上，会员就回本了。<br/>我帮您按去年的单子算了一下，能省三百多。'],
  ['解释明前和雨前', '明前嫩，雨前香。<br/>自己喝选雨前更划算，送长辈就选明前。'],
  ['客户问能不能开票', '可以的，增值税普票、专票都开。<br/>把抬头和税号发我，跟着货一起寄出。'],
  ['客户问保质期', '绿茶冷藏十八个月，红茶常温三年。<br/>开封以后，尽量一个月内喝完。'],
  [
    '跟进报价单',
    '报价单昨天发您了，有两处可以再省：<br/>内衬换成纸浆托，烫金改成压凹。要不要我改一版？',
  ],
  ['谢谢客户下单', '订单收到，谢谢您信任。<br/>从现在起有任何问题，直接找我就行。'],
  ['客户生日祝福', '生日快乐！<br/>给您留了一泡今年最好的桂花乌龙，下次来店里喝。'],
  ['新品第一时间告知', '刚到一款手工竹盒，只有八十个。<br/>想起您去年问过，先发您看看。'],
  ['约客户看样', '样品做好了。<br/>您看周三还是周四方便？我带着三种纸过去，摸一摸就知道差别。'],
  ['收尾请评价', '茶喝得还习惯吗？<br/>要是满意，麻烦点个好评；要是哪里不好，先告诉我。'],
  [
    '加盟咨询第一句',
    '您好，感谢关注。<br/>您是想在老家开，还是在现在的城市？不同的地方，我给您看不同的店。',
  ],
] as const

/** The landing page of the tenant's shared link. */
export const HOME_PAGE = 'sc2843'

/**
 * Authors of the films go round by fours: the third, 2823, has none and so belongs to the tenant.
 * Every third film, from the first on, links the tea. Of the three files, the first two carry a
 * JSON string with name and size (1,572,864 bytes, or 1.5 MiB), and the last goes without. Scripts
 * count from 28,720, well away from the four-digit ids, and every third is by 1004.
 */
export const pieces: Piece[] = [
  ...films.map(([title, name, videoType], index): Piece => ({
    id: 2821 + index,
    rootCode: 'video',
    categoryId: 2721,
    title,
    brief: `${title}。<br/>茶山上拍的，没有滤镜。`,
    pic: `article/${name}`,
    by: [1004, 1005, undefined, 1002][index % 4],
    params: {
      video: {
        playUrl: `${OUTSIDE}/static/video/tea.mp4`,
        coverURL: picture(`article/${name}`),
        duration: 6,
      },
      videoType,
      product: index % 3 ? undefined : tea,
    },
  })),
  ...brochures,
  ...['礼盒定制报价单（2024春）', '茶叶检测报告', '门店陈列手册'].map((title, index): Piece => ({
    id: 2851 + index,
    rootCode: 'file',
    categoryId: 2731,
    title,
    brief: title,
    pic: 'article/gift-workshop',
    params: {
      shareText: '发给客户前先看一遍，数字以合同为准。',
      brief: index < 2 ? JSON.stringify({ title: `${title}.pdf`, size: 1_572_864 }) : undefined,
    },
  })),
  {
    id: 2861,
    rootCode: 'hair_circle',
    categoryId: 2751,
    title: '春茶上新九宫格',
    brief: '今年的第一锅茶，香气是藏不住的。\n想尝的朋友，留个言，我寄给你。',
    params: {
      imageList: ['tea-field', 'sunrise', 'lantern', 'teapot', 'herb', 'wrapped-gift']
        .concat(['gift-workshop', 'convenience-store', 'pot-of-food'])
        .map((name) => ({ url: picture(`article/${name}`) })),
    },
    by: 1005,
  },
  {
    id: 2862,
    rootCode: 'hair_circle',
    categoryId: 2751,
    title: '周末一句话',
    brief: '忙了一周，记得给自己泡杯茶。',
  },
  {
    id: 2871,
    rootCode: 'marketing_script',
    categoryId: 2761,
    title: '第一次加好友怎么开口',
    brief:
      '您好，我是青屿茶事的陈立。<br/>上次您在店里尝的那款龙井，今年的新茶刚到。<br/>我给您留了一小罐茶样，方便的话发我一个地址，明天就能寄出。喝着喜欢再聊，不喜欢也告诉我，我帮您挑更合适的。<br/>祝您今天顺利。',
  },
  ...scripts.map(([title, brief], index): Piece => ({
    id: 28_720 + index,
    rootCode: 'marketing_script',
    categoryId: 2761,
    title,
    brief,
    by: index % 3 ? undefined : 1004,
  })),
  {
    id: 2881,
    rootCode: 'grass',
    categoryId: 2701,
    title: '周末去茶山，带回一身香',
    brief: '出城四十分钟，就是另一种慢。',
    text: '<p>清晨的雾还没散，采茶的阿姨已经下山了。</p><p>坐在屋檐下喝第一泡，听得见鸟叫，也听得见水开。</p>',
    pic: 'article/tea-field',
    params: {
      imageList: ['tea-field', 'sunrise', 'teapot'].map((name) => ({
        url: picture(`article/${name}`),
      })),
      product: tea,
    },
    by: 1005,
  },
]

/** Beside an article stands what it speaks of. */
export const linkedTea = { ...tea, pic: tea.icon }
