import type { Relative } from '@/records/relative'
import { ageOn, isIdentityNumber } from '../person'

/** What an identity number says about its owner. */
export interface Identity {
  /** Always with 18 characters. */
  idCard: string
  /** "1992-05-18" */
  birthday: string
  /** "1" male, "0" female. */
  sex: '0' | '1'
  age: number
}

const YOUNGEST = 8
const OLDEST = 89
export const NEEDS_GUARDIAN =
  '根据互联网处方药条例，用药人的年龄不得小于8岁，请使用监护人身份信息，开具处方，并告知在线医师'

const checkSign = (digits: string): string => {
  const sum = [...digits].reduce(
    (total, digit, place) => total + Number(digit) * (2 ** (17 - place) % 11),
    0,
  )
  return '10X98765432'[sum % 11]!
}

/** The birthday inside the number, whether or not there is such a day. */
const birthdayOf = (idCard: string) =>
  [idCard.slice(6, 10), idCard.slice(10, 12), idCard.slice(12, 14)].join('-')

/** Where the choice of a birthday begins: at the day that a typed number names. */
export const likelyBirthday = (idCard = ''): string =>
  isIdentityNumber(idCard) ? birthdayOf(idCard) : '1990-01-01'

function isPastDay(text: string, today: Date): boolean {
  const [year = 0, month = 0, day = 0] = text.split('-').map(Number)
  const date = new Date(year, month - 1, day)
  return year >= 1800 && date.getMonth() === month - 1 && date.getDate() === day && date <= today
}

/** Reads the number of somebody who is to take a prescribed drug, or says what is wrong with it. */
export function readIdentity(text: string, today = new Date()): Identity | string {
  if (!text) return '请输入身份证号码'
  if (text.length !== 15 && text.length !== 18) return '身份证号共有15位或18位'
  const isOld = text.length === 15
  const digits = isOld ? `${text.slice(0, 6)}19${text.slice(6)}` : text.slice(0, 17)
  if (!/^\d+$/.test(digits)) return '身份证除最后一位外，必须为数字！'
  const birthday = birthdayOf(digits)
  if (!isPastDay(birthday, today)) return '身份证输入错误'
  const idCard = digits + checkSign(digits)
  if (!isOld && text.toUpperCase() !== idCard) return '身份证输入错误！'
  const age = ageOn(birthday, today)!
  if (age > OLDEST || age <= 0) return '身份证异常'
  if (age < YOUNGEST) return NEEDS_GUARDIAN
  return { idCard, birthday, sex: Number(digits.slice(14)) % 2 ? '1' : '0', age }
}

/** How old somebody is today. The age that was stored with him has stood still since. */
export const ageOf = ({ birthday, idCard }: Partial<Relative>): number | undefined =>
  ageOn(birthday) ?? ageOn(birthdayOf(idCard ?? ''))

export const needsGuardian = (person: Partial<Relative>): boolean =>
  (ageOf(person) ?? YOUNGEST) < YOUNGEST
