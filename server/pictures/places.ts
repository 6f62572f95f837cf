/*
 * Draws the larger scenes: shop fronts and interiors, sample documents, landscapes, posters,
 * portraits and logos. A name is looked up in a table first; shops, scenes, faces and logos that
 * are not listed get a look derived from the name, so it is the same each time. Some names carry a
 * second part after an underscore, such as the view inside a shop or the title of a poster.
 * `stand` puts products and their shadows on the ground or a shelf, and the order of the markup
 * decides what covers what.
 */
import { hash, tones, toneOf, type Tone, type Tones } from './colours'
import { blend, item, moved, SERIF, shadow, sheet, words } from './draw'
import { thing } from './products'
import { choiceOf } from '../lines'

/** Store fronts and interiors, scenes of articles, faces and marks of merchants. */

const [WIDTH, HEIGHT] = [750, 480]

interface Shop {
  tone: Tone
  sign: string
  /**
   * Drawn with `item`, so it has to be a name of the icon set; a product name such as those in
   * `goods` would throw.
   */
  emblem: string
  /**
   * Four names for `thing`: the windows of the front read positions 0 to 3, and a shelf places its
   * goods at steps that leave room for four.
   */
  goods: string[]
  /**
   * Gives the front gates and a truck instead of awning, windows and plants, and puts a worker
   * behind the counter.
   */
  isFactory?: boolean
}

/**
 * Keys that are whole numbers are listed in rising order, however they are written here. `shopOf`
 * relies on this when it chooses among the first six, 11 to 16, so a new shop with a lower number
 * would change the look of unknown ids.
 */
const shops: Record<string, Shop> = {
  11: {
    tone: 'sky',
    sign: 'Morvane旗舰店',
    emblem: 'shopping-bags',
    goods: ['wrapped-gift', 'tin_herb_jade_茶', 'honey-pot', 'bag_ribbon_rose_礼'],
  },
  12: {
    tone: 'jade',
    sign: '青屿茶事',
    emblem: 'herb',
    goods: ['tin_herb_jade_龙井', 'teapot', 'tin_blossom_amber_岩茶', 'pouch_herb_mint_云雾'],
  },
  13: {
    tone: 'sand',
    sign: '禾木包装',
    emblem: 'package',
    goods: ['giftbox_herb_jade_礼', 'package', 'bag_ribbon_rose_喜', 'tin_fallen-leaf_night_茶'],
    isFactory: true,
  },
  14: {
    tone: 'night',
    sign: '微芯标签',
    emblem: 'sparkles',
    goods: ['roll_shield_sky_正品', 'card_crown_plum_会员', 'roll_rainbow_lemon_标签', 'laptop'],
    isFactory: true,
  },
  15: {
    tone: 'plum',
    sign: '半夏养生',
    emblem: 'lotus',
    goods: ['jar_chestnut_sand_芝麻丸', 'lotus', 'honey-pot', 'candle'],
  },
  16: {
    tone: 'coral',
    sign: '精选小店',
    emblem: 'red-heart',
    goods: ['teddy-bear', 'cookie', 'candle', 'tin_cherry-blossom_rose_花茶'],
  },
  17: {
    tone: 'rose',
    sign: '云朵礼造',
    emblem: 'wrapped-gift',
    goods: ['giftbox_ribbon_rose_礼', 'teddy-bear', 'bag_ribbon_sky_展', 'candle'],
  },
  18: {
    tone: 'amber',
    sign: '山禾田',
    emblem: 'sheaf-of-rice',
    goods: ['tangerine', 'honey-pot', 'cookie', 'jar_chestnut_sand_芝麻丸'],
  },
  19: {
    tone: 'mint',
    sign: '晨屿生活',
    emblem: 'candle',
    goods: ['candle', 'lotion-bottle', 'potted-plant', 'teacup-without-handle'],
  },
  20: {
    tone: 'sky',
    sign: '晨屿印务',
    emblem: 'receipt',
    goods: ['card_crown_night', 'framed-picture', 'package', 'scroll'],
    isFactory: true,
  },
  24: {
    tone: 'coral',
    sign: '纸上山川',
    emblem: 'scroll',
    goods: ['bag_ribbon_rose_喜', 'package', 'giftbox_ribbon_rose_礼', 'scroll'],
    isFactory: true,
  },
}

