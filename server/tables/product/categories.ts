/*
 * Builds a flat category table from a compact tree of two levels. Each branch gives a top row with
 * pid 0, followed by its children, which point to it by pid and share its code.
 */
import type { Category } from '@/records/category'
import { OUTSIDE, table } from '../../table'

/** `code` names the branch of the mall that a category belongs to: brand goods or packaging. */
export interface FiledCategory extends Category {
  code: 'pinpai' | 'baozhuang'
}

const branches: [id: number, title: string, icon: string, children: Record<number, string>][] = [
  [100, '茶叶茶具', 'teapot', { 101: '绿茶白茶', 102: '红茶岩茶', 103: '花草茶', 104: '茶具' }],
  [200, '滋补养生', 'honey-pot', { 201: '药食同源', 202: '居家护理', 203: '到店理疗' }],
  [300, '礼品文创', 'wrapped-gift', { 301: '商务定制', 302: '节令礼盒', 303: '创意小物' }],
  [400, '食品生鲜', 'red-apple', { 401: '点心水果', 402: '粮油干货' }],
  [500, '家居日用', 'candle', { 501: '香氛洗护', 502: '数字服务' }],
  [
    600,
    '包装印刷',
    'package',
    { 601: '礼盒彩盒', 602: '纸袋软包', 603: '箱罐容器', 604: '智能标签', 605: '商务印刷' },
  ],
]

/**
 * Pictures of the children by id; branches carry their own above. A child without an entry here
 * would get a path ending in "undefined.png".
 */
const icons: Record<number, string> = {
  101: 'tin_herb_jade',
  102: 'tin_maple-leaf_coral',
  103: 'blossom',
  104: 'teacup-without-handle',
  201: 'ginger-root',
  202: 'thermometer',
  203: 'lotus',
  301: 'bag_ribbon_sky',
  302: 'moon-cake',
  303: 'teddy-bear',
  401: 'cookie',
  402: 'cooked-rice',
  501: 'lotion-bottle',
  502: 'framed-picture',
  601: 'giftbox_sparkles_rose',
  602: 'bag_recycling-symbol_sand',
  603: 'jar_honeybee_amber',
  604: 'roll_shield_sky',
  605: 'card_crown_night',
}

export const categories = table<FiledCategory>('categories', () =>
  branches.flatMap(([id, title, icon, children]) => {
    // Decided by id, so another packaging branch would have to be added to this test. Children 601
    // to 605 inherit the result.
    const code = id === 600 ? ('baozhuang' as const) : ('pinpai' as const)
    const picture = (name: string | undefined) => `${OUTSIDE}/static/icon/${name}.png`
    // Object keys are text, hence the conversion: "101" becomes id 101 with pid 100.
    return [
      { id, pid: 0, title, icon: picture(icon), code },
      ...Object.entries(children).map(([child, title]) => ({
        id: Number(child),
        pid: id,
        title,
        icon: picture(icons[Number(child)]),
        code,
      })),
    ]
  }),
)
