/*
 * Draws promotional banners as SVG strings: a gradient ground, a soft glow, a small group of
 * objects, a headline and a smaller line below it. A path names a shape and a poster; the shape
 * picks the coordinates from one table, the poster picks tone, texts and things from the other,
 * and `banner` joins the two. Both lookups have a fallback, so an unknown shape or poster name
 * still leads to a drawing. The tables hold no drawing code, which is why a new campaign is just a
 * new entry.
 */
import { tones, toneOf, type Tone } from './colours'
import { blend, item, moved, SERIF, shadow, sheet, words } from './draw'
import { thing } from './products'
import { choiceOf } from '../lines'

/**
 * Coordinates are pixels of the banner itself, counted from the top left, because `sheet` gives
 * the viewBox the same width and height. The y of `stage` is the ground on which the shadow of the
 * first thing lies.
 */
interface Layout {
  width: number
  height: number
  /** Left end of the headline's base line, and its size. */
  text: [x: number, y: number, size: number]
  /** Where the things stand, and how large. */
  stage: [x: number, y: number, scale: number]
}

/** The home tab's banner keeps clear of the top bar above it and of the sheet that overlaps it. */
const layouts: Record<string, Layout> = {
  main: { width: 750, height: 560, text: [48, 250, 58], stage: [520, 480, 1.08] },
  tall: { width: 330, height: 512, text: [28, 78, 38], stage: [165, 470, 0.92] },
  wide: { width: 690, height: 270, text: [40, 112, 40], stage: [520, 246, 0.82] },
  film: { width: 702, height: 395, text: [48, 168, 56], stage: [520, 352, 1.02] },
  strip: { width: 702, height: 176, text: [40, 82, 40], stage: [540, 166, 0.56] },
  ribbon: { width: 702, height: 200, text: [40, 92, 44], stage: [540, 188, 0.62] },
  square: { width: 332, height: 326, text: [28, 70, 38], stage: [176, 300, 0.72] },
  flat: { width: 332, height: 150, text: [24, 66, 30], stage: [256, 138, 0.4] },
  pop: { width: 600, height: 730, text: [60, 150, 76], stage: [300, 640, 1.4] },
}

/**
 * `things` holds three names at most: `banner` has three places and reads them without a check, so
 * a fourth name would fail while its place is taken apart. The first name is the one that stands
 * in front.
 */
type Poster = [tone: Tone, headline: string, line: string, things: string[]]

const posters: Record<string, Poster> = {
  'smart-packaging': [
    'sky',
    '智能包装',
    '轻触手机，一眼见真',
    ['giftbox_shield_night_正品', 'tin_sparkles_mint_芯', 'roll_shield_sky_真'],
  ],
  'spring-tea': [
    'jade',
    '明前春茶',
    '头采嫩芽，现炒现发',
    ['tin_herb_sand_龙井', 'tin_blossom_lemon_白茶', 'teacup-without-handle'],
  ],
  'gift-season': [
    'coral',
    '心意好礼',
    '一盒装下所有惦记',
    ['wrapped-gift', 'bag_ribbon_rose_喜', 'bouquet'],
  ],
  trace: [
    'night',
    '一物一码',
    '从茶园到手中',
    ['pouch_sheaf-of-rice_amber_谷物', 'mobile-phone', 'roll_shield_mint_溯源'],
  ],
  'factory-price': [
    'amber',
    '工厂直供',
    '三天打样，五十起订',
    ['giftbox_herb_coral_礼', 'package', 'bag_recycling-symbol_jade_环保'],
  ],
  'new-tins': [
    'plum',
    '新品罐装',
    '锁住第一口鲜',
    ['tin_fallen-leaf_night_茶', 'tin_cherry-blossom_rose_花', 'tin_herb_jade_绿'],
  ],
  labels: [
    'mint',
    '防伪标签',
    '撕毁即失效',
    ['roll_shield_sky_正品', 'card_crown_night_会员', 'bottle_wine-glass_plum_酒'],
  ],
  'brand-tea': ['jade', '青屿茶事', '自有茶园二百亩', ['tin_herb_sand_青屿', 'teapot', 'herb']],
  'brand-health': [
    'rose',
    '半夏养生',
    '下班后，好好照顾自己',
    ['lotus', 'jar_chestnut_amber_芝麻丸', 'honey-pot'],
  ],
  'brand-packaging': [
    'sand',
    '禾木包装',
    '二十年纸品工厂',
    ['giftbox_herb_jade_禾木', 'package', 'bag_ribbon_sky_好'],
  ],
  'brand-chips': [
    'sky',
    '微芯标签',
    '年产五亿枚感应标签',
    ['card_sparkles_night_芯片', 'roll_shield_mint_微芯', 'mobile-phone'],
  ],
  'course-season': ['plum', '养生学堂', '跟着节气学调理', ['books', 'lotus', 'potted-plant']],
  'course-tea': ['jade', '茶艺入门', '七天泡好一杯茶', ['teapot', 'graduation-cap', 'herb']],
  community: ['sky', '社区新鲜事', '晒一晒你的好物', ['camera', 'speech-balloon', 'teddy-bear']],
  'farm-aid': [
    'jade',
    '助农专场',
    '十二个县的当季好味',
    ['pouch_sheaf-of-rice_lemon_新米', 'tangerine', 'ear-of-corn'],
  ],
  'tea-party': [
    'mint',
    '午后茶席',
    '满199减20，茶点一起带走',
    ['teapot', 'teacup-without-handle', 'cookie'],
  ],
  'new-year': [
    'coral',
    '年货开仓',
    '坚果礼盒直降四十',
    ['red-envelope', 'wrapped-gift', 'chestnut'],
  ],
  'red-envelope': [
    'coral',
    '开门红包',
    '8元无门槛，今天就能用',
    ['red-envelope', 'coin', 'ribbon'],
  ],
  share: ['sky', 'Morvane 云平台', '好包装，让好产品被看见', ['shopping-bags', 'wrapped-gift']],
  service: ['mint', '安心购物', '正品保障 · 破损包赔 · 七天退换', ['shield', 'delivery-truck']],
}