/** Branches look like the store whose name they carry. */
const branches: Record<string, string> = { 21: '12', 22: '15', 23: '11', 25: '11' }

/**
 * A branch is led to its store first, so "22" is looked up as "15"; other ids pass unchanged. The
 * result stays undefined for an unknown id because `logo` has a fallback of its own.
 */
const knownShop = (id: string): Shop | undefined => choiceOf(shops, choiceOf(branches, id) ?? id)
/**
 * Unknown ids share the first six shops by their hash: "7" gives 7 * 31 + 55 = 272, the remainder
 * of 6 is 2, and position 2 is shop 13.
 */
const shopOf = (id: string): Shop => knownShop(id) ?? Object.values(shops)[hash(id) % 6]!

/**
 * x, y is the point on the ground, the same for object and shadow. The shadow is written first so
 * that the object covers it.
 */
const stand = (name: string, x: number, y: number, scale: number) =>
  shadow(x, y, 240 * scale, 0.3) + moved(x, y, scale, thing(name).drawn)

/** "12" is the front of store 12, "12_2" and on are looks inside. */
export function store(name: string): string {
  // The view is tested as text, so even "12_0" leads inside. It should be a whole number, because
  // `inside` uses it to count through the goods.
  const [id = '', view] = name.split('_')
  const shop = shopOf(id)
  return sheet(WIDTH, HEIGHT, view ? inside(shop, Number(view)) : front(shop))
}

function front({ tone, sign, emblem, goods, isFactory }: Shop): string {
  const { light, soft, mid, deep } = tones[tone]
  const sky = blend([soft, light])
  // Twelve stripes of 44 make 528, exactly the width of the wall that starts at 111. Each ends in
  // a half circle of radius 22, half its own width, so the scallops join without a gap.
  const stripes = Array.from({ length: 12 }, (_, index) => {
    const x = 111 + index * 44
    return `<path d="M${x} 176h44v44a22 22 0 0 1-44 0z" fill="${index % 2 ? '#fff' : mid}"/>`
  }).join('')
  const gates = [150, 330, 510]
    .map(
      (x) =>
        `<rect x="${x}" y="230" width="130" height="170" fill="${soft}"/><path d="M${x} 258h130M${x} 286h130M${x} 314h130" stroke="#fff" stroke-width="3"/>`,
    )
    .join('')
  // This is put together for factories too, although only other shops print it, so their `goods`
  // need four names as well. The board at 374 comes after the goods and covers their lowest edge.
  const windows = `<rect x="136" y="236" width="190" height="138" rx="4" fill="${light}"/><rect x="436" y="236" width="190" height="138" rx="4" fill="${light}"/>
    ${stand(goods[0]!, 186, 372, 0.44)}${stand(goods[1]!, 276, 372, 0.44)}${stand(goods[2]!, 486, 372, 0.44)}${stand(goods[3]!, 576, 372, 0.44)}
    <path d="M136 374h190M436 374h190" stroke="${deep}" stroke-width="6"/>
    <rect x="346" y="236" width="70" height="170" rx="3" fill="${deep}"/><rect x="354" y="246" width="54" height="100" fill="${light}" opacity=".85"/>`
  // The order is from back to front. The trees come before the wall, which hides their inner
  // edges: the left one reaches 135 and the wall begins at 111. The sign board follows the wall,
  // and the truck and plants come last, in front of the house.
  return `${sky.definition}<path d="M0 0h${WIDTH}v${HEIGHT}H0z" fill="${sky.fill}"/>
    <circle cx="640" cy="80" r="42" fill="#fff" opacity=".8"/>
    <g opacity=".55">${item('evergreen-tree', 50, 330, 170)}${item('deciduous-tree', 706, 336, 160)}</g>
    <path d="M0 404h${WIDTH}v76H0z" fill="${mid}" opacity=".35"/>
    <rect x="111" y="96" width="528" height="310" rx="6" fill="#fff"/>
    <rect x="99" y="92" width="552" height="84" rx="8" fill="${deep}"/>
    ${item(emblem, 160, 134, 54)}
    ${words(sign, 396, 150, { colour: '#fff', size: 44, family: SERIF, weight: 900, anchor: 'middle', spacing: 6 })}
    ${isFactory ? gates : stripes + windows}
    ${isFactory ? item('delivery-truck', 600, 392, 150) + item('package', 210, 396, 70) : item('potted-plant', 112, 380, 78) + item('potted-plant', 640, 380, 78)}`
}

