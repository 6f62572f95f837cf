/** Customers in some number, for lists that go on and figures worth reading. */
export interface DemoCustomer {
  id: number
  realName: string
  nickName: string
  gender: 1 | 2
  /** Not everybody has bound one. */
  hasPhone: boolean
  /** When he came, by which door and from which source. */
  daysAgo: number
  portType: number
  resourceType: number
  /** His store. */
  merchantId?: number
  /** Who brought him. */
  pid?: number
  levelGrade?: number
}

const people: [realName: string, nickName: string, gender: 1 | 2][] = [
  ['方知夏', '知夏', 2],
  ['许明川', '山外川', 1],
  ['唐晚晴', '晚晴天', 2],
  ['韩牧', '牧牧', 1],
  ['叶子青', '青叶子', 2],
  ['罗家宁', '宁宁妈妈', 2],
  ['魏东来', '东来顺其自然', 1],
  ['姜雪', '初雪', 2],
  ['傅一凡', '一帆', 1],
  ['秦岚', '山岚', 2],
  ['邵天佑', '老邵爱喝茶', 1],
  ['夏至', '夏至未至', 2],
  ['郑南星', '南星', 1],
  ['梁小鱼', '小鱼干', 2],
  ['白景行', '景行', 1],
  ['薛冬梅', '冬梅姐', 2],
  ['顾言', '言少', 1],
  ['程思远', '思远', 1],
  ['尹初一', '初一十五', 2],
  ['曹北辰', '北辰', 1],
  ['温如玉', '如玉', 2],
  ['丁小满', '满满', 2],
  ['贺云帆', '云帆', 1],
  ['孟秋', '秋秋', 2],
  ['石磊', '三块石头', 1],
  ['江一苇', '一苇', 2],
  ['陆时雨', '时雨', 2],
  ['高远', '高高远远', 1],
  ['沈青禾', '青禾', 2],
  ['余庆', '年年有余', 1],
  ['宋词', '宋词', 2],
  ['马小川', '川味小馆', 1],
  ['田甜', '甜甜圈', 2],
  ['彭越', '跑步的老彭', 1],
  ['黎明月', '明月', 2],
  ['任平生', '平生', 1],
  ['蒋文静', '文静不文静', 2],
  ['严冬', '冬天里', 1],
  ['柳依依', '依依', 2],
  ['康乐', '乐乐', 1],
]

const FIRST = 1101
const PROMOTER = 1004

/** The first thirty came by one promoter, six more by customers of his, the others by themselves. */
function sharerOf(place: number): number | undefined {
  if (place < 30) return PROMOTER
  return place < 36 ? FIRST + place - 30 : undefined
}

export const customers = people.map(([realName, nickName, gender], place): DemoCustomer => ({
  id: FIRST + place,
  realName,
  nickName,
  gender,
  hasPhone: place % 9 !== 8,
  daysAgo: Math.round(place ** 1.6) + 0.3,
  portType: [9, 1, 2, 7, 3, 4][place % 6]!,
  // Some have been entered by hand.
  resourceType: place % 13 === 12 ? 13 : [4, 3, 6, 1, 5][place % 5]!,
  merchantId: [11, 12, undefined, 15][place % 4],
  pid: sharerOf(place),
  levelGrade: place % 7 ? undefined : 1 + (place % 2),
}))