/** "tall/new-tins": the shape of the place, then the poster. */
export function banner(path: string): string {
  // Reversing puts the poster first, so the shape can be left out: "tall/new-tins" gives the name
  // "new-tins" and the shape "tall", while "new-tins" alone falls to "wide".
  const [name = '', shape = 'wide'] = path.split('/').toReversed()
  const { width, height, text, stage } = choiceOf(layouts, shape) ?? layouts.wide!
  // A name without a poster becomes the single thing on the stage, with both texts empty. Its tone
  // is undefined, so the colours come from `toneOf` and stay the same for that name.
  const [tone, headline, line, things] = choiceOf(posters, name) ?? [undefined, '', '', [name]]
  const { deep, mid, soft } = tone ? tones[tone] : toneOf(name)
  const ground = blend([deep, mid])
  const glow = blend(['rgba(255,255,255,.55)', 'rgba(255,255,255,0)'], { round: true })
  const [x, y, scale] = stage
  const [left, base, largest] = text
  // The headline gets 42% of the width, counting each character as wide as the type size, which
  // suits Chinese letters. Four characters in "square" allow 332 * 0.42 / 4 = 34.86, less than its
  // 38, so they shrink; in "wide" they allow 72.45 and the limit of 40 holds. An empty headline
  // divides by zero, and the minimum then returns `largest`.
  const size = Math.min(largest, (width * 0.42) / headline.length)
  // The first thing stands in front, the others look out behind it.
  const places = [
    [0, 0, 1],
    [-0.5, -0.1, 0.74],
    [0.52, -0.13, 0.7],
  ] as const
  // A place is a shift aside, a shift up and a share of the size, all relative to the stage and
  // grown with its scale. In "wide" the second thing stands at 520 - 0.5 * 230 * 0.82 = 425.7
  // across and 246 - 0.1 * 240 * 0.82 = 226.32 down. Each shadow comes before its object so that
  // it lies underneath.
  const group = things.map((each, index) => {
    const [aside, up, part] = places[index]!
    const [footX, footY] = [x + aside * 230 * scale, y + up * 240 * scale]
    return (
      shadow(footX, footY, 240 * scale * part, 0.35) +
      moved(footX, footY, scale * part, thing(each).drawn)
    )
  })
  // SVG paints in the order of the markup, so the group is reversed to bring the first thing last,
  // over its neighbours. The gradient definitions have to be in the same sheet as the fills that
  // refer to them by id.
  return sheet(
    width,
    height,
    `${ground.definition}${glow.definition}<path d="M0 0h${width}v${height}H0z" fill="${ground.fill}"/>
    <circle cx="${x}" cy="${y - 120 * scale}" r="${210 * scale}" fill="${glow.fill}"/>
    <circle cx="${x}" cy="${y - 120 * scale}" r="${165 * scale}" fill="#fff" opacity=".12"/>
    <path d="M0 ${height}V${height * 0.86}Q${width / 2} ${height * 0.74} ${width} ${height * 0.9}V${height}z" fill="#fff" opacity=".12"/>
    ${item('sparkles', x + 150 * scale, y - 250 * scale, 44 * scale)}
    ${group.toReversed().join('')}
    ${words(headline, left, base, { colour: '#fff', size, family: SERIF, weight: 900, spacing: 2 })}
    ${words(line, left, base + size * 0.95, { colour: soft, size: size * 0.5, weight: 500 })}`,
  )
}