function inside({ tone, goods, isFactory }: Shop, view: number): string {
  const { light, soft, mid, deep } = tones[tone]
  const wall = blend([soft, light])
  // Starts the row at another article for each view: view 2 shows the goods 2, 3, 0, 1. With four
  // goods the interior repeats every four views, since odd and even return in step as well.
  const turned = goods.map((_, index) => goods[(index + view) % goods.length]!)
  // y is the top of the board, on which the goods stand. They are 162 apart, at 132, 294, 456 and
  // 618, within a board that runs from 52 to 698; a fifth would stand beyond its end.
  const shelf = (y: number, names: string[]) =>
    `${names.map((name, index) => stand(name, 132 + index * 162, y, 0.5)).join('')}
    <rect x="52" y="${y}" width="646" height="13" rx="3" fill="${mid}"/><rect x="52" y="${y + 13}" width="646" height="6" fill="#000" opacity=".12"/>`
  const lamp = (x: number) =>
    `<path d="M${x} 0v34" stroke="${deep}" stroke-width="3"/><path d="M${x - 28} 56a28 24 0 0 1 56 0z" fill="${deep}"/><ellipse cx="${x}" cy="58" rx="70" ry="22" fill="#fff" opacity=".5"/>`
  const host = isFactory ? 'factory-worker-light-skin-tone' : 'woman-tipping-hand-light-skin-tone'
  // Odd views show the host, even ones a second shelf with the goods in reverse order. The host is
  // 210 high around 360 and so ends at 465; the counter is painted afterwards from 410 down and
  // hides the lower part, which makes the figure stand behind it.
  return `${wall.definition}<path d="M0 0h${WIDTH}v${HEIGHT}H0z" fill="${wall.fill}"/>
    ${[160, 375, 590].map(lamp).join('')}
    ${shelf(212, turned)}
    ${
      view % 2
        ? `${item(host, 375, 360, 210)}<path d="M0 410h${WIDTH}v70H0z" fill="${deep}"/><path d="M0 410h${WIDTH}v12H0z" fill="#fff" opacity=".25"/>${stand(turned[1]!, 150, 412, 0.56)}${stand(turned[2]!, 600, 412, 0.56)}`
        : `${shelf(374, turned.toReversed())}<path d="M0 428h${WIDTH}v52H0z" fill="${mid}" opacity=".4"/>`
    }`
}

/** Papers whose picture is called by their kind. */
const papers: Record<string, () => string> = {
  // Labels are placed by their base line and bars by their top edge, so a bar at 92 belongs to the
  // label at 110, and both go down in steps of 78. The fifth bar is placed apart at 404, which is
  // 92 + 4 * 78, because its label of six characters ends near 226 and the bar must begin at 250
  // instead of 160.
  身份证人像面: () =>
    identityCard(
      ['姓名', '性别', '出生', '住址', '公民身份号码']
        .map((name, index) => words(name, 70, 110 + index * 78, { colour: '#3d78a8', size: 26 }))
        .join('') +
        [150, 70, 190, 250].map((width, index) => printed(160, 92 + index * 78, width)).join('') +
        printed(250, 404, 330) +
        `<rect x="500" y="80" width="180" height="230" rx="10" fill="#fff" opacity=".7"/>${item('bust-in-silhouette', 590, 200, 180)}`,
    ),
  身份证国徽面: () =>
    identityCard(
      item('classical-building', 130, 130, 130) +
        words('居民身份证', 450, 160, { ...title, colour: '#2c4a63' }) +
        ['签发机关', '有效期限']
          .map((name, index) => words(name, 150, 370 + index * 70, { colour: '#3d78a8', size: 26 }))
          .join('') +
        printed(290, 352, 260) +
        printed(290, 422, 320),
    ),
  // The sheet is 540 high like the other papers, so the shared HEIGHT of 480 is not used here.
  银行卡() {
    const face = blend(['#2f6fb5', '#123c6e'], { across: true })
    return sheet(
      WIDTH,
      540,
      `${face.definition}<path d="M0 0h${WIDTH}v540H0z" fill="#e9eef4"/>
      <rect x="30" y="30" width="690" height="480" rx="36" fill="${face.fill}"/>
      <circle cx="640" cy="120" r="230" fill="#fff" opacity=".07"/>
      ${words('银行卡', 80, 120, { colour: '#fff', size: 44, weight: 700 })}
      <rect x="80" y="190" width="100" height="76" rx="12" fill="#e9c987"/>
      <path d="M80 228h100M130 190v76" stroke="#a88443" stroke-width="3"/>
      ${words('6225 **** **** 8888', 80, 370, { colour: '#fff', size: 50, spacing: 3 })}
      ${words('借记卡', 80, 450, { colour: '#c9dcf0', size: 28 })}`,
    )
  },
}

