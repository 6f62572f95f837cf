/*
 * Decides which customers a member of staff may see, joins what many tables know of one customer,
 * and saves what staff correct. membersOf draws the circle from the caller's staff record, and
 * memberOf picks one person from it or refuses; saveMember starts there. memberRow gathers the
 * short form, and memberRecord builds the full one on top of it. What staff note stands in a table
 * apart from the person's own row, so saving writes to both.
 */
import type { Loose } from '@/records/loose'
import type { MemberDetail, MemberRow } from '@/records/member'
import type { User } from '@/records/user'
import { isOn, same } from '@/rules/loose'
import { LONGEST_NAME, readSent, text } from '../../fields'
import { sentValues } from '../../lines'
import { people } from '../../people'
import type { Call } from '../../platform'
import { fillGaps, refuse, table } from '../../table'
import { arrivals, referrals } from '../account/accounts'
import { carers } from '../clinic/experts'
import { stores } from '../store/stores'
import { labels } from './labels'
import { levels, memberships } from './memberships'
import { acting, isStaff, managedStores, rightsOf, staff } from './staff'
import { team } from './team'

/** What staff have noted of a customer. */
export interface MemberNote {
  uid: number
  manageMarkName?: string
  remarks?: string
  landline?: string
  wechatNumber?: string
  email?: string
  /**
   * Ids of rows in labels; memberRecord turns them into names.
   */
  characterList?: number[]
  /** How he came to hold his level. */
  levelStrategyId?: Loose
}

export const memberNotes = table<MemberNote>(
  'memberNotes',
  () => [
    {
      uid: 1001,
      manageMarkName: '小满（西溪店）',
      remarks: '喜欢清淡的茶，多在周末到店。',
      wechatNumber: 'lin_xiaoman',
      characterList: [6602, 6605, 6631],
    },
    {
      uid: 1003,
      remarks: '公司年会定制礼盒，预算充足。',
      email: 'su@qingchuan.example',
      characterList: [6606, 6621],
      levelStrategyId: 5202,
    },
    { uid: 1101, characterList: [6612, 6622], landline: '0571-88000011' },
  ],
  { ownerOf: ({ uid }) => uid, onceBy: ({ uid }) => [uid], join: fillGaps },
)

/**
 * One of the named rights is enough. They come from rightsOf, so those that domains give count as
 * well.
 */
export function mustHave(call: Call, ...rights: string[]): void {
  const held = rightsOf(acting(call))
  if (!rights.some((right) => held.includes(right))) refuse('您没有权限')
}

const of = <Row extends { uid: number }>(rows: Row[], uid: number): Row | undefined =>
  rows.find((row) => row.uid === uid)

export const adviserOf = ({ rows }: Pick<Call, 'rows'>, uid: number): number | undefined =>
  of(rows(carers), uid)?.advisorId

/**
 * Ids may come as text or number, hence the loose comparison; a missing id or 0 finds nobody.
 */
const personOf = ({ rows }: Pick<Call, 'rows'>, id: Loose | undefined): User | undefined =>
  id ? rows(people).find((person) => same(person.id, id)) : undefined

const referrerOf = (call: Call, uid: number) => personOf(call, of(call.rows(referrals), uid)?.pid)

/** Whom a customer belongs to: the colleague or promoter who brought him. */
export function ownerOf(call: Call, uid: number): User | undefined {
  // Whoever brought the customer counts as owner only if he is on the staff or his isDistriUser is
  // 2. A customer brought by another customer has a referrer but no owner.
  const referrer = referrerOf(call, uid)
  const works = call.rows(staff).some(({ id }) => id === referrer?.id)
  return works || same(referrer?.isDistriUser, 2) ? referrer : undefined
}

/**
 * The customers whom the caller may see: everybody for who sees to the whole business, else those of
 * his stores, of no store, and those whom he serves or has brought.
 */
export function membersOf(call: Call): User[] {
  // A caller without a staff record is refused here, before any customer is read.
  const { id: own, superAdmin } = acting(call)
  // Temporary accounts are left out even for who sees to the whole business.
  const all = call.rows(people).filter(({ isTmpAccount }) => !isOn(isTmpAccount))
  if (isOn(superAdmin)) return all
  const managed = managedStores(call)
  // Any one of the four conditions will do. A customer of no store is seen by all staff; one of a
  // store that the caller doesn't manage only by his adviser or his owner.
  return all.filter(
    ({ id, merchantId }) =>
      !merchantId ||
      managed.some((store) => same(store.id, merchantId)) ||
      adviserOf(call, id) === own ||
      ownerOf(call, id)?.id === own,
  )
}

/**
 * An unknown id and a customer outside the caller's circle get the same refusal.
 */
export const memberOf = (call: Call, id: unknown): User =>
  membersOf(call).find((person) => same(person.id, id as number)) ?? refuse('您没有权限查看该会员')

/**
 * Grades are kept as 2 or as '1', so they are compared loosely. The end of the membership plays no
 * part here: one that ran out nine days ago still gives its level, unlike in levelName.
 */
function levelOf({ rows }: Call, uid: number) {
  const membership = of(rows(memberships), uid)
  const level = rows(levels).find(({ level }) => same(level, membership?.levelGrade))
  return { membership, level }
}

