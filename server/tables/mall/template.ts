/*
 * Builds the demo mall page as an ordered list of blocks and stores it as the `template` table.
 * Small helpers fill in the repeated parts: `picture` makes image addresses, `tile` makes tappable
 * entries and `products` makes product lists, which some blocks spread and extend. Nested settings
 * are kept as JSON text in `content`, so a reader has to parse them. Blocks point at other records
 * through `contentId`; the `single_product` block, for one, names list 3201 of `picks`. Numbers
 * and numeric strings are mixed on purpose-neutral terms, so readers should compare them loosely.
 */
import type { Block, Tile } from '@/records/block'
import { OUTSIDE, table } from '../../table'

/** Hand-picked lists that blocks narrow their products to. */
export const picks = table<{ id: number; ids: number[] }>('picks', () => [
  { id: 3201, ids: [2003, 2206] },
])

/**
 * Takes a path below the static folder, without its ending. The `homecolumn` block joins three
 * results with commas into one `contentId`: index 0 is falsy and gives banner/square/new-tins, the
 * other two come from banner/flat.
 */
const picture = (path: string) => `${OUTSIDE}/static/${path}.png`

/**
 * An icon name without a slash is looked up in the icon folder, so 'teapot' becomes
 * icon/teapot.png, while 'banner/flat/farm-aid' is taken as a full path below the static folder.
 * The title serves as the content's name as well. `bannerType` is passed on as given, and JSON
 * keeps the difference between 9 and '9', so whoever reads a tile must accept both.
 */
const tile = (
  bannerTitle: string,
  icon: string,
  bannerType: number | string,
  bannerContent = '',
): Tile => ({
  bannerType,
  bannerContent,
  bannerTitle,
  bannerContentName: bannerTitle,
  picUrl: picture(icon.includes('/') ? icon : `icon/${icon}`),
})

/**
 * The last three arguments are plain numbers and easy to swap: theme, products per row, then how
 * many in all. For 'seckill' 1, 3, 6 become theme '1', lineNumber '3' and number 6; only the last
 * stays a number. `as const` keeps `titleType` at the literal 1 instead of widening it to any
 * number.
 */
const products = (module: string, title: string, theme: number, perRow: number, number: number) =>
  ({
    module,
    titleType: 1,
    titleCon: title,
    theme: String(theme),
    lineNumber: String(perRow),
    number,
  }) as const

/**
 * Encoded because it travels as the `url` parameter inside another page's path. Its slashes become
 * %2F, so the address stays one value and cannot be mistaken for parts of the outer path.
 */
const morePages = encodeURIComponent(`${OUTSIDE}/outside/module/more`)

/**
 * The demo tenant's mall from top to bottom: finding and saving first, then what runs out soon, then
 * what sells, then places and people. Every kind of block is there at least once.
 */