/**
 * Stands below the papers that use it, which works because they are functions and run only once
 * the module has loaded. `as const` keeps the anchor as the exact word that `words` accepts, where
 * a plain object would make it any string.
 */
const title = { size: 58, family: SERIF, weight: 900, anchor: 'middle', spacing: 16 } as const

/**
 * A bar in place of printed text; its ends are round because the corner radius of 10 is half the
 * height.
 */
const printed = (x: number, y: number, width: number) =>
  `<rect x="${x}" y="${y}" width="${width}" height="20" rx="10" fill="#8aa3b8"/>`

/**
 * The content uses coordinates of the sheet, not of the card, whose edges lie 20 inside it. It is
 * written after the card, which would otherwise cover it.
 */
function identityCard(content: string): string {
  const ground = blend(['#eaf4fb', '#cfe4f2'])
  return sheet(
    WIDTH,
    540,
    `${ground.definition}<path d="M0 0h${WIDTH}v540H0z" fill="#e9eef4"/>
    <rect x="20" y="20" width="710" height="500" rx="30" fill="${ground.fill}" stroke="#a9c8de" stroke-width="3"/>${content}`,
  )
}

/** One of these papers, or the business licence of a company. */
export function licence(company: string): string {
  // Papers and companies share one set of names, so the papers are tried first; any other name is
  // printed on the licence as the company.
  const paper = choiceOf(papers, company)
  if (paper) return paper()
  const line = (y: number, width: number) =>
    `<rect x="90" y="${y}" width="${width}" height="12" rx="6" fill="#e3d3b4"/>`
  return sheet(
    WIDTH,
    540,
    `<path d="M0 0h${WIDTH}v540H0z" fill="#fbf5e6"/>
    <rect x="24" y="24" width="702" height="492" rx="8" fill="none" stroke="#c9a45c" stroke-width="6"/>
    <rect x="38" y="38" width="674" height="464" rx="4" fill="none" stroke="#c9a45c" stroke-width="2"/>
    ${words('营业执照', 375, 130, { ...title, colour: '#7a4b12' })}
    ${words(company, 90, 216, { colour: '#5c4a2c', size: 28 })}
    ${[250, 286, 322, 358, 394].map((y, index) => line(y, [420, 500, 360, 470, 300][index]!)).join('')}
    <circle cx="600" cy="400" r="66" fill="none" stroke="#d5352b" stroke-width="6"/>
    <path d="m600 362 9 28h29l-23 17 9 28-24-17-24 17 9-28-23-17h29z" fill="#d5352b"/>`,
  )
}

/**
 * Three things each, in the order main, second, third. Both `article` and `poster` take out all
 * three without a check.
 */
