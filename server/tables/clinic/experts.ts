/*
 * Seeds the doctors, therapists and advisers of the stores from short rows, and keeps apart from
 * them which customer is looked after by whom. `staffContact` does not read the experts at all: it
 * turns a member of the staff from the `people` table into the contact card that customers see.
 */
import type { Expert } from '@/records/expert'
import { same } from '@/rules/loose'
import { people } from '../../people'
import type { Platform } from '../../platform'
import { fillGaps, OUTSIDE, table } from '../../table'
import { codePicture } from '../codes'

export interface KeptExpert extends Expert {
  /** The store where he sees customers. */
  merchantId: number
  /** 1 doctor, 2 therapist. */
  type: number
  /** 1 in service. */
  status: number
  /** His id among the tenant's staff. */
  sysUid: number
}

/**
 * A row may end early: the table then puts in store 15 and type 1, a doctor. A therapist therefore
 * has to spell out the store too, even when it is 15.
 */
type Row = [
  id: number,
  name: string,
  departmentName: string,
  label: string,
  projects: string,
  merchantId?: number,
  type?: number,
]

/**
 * An ASCII comma parts the entries of `label`, and the title must come first: a registration's
 * record shows only what stands before the first comma.
 */
const rows: Row[] = [
  [2601, '许知微', '中医内科', '主任医师,脾胃调理', '<p>胃胀反酸、食欲不振、体质调理</p>'],
  [2602, '程远山', '针灸推拿科', '副主任医师,颈肩腰腿', '<p>颈椎病、腰椎间盘突出、落枕</p>'],
  [2603, '叶青禾', '中医妇科', '主治医师,月经调理', '<p>经期不适、产后调养、更年期</p>'],
  [2604, '顾时安', '睡眠门诊', '主治医师', '<p>入睡困难、多梦早醒、焦虑疲惫</p>'],
  [2605, '宋小暖', '理疗部', '高级理疗师,十年经验', '<p>肩颈舒缓、艾灸温养</p>', 15, 2],
  [2606, '陆一舟', '理疗部', '理疗师', '<p>运动拉伸、足底按摩</p>', 15, 2],
  [2608, '何未晚', '理疗部', '理疗师,运动康复', '<p>久坐腰酸、运动后拉伸</p>', 22, 2],
  [2607, '周清和', '茶事顾问', '高级评茶员', '<p>选茶、储茶、茶席布置</p>', 12],
]

/**
 * The id decides the gaps: 2604 and 2608, divisible by 4, have no contact code, and only odd ids
 * have a contact number. `sysUid` is the id plus 5000, so 2601 becomes 7601.
 */
export const experts = table<KeptExpert>('experts', () =>
  rows.map(([id, name, departmentName, label, projects, merchantId = 15, type = 1]) => ({
    id,
    name,
    departmentName,
    label,
    projects,
    merchantId,
    type,
    status: 1,
    sysUid: id + 5000,
    headUrl: `${OUTSIDE}/static/avatar/expert${id}.png`,
    realName: name,
    brief: `<p>${name}，${departmentName}，从业二十年，擅长把复杂的事讲得明白。</p>`,
    // Not everybody can be added as a contact.
    wechatQrcode: id % 4 ? codePicture(`contact:${id}`) : undefined,
    wechatNumber: id % 2 ? `expert_${id}` : undefined,
  })),
)

/** Who of the staff looks after which customer. */
export const carers = table<{ uid: number; advisorId?: number; doctorId?: number }>(
  'carers',
  () => [
    { uid: 1001, doctorId: 2601 },
    { uid: 1003, advisorId: 1005, doctorId: 2604 },
  ],
  { stays: true, onceBy: ({ uid }) => [uid], join: fillGaps },
)

/** Somebody of the staff as the customers reach him whom he advises. */
export function staffContact({ rows }: Pick<Platform, 'rows'>, id: unknown) {
  // The id of a plain customer finds nobody here, since `isStaff` is asked as well; the caller
  // must be ready for undefined.
  const person = rows(people).find((each) => each.isStaff && same(each.id, String(id)))
  if (!person) return undefined
  const { realName, nickName, avatar, mobile, listMerchant = [] } = person
  return {
    id: person.id,
    uid: person.id,
    realName,
    nickName,
    username: realName,
    uHeadUrl: avatar,
    mobile,
    userExtend: { label: '资深顾问,包装定制,售后无忧' },
    merchantTitle: listMerchant.map(({ title }) => title).join(),
    wechatQrcode: codePicture(`contact:${person.id}`),
  }
}