const mall: Omit<Block, 'id' | 'state'>[] = [
  {
    module: 'search_frame',
    titleCon: '好物集市',
    content: JSON.stringify({ backgroundType: 1, fontColorType: 2, searchType: 2 }),
  },
  {
    module: 'ad',
    contentId: 51,
    content: JSON.stringify({ sizeType: 2, pageDistance: 24 }),
  },
  {
    module: 'king_kong_district',
    contentId: 2,
    lineNumber: 5,
    content: JSON.stringify({
      lines: 2,
      selectDataKingLength: [
        [
          [
            tile('茶叶茶具', 'teapot', 9, '100'),
            tile('滋补养生', 'honey-pot', '9', '200'),
            tile('礼品文创', 'wrapped-gift', 9, '300'),
            tile('食品生鲜', 'red-apple', 9, '400'),
            tile('家居日用', 'candle', 9, '500'),
          ],
          [
            tile('限时秒杀', 'alarm-clock', 12),
            tile('多人拼团', 'handshake', 11),
            tile('到店服务', 'lotus', 3, 'pages/service/index'),
            tile('品牌入驻', 'convenience-store', '3', 'merchant/occupation/form/index'),
            tile('联系客服', 'speech-balloon', 8),
          ],
        ],
        [
          [
            tile('养生学堂', 'books', 24),
            tile('真伪查询', 'shield', 3, 'inquiry/index/index'),
            { bannerType: '' },
            tile('领券中心', 'ticket', 5),
            tile('社区', 'camera', 3, 'pages/interactive/index'),
          ],
          [
            tile('预约服务', 'calendar', 3, 'serviceProject/serviceList/serviceList'),
            tile('更多页面', 'compass', 3, `pages/webView/webView?url=${morePages}`),
          ],
        ],
      ],
    }),
  },
  {
    module: 'member_card',
    content: JSON.stringify({
      backgroundType: 2,
      colors: ['#3b4a63', '#1d2433'],
      fontColor: '#f3e3c3',
    }),
  },
  { module: 'coupon' },
  {
    module: 'marketing_plugin',
    number: 3,
    content: JSON.stringify({
      selectDataKingLength: [
        {
          pluginType: 12,
          title: '限时秒杀',
          titleSecond: '抢',
          fontColor: '#e5392f',
          colors: ['#ffe3df', '#fff1ee'],
        },
        {
          pluginType: '11',
          title: '多人拼团',
          titleSecond: '省',
          describe: '三人成团更划算',
          fontColor: '#e07a1f',
          colors: ['#ffeed6', '#fff7eb'],
        },
        {
          pluginType: 7,
          title: '社区团购',
          titleSecond: '近',
          describe: '今日下单，明日到店自提',
          fontColor: '#1f9d55',
          colors: ['#e3f6ea', '#f5fbf7'],
        },
      ],
    }),
  },
  products('seckill', '整点秒杀', 1, 3, 6),
  {
    module: 'homecolumn',
    contentId: ['new-tins', 'gift-season', 'farm-aid']
      .map((name, index) => picture(`banner/${index ? 'flat' : 'square'}/${name}`))
      .join(),
    content: JSON.stringify({
      selectDataKingLength: [
        [
          [
            tile('新品罐装', 'banner/square/new-tins', 2, '2509'),
            tile('心意好礼', 'banner/flat/gift-season', 9, '300'),
            tile('助农专场', 'banner/flat/farm-aid', 21, '3102'),
          ],
        ],
      ],
    }),
  },
  { ...products('recommend', '店长推荐', 1, 2, 6), titleSubtitle: '为你精选' },
  { ...products('New_customers', '新客专享', 2, 3, 3) },
  products('new_arrivals', '新品上架', 2, 2, 4),
  {
    module: 'ad',
    contentId: 52,
    sort: 0,
    content: JSON.stringify({ sizeType: 1, pageDistance: '24' }),
  },
  { ...products('hot_money', '本周热卖', 1, 3, 6), titleSubtitle: '本周热卖' },
  products('bargain', '邀友砍价', 1, 1, 2),
  products('joingroup', '拼着买', 1, 2, 4),
  products('group_buy', '搭着买更省', 2, 2, 4),
  products('group', '社区团购', 2, 1, 2),
  products('chosen', '精选榜单', 1, 2, 4),
  { ...products('p_list', '茶叶茶具', 2, 3, 6), contentId: 100 },
  { ...products('p_list', '食品生鲜', 2, 3, 6), contentId: '400' },
  {
    ...products('single_product', '年节大件', 1, 1, 2),
    content: JSON.stringify({ picked: true }),
    contentId: 3201,
  },
  products('member', '会员专区', 1, 1, 4),
  products('special', '专题', 1, 3, 2),
  {
    ...products('supplier_premium', '工厂直供', 2, 3, 3),
    contentId: 36,
    backgroundColor: '#eef4fb',
  },
  { module: 'sup_recommend', titleType: 1, titleCon: '优选供应商', backgroundColor: '#fff' },
  {
    module: 'merchant_template',
    theme: 1,
    titleType: 1,
    titleCon: '附近门店',
    content: JSON.stringify([11, 12, '15']),
  },
  {
    module: 'experts_recommend',
    titleType: 1,
    titleCon: '专家坐诊',
    content: JSON.stringify([{ id: 2601 }, { id: 2602 }, { id: 2603 }, { id: 2604 }]),
  },
  { module: 'doctor', contentId: 1 },
  {
    module: 'material_template',
    number: 3,
    titleType: 1,
    titleCon: '读一读',
    content: JSON.stringify({
      materialType: 1,
      content: [
        { id: 2701, name: '行业资讯' },
        { id: 2702, name: '养生知识' },
        { id: 2703, name: '品牌故事' },
      ],
    }),
  },
  { module: 'home_pop_up_ads', contentId: 53 },
  { module: 'red_envelopes', contentId: 1806, titleCon: picture('banner/pop/red-envelope') },
  // Kinds that only the manager's own program draws.
  ...['otherAd', 'type_district', 'live', 'sou', 'store_options'].map((module) => ({ module })),
]

/**
 * The order of the spread matters. `content` comes before it and is only a default, for blocks
 * such as 'coupon' that bring none; `state` and `id` come after it and always win. Ids follow the
 * position: the search frame is 3301, the first ad 3302. Inserting a block therefore shifts the
 * ids of those below it, so nothing should refer to a block by a fixed id.
 */
export const template = table<Block>('template', () =>
  mall.map((block, index) => ({ content: '', ...block, state: 0, id: 3301 + index })),
)