const scenes: Record<string, [tone: Tone, things: string[]]> = {
  'tea-field': ['jade', ['woman-farmer-light-skin-tone', 'tin_herb_jade_龙井', 'herb']],
  'gift-workshop': ['coral', ['giftbox_ribbon_rose_礼', 'scissors', 'man-factory-worker']],
  'green-box': ['mint', ['takeout-box', 'recycling-symbol', 'seedling']],
  exhibition: ['sky', ['bag_ribbon_sky_展', 'giftbox_sparkles_plum_新', 'busts-in-silhouette']],
  harvest: ['amber', ['man-farmer-light-skin-tone', 'sheaf-of-rice', 'tangerine']],
  subsidy: ['sky', ['classical-building', 'money-bag', 'scroll']],
  'live-class': ['plum', ['woman-teacher-light-skin-tone', 'video-camera', 'studio-microphone']],
  'cold-chain': ['mint', ['delivery-truck', 'grapes', 'snowflake']],
  'new-gift': ['rose', ['wrapped-gift', 'admission-tickets', 'party-popper']],
  delivery: ['sand', ['delivery-truck', 'package', 'house-with-garden']],
  'member-day': ['amber', ['crown', 'card_crown_plum_会员', 'shopping-bags']],
}

/** Things in the open country; "tea-field_2" shows the same ones from elsewhere. */
export function article(name: string): string {
  const [scene = '', view = '0'] = name.split('_')
  // An unlisted scene is taken as the name of an object: "trophy" shows a trophy with sparkles and
  // a plant, in colours derived from the word.
  const [tone, things] = choiceOf(scenes, scene) ?? [undefined, [scene, 'sparkles', 'potted-plant']]
  const { light, soft, mid }: Tones = tone ? tones[tone] : toneOf(scene)
  const turn = Number(view)
  // The view turns the roles around: "tea-field_2" makes the herb the main thing, the farmer the
  // second and the tin the third. Unlisted scenes are not turned, so the object that was asked for
  // stays the main one.
  const [main, second, third] = things.map(
    (_, index) => things[(index + (tone ? turn : 0)) % things.length]!,
  )
  const sky = blend([soft, light])
  const near = blend([mid, soft])
  // Odd views mirror the landscape: the scale flips it to the left of zero and the shift of 750
  // brings it back into the sheet. The things stay outside this group, or the print on them would
  // be reversed.
  const mirrored = turn % 2 ? `translate(${WIDTH} 0) scale(-1 1)` : ''
  // Mirrors just the place of a thing to match the landscape: 262 becomes 488 in odd views.
  const at = (x: number) => (turn % 2 ? WIDTH - x : x)
  // The things are written from the farthest to the nearest: each one stands lower and larger than
  // the one before and may cover it.
  return sheet(
    WIDTH,
    HEIGHT,
    `${sky.definition}${near.definition}<path d="M0 0h${WIDTH}v${HEIGHT}H0z" fill="${sky.fill}"/>
    <g transform="${mirrored}"><circle cx="590" cy="120" r="64" fill="#fff" opacity=".85"/>
    <path d="M0 330Q130 170 290 290T560 250T750 320v160H0z" fill="${mid}" opacity=".28"/>
    <path d="M0 390q210 -90 420 -30t330 -10v130H0z" fill="${near.fill}" opacity=".75"/></g>
    ${stand(third!, at(612), 384, 0.6)}${stand(second!, at(490), 432, 0.95)}${stand(main!, at(262), 446, 1.42)}`,
  )
}

/** An upright picture to put one's name on: "tea-field_春茶上新". */
export function poster(name: string): string {
  // Only the first two parts count, so a title is cut at an underscore of its own. Without a title
  // both text lines are empty.
  const [scene = '', title = ''] = name.split('_')
  const [tone, [main, second, third]] = choiceOf(scenes, scene) ?? [
    undefined,
    [scene, 'sparkles', 'potted-plant'],
  ]
  const { light, soft, mid, deep }: Tones = tone ? tones[tone] : toneOf(scene)
  const [sky, near] = [blend([soft, light]), blend([mid, soft])]
  const high = 1334
  // The title breaks after eight characters: at size 84 eight Chinese ones take 672, which from 60
  // ends at 732 of 750. The rest goes on the second line, which is not cut, so 16 is the most that
  // fits. The short rule moves from 280 to 390 when there is a second line.
  return sheet(
    WIDTH,
    high,
    `${sky.definition}${near.definition}<path d="M0 0h${WIDTH}v${high}H0z" fill="${sky.fill}"/>
    <circle cx="590" cy="420" r="120" fill="#fff" opacity=".75"/>
    <path d="M0 760Q150 540 330 700T620 620T750 740v594H0z" fill="${mid}" opacity=".25"/>
    <path d="M0 900q240 -130 480 -40t270 -20v494H0z" fill="${near.fill}" opacity=".8"/>
    ${words(title.slice(0, 8), 60, 230, { colour: deep, size: 84, family: SERIF, weight: 900 })}
    ${words(title.slice(8), 60, 340, { colour: deep, size: 84, family: SERIF, weight: 900 })}
    <path d="M64 ${title.length > 8 ? 390 : 280}h96" stroke="${deep}" stroke-width="8" stroke-linecap="round"/>
    ${stand(third!, 610, 900, 0.95)}${stand(second!, 530, 985, 1.3)}${stand(main!, 270, 1000, 2.1)}`,
  )
}