const storeOf = ({ rows }: Call, { merchantId }: User) => {
  const store = merchantId && rows(stores).find(({ id }) => same(id, merchantId))
  return store ? { id: store.id, title: store.title } : undefined
}

/**
 * Owner and referrer are both given, as they can differ: the parent fields are filled from the
 * owner, while `referrer` is whoever brought him.
 */
export function memberRow(call: Call, person: User): MemberRow {
  const { id, avatar, gender, nickName, mobile, registerTime } = person
  const { rows } = call
  const owner = ownerOf(call, id)
  const referrer = referrerOf(call, id)
  const adviser = personOf(call, adviserOf(call, id))
  return {
    id,
    avatar,
    gender,
    nickName,
    mobile,
    registerTime,
    manageMarkName: of(rows(memberNotes), id)?.manageMarkName,
    levelName: levelOf(call, id).level?.title,
    merchant: storeOf(call, person),
    advisorId: adviser?.id,
    advisorName: adviser?.realName,
    parentId: owner?.id,
    prealName: owner?.realName,
    pname: owner?.nickName,
    referrer: referrer && {
      id: referrer.id,
      realName: referrer.realName,
      nickName: referrer.nickName,
    },
  }
}

export function memberRecord(call: Call, person: User): MemberDetail {
  const { rows } = call
  const { id } = person
  // uid and characterList are taken out so that spreading the note doesn't carry them into the
  // record. Without a note, a bare uid keeps the lookups below working.
  const { characterList = [], uid, ...note } = of(rows(memberNotes), id) ?? { uid: id }
  const { membership, level } = levelOf(call, id)
  // Taken out of the row because the record gives it as parentUser, with realName under `name`.
  const { referrer, ...row } = memberRow(call, person)
  // Looked up among staff, so an adviser who has no staff record is named in the row but gets no
  // advisorInfo.
  const adviser = rows(staff).find((each) => each.id === row.advisorId)
  // This is the adviser's store; the customer's own stands in when no person is found for the
  // adviser.
  const store = storeOf(call, personOf(call, adviser?.id) ?? person)
  const arrival = of(rows(arrivals), uid)
  return {
    ...row,
    ...note,
    realName: person.realName,
    birthday: person.birthday,
    cardNo: person.cardNo,
    district: person.district,
    areaAdd: person.areaAdd,
    address: person.address,
    characters: rows(labels)
      .filter((label) => characterList.includes(label.id))
      .map(({ id, label }) => ({ id, label })),
    level: level?.id,
    levelGrade: membership?.levelGrade,
    expireTime: level && membership?.expireTime,
    parentUser: referrer && {
      id: referrer.id,
      name: referrer.realName,
      nickName: referrer.nickName,
    },
    advisorInfo: adviser && {
      id: of(rows(team), adviser.id)?.id ?? adviser.id,
      realName: adviser.realName,
      mobile: personOf(call, adviser.id)?.mobile,
      merchantTitle: store?.title,
      deptName: adviser.deptName,
      titleName: adviser.roleName,
    },
    merchantTitle: row.merchant?.title,
    userPort: arrival?.portType,
    userResource: arrival?.resourceType,
  }
}

/**
 * Adds an empty note when there is none, so it is meant for saving; reading goes through `of`,
 * which adds nothing. saveMember changes the returned row in place.
 */
export function noteOf({ rows }: Pick<Call, 'rows'>, uid: number): MemberNote {
  const known = of(rows(memberNotes), uid)
  if (known) return known
  const note: MemberNote = { uid }
  rows(memberNotes).push(note)
  return note
}

/**
 * These fields go to the person's own row, those in `noted` to the note; the phone is in neither.
 */
const personal = {
  nickName: text('', LONGEST_NAME),
  realName: text('', LONGEST_NAME),
  cardNo: text('', 30),
  gender: text(),
  district: text(),
  areaAdd: text(),
  address: text(),
}
const noted = { remarks: text('', 2000), landline: text(), wechatNumber: text(), email: text() }

/** Whether the call is about somebody as staff see him, and not about the caller's own record. */
export const isAboutMember = (call: Call, id: unknown): boolean =>
  !!id && (isStaff(call) || !same(id as number, call.user.id))

/** What staff correct of a customer. The phone that he signs in with stays his own. */
export function saveMember(call: Call): void {
  const { data, rows } = call
  const person = memberOf(call, data.id)
  const own = readSent(data, personal)
  const notes = readSent(data, noted)
  if (Object.keys({ ...own, ...notes }).length) mustHave(call, 'app:user:improve:information')
  // The name that staff mark him with passes by either right, while the fields above need the
  // first one.
  if ('manageMarkName' in data)
    mustHave(call, 'app:user:improve:information', 'user_mark_permission')
  // Comes after the checks of rights, since noteOf may add a row: a call refused there leaves no
  // empty note behind.
  const note = noteOf(call, person.id)
  Object.assign(person, own)
  Object.assign(note, notes, readSent(data, { manageMarkName: text('', LONGEST_NAME) }))
  if ('characterList' in data) {
    const chosen = sentValues(data.characterList)
    // Goes through the labels rather than the sent values, which drops unknown ids and repeats and
    // keeps the table's order: 6621, 6602, 6602 and 9 become 6602 and 6621. If nothing matches,
    // the list is emptied.
    note.characterList = rows(labels)
      .filter(({ id }) => chosen.some((one) => same(one, id)))
      .map(({ id }) => id)
  }
}