/**
 * Both lists must have the same length, because `allFaces` pairs them by position.
 */
const faces = {
  woman: [
    'woman-light-skin-tone',
    'woman-office-worker-light-skin-tone',
    'girl-light-skin-tone',
    'woman-student-light-skin-tone',
    'woman-light-skin-tone-curly-hair',
  ],
  man: [
    'man-light-skin-tone',
    'man-office-worker-light-skin-tone',
    'man-light-skin-tone-beard',
    'boy-light-skin-tone',
    'man-student-light-skin-tone',
  ],
}

/**
 * Mixes the two lists in turns, woman then man, for names that give no hint.
 */
const allFaces = faces.woman.flatMap((face, index) => [face, faces.man[index]!])

const known: Record<string, [face: string, tone: Tone]> = {
  guest: ['bust-in-silhouette', 'night'],
  lin: ['woman-light-skin-tone', 'mint'],
  zhou: ['man-light-skin-tone-beard', 'amber'],
  su: ['woman-office-worker-light-skin-tone', 'rose'],
  chen: ['man-office-worker-light-skin-tone', 'sky'],
  shen: ['man-light-skin-tone', 'night'],
}

/** Of one of the demo's people by name, or of anybody: "woman_1014". */
export function avatar(name: string): string {
  // The part before the underscore narrows the choice, but the whole name is hashed, so
  // "woman_1014" and "woman_1015" can have different faces.
  const fitting = choiceOf(faces, name.split('_')[0]!) ?? allFaces
  // A known person is matched by the full name and brings a tone along. The fallback holds a face
  // alone, which leaves `tone` undefined, and the colours then come from the name.
  const [face, tone] = choiceOf(known, name) ?? [fitting[hash(name) % fitting.length]!]
  const { soft, mid } = tone ? tones[tone] : toneOf(name)
  const ground = blend([soft, mid])
  return sheet(
    240,
    240,
    `${ground.definition}<path d="M0 0h240v240H0z" fill="${ground.fill}"/><circle cx="120" cy="110" r="92" fill="#fff" opacity=".25"/>${item(face, 120, 140, 200)}`,
  )
}

export function logo(name: string): string {
  // Accepts the id of a shop or a branch, or the exact text of the sign: "22" and "半夏养生" both lead
  // to shop 15 and its lotus on plum.
  const shop = knownShop(name) ?? Object.values(shops).find(({ sign }) => sign === name)
  // For an unknown name emblem and tone come from the same hash, but by the remainders of 7 and
  // 10, which have no common divisor, so all 70 pairs are possible. "a" hashes to 314 and gets
  // sparkles on plum.
  const emblem = shop?.emblem ?? emblems[hash(name) % emblems.length]!
  const { mid, deep } = shop ? tones[shop.tone] : toneOf(name)
  const ground = blend([mid, deep])
  return sheet(
    240,
    240,
    `${ground.definition}<path d="M0 0h240v240H0z" fill="${ground.fill}"/><circle cx="120" cy="120" r="86" fill="#fff" opacity=".94"/>${item(emblem, 120, 120, 112)}`,
  )
}

/**
 * Position and length decide the emblem of unlisted merchants, so adding or moving an entry gives
 * existing names another logo. The names go to `item` and have to be in the icon set.
 */
const emblems = ['herb', 'lotus', 'wrapped-gift', 'sheaf-of-rice', 'candle', 'package', 'sparkles']
