import { dateText, readDate, twoDigits } from '@/rules/dates'
import { cents, yuan } from '@/rules/money'
import { isEmail, isMobile } from '@/rules/person'

export * from './files'

export { isEmail, isMobile, readDate }

type Text = string | null | undefined

// Dates and times

export const formatTimeComm: (date: Date, pattern: string) => string = dateText

export const formatTimeCommStr = (text: Text, pattern: string): string =>
  formatTimeComm(readDate(text), pattern)

export const formatTime = (date: Date) => ({
  t1: formatTimeComm(date, 'Y/M/D h:m:s'),
  t2: formatTimeComm(date, 'Y-M-D'),
})

export const transTime = (secondsSinceEpoch: number | string): string =>
  formatTimeComm(new Date(Number(secondsSinceEpoch) * 1000), 'Y-M-D h:m:s')

/** A count of seconds as hours:minutes:seconds. */
export function formatTimes(count: number): string {
  const seconds = Math.max(0, Math.floor(count))
  return [Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60, seconds % 60]
    .map(twoDigits)
    .join(':')
}

const DAY = 86400

/** A count of seconds as "01天01:01:01". */
export const formatDayTimes = (count: number): string =>
  `${twoDigits(Math.max(0, Math.floor(count / DAY)))}天${formatTimes(count % DAY)}`

const AGES: [seconds: number, unit: string][] = [
  [30 * DAY, '月前'],
  [7 * DAY, '周前'],
  [DAY, '天前'],
  [3600, '小时前'],
  [60, '分钟前'],
]

/** How long ago a moment (in ms) was; nothing for one still to come. */
export function getDateDiff(moment: number): string | undefined {
  const age = (Date.now() - moment) / 1000
  if (!(age >= 0)) return undefined
  const step = AGES.find(([seconds]) => age >= seconds)
  return step ? Math.floor(age / step[0]) + step[1] : '刚刚'
}

/**
 * A moment or a period, as short as it can be read: the year only where it isn't this one, the time
 * only where it isn't midnight.
 */
export function getTimeText(start: Text, end?: Text, useTo = false, chineseUnits = false): string {
  const from = readDate(start)
  const to = readDate(end)
  const thisYear = new Date().getFullYear()
  const [year, month, day] = chineseUnits ? ['Y年', 'M月', 'D日'] : ['Y.', 'M.', 'D']
  const text = (date: Date, days: string) => {
    const time = formatTimeComm(date, date.getSeconds() ? 'h:m:s' : 'h:m')
    return formatTimeComm(date, days) + (time && time !== '00:00' ? ` ${time}` : '')
  }

  const startText = text(from, (from.getFullYear() === thisYear ? '' : year) + month + day)
  if (Number.isNaN(to.getTime())) return startText

  const sameYear = to.getFullYear() === from.getFullYear()
  let days = month + day
  if (to.getFullYear() !== thisYear) {
    if (!sameYear) days = year + days
    else if (to.getMonth() === from.getMonth()) days = day
  }
  return startText + (useTo ? '至' : '-') + text(to, days)
}

/** The date of a server text as it stands there, or its hours and minutes. */
export const captureTime = (text: Text, timeOnly = false): string =>
  (timeOnly ? /\d+:\d+/ : /\d+[-/]\d+[-/]\d+/).exec(text ?? '')?.[0] ?? ''

/** The month of a date text and the month before it. */
export function getPreMonth(text: string) {
  const [year, month] = text.split('-')
  const before = new Date(Number(year), Number(month) - 2)
  return { t1: `${year}-${month}`, t2: formatTimeComm(before, 'Y-M') }
}

export function getBaseCurrentDateTiem(date: Date, dateOnly = false, mode?: 'hours'): string {
  if (mode === 'hours') return formatTimeComm(date, 'h:m')
  return formatTimeComm(date, dateOnly ? 'Y-M-D' : 'Y-M-D h:m')
}

export const getCurrentDateTiem = (): string => getBaseCurrentDateTiem(new Date())

function daysAgo(days: number): Date {
  const date = new Date()
  date.setDate(date.getDate() - days)
  return date
}

export const getCurrentDateTiembeforeDay = (days: number): string =>
  getBaseCurrentDateTiem(daysAgo(days))

export const getDaysAgoDateTime = (days: number): string =>
  getBaseCurrentDateTiem(daysAgo(days), true)

// What people type, and what is hidden of it

const CARD_NUMBER =
  /^([1-9]\d{5}(?:19|20)\d\d(?:0[1-9]|1[0-2])(?:0[1-9]|[12]\d|3[01])\d{3})([\dXx])$/

/** Whether an identity number is well formed and its check digit fits. */
export function isCardNo(text: Text): boolean {
  const [, digits, check] = CARD_NUMBER.exec(text ?? '') ?? []
  if (!digits) return false
  const sum = [...digits].reduce(
    (sum, digit, place) => sum + Number(digit) * (2 ** (17 - place) % 11),
    0,
  )
  return '10X98765432'[sum % 11] === check?.toUpperCase()
}

/** An identity number with its birthday hidden. */
export const styleHintText = (text: Text): string =>
  (text ?? '').replace(/^(\d{6})\d{8}(\d{3}[\dXx])$/, '$1********$2')

/** A mobile number with its middle hidden. */
export const styTelText = (text: Text): string =>
  (text ?? '').replace(/^(\d{3})\d{4}(\d{4})$/, '$1****$2')

/** Any account or number with its middle hidden. */
export function styleHintPhoneText(text: Text): string {
  if (!text || text.length === 11) return styTelText(text)
  return `${text.slice(0, 3)}****${text.length > 7 ? text.slice(-4) : ''}`
}

// Numbers

/** A count for a badge: 99+, 999+, 3w+. */
export function formatNumbers(count: number): number | string {
  if (count >= 10000) return `${Math.floor(count / 10000)}w+`
  if (count >= 999) return '999+'
  return count >= 99 ? '99+' : count
}

export const formatNumbers_99 = (count: number): number | string => (count > 99 ? '99+' : count)

/** An amount in yuan with its two decimals. */
export const toDecimal = (amount: number | Text): string => yuan(cents(amount))

// Texts

/** A query text. The values go in as they are; missing ones are left out. */
export const convertUrlObj = (record: Record<string, unknown>): string =>
  Object.entries(record)
    .filter(([, value]) => value != null)
    .flatMap(([key, value]) => [value].flat().map((one) => `${key}=${one}`))
    .join('&')

/** The words of a rich text, without its markup, line feeds and blanks. */
export const removeHtml = (text: Text): string =>
  (text ?? '')
    .replace(/<\/?.+?>/g, '')
    .replace(/[\n ]/g, '')
    .replace(/<br\s*\/?>/gi, '')

const MARKUP: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;' }
const PLAIN: Record<string, string> = { '&amp;': '&', '&lt;': '<', '&gt;': '>', '&nbsp;': ' ' }

/** Typed text as the rich text that materials are stored in. Typed markup stays what was typed. */
export const preText = (text: Text): string =>
  (text ?? '')
    .replace(/[&<>]/g, (sign) => MARKUP[sign]!)
    .replace(/\r?\n/g, '<br/>')
    .replace(/\s/g, '&nbsp;')

/** The typed text again. */
export const nextText = (text: Text): string =>
  (text ?? '').replace(/&(?:amp|lt|gt|nbsp);|<br\s*\/?>/gi, (mark) => PLAIN[mark] ?? '\r\n')

export const isGifImg = (address: string): boolean => /\.(gif|GIF)$/.test(address)

// Records and lists

export const isArray = (value: unknown): value is unknown[] => Array.isArray(value)

export const isObject = (value: unknown): value is Record<string, unknown> =>
  Object.prototype.toString.call(value) === '[object Object]'

export function equalsObj(a: unknown, b: unknown): boolean {
  if (a === b) return true
  if (isArray(a) && isArray(b))
    return a.length === b.length && a.every((one, index) => equalsObj(one, b[index]))
  if (!isObject(a) || !isObject(b)) return false
  const keys = Object.keys(a)
  return (
    keys.length === Object.keys(b).length &&
    keys.every((key) => Object.hasOwn(b, key) && equalsObj(a[key], b[key]))
  )
}

/** How a sales lead can end. */
export const getMaxState = () => [
  { name: '跟进中', status: 2 },
  { name: '已成交', status: 3 },
  { name: '延缓搁置', status: 4 },
  { name: '转线索培育', status: 1 },
  { name: '释放至公海', status: 6 },
  { name: '关闭需求', status: 5 },
]

/** The stages of following a lead up. */
export const getGjState = () =>
  ['商机', '沟通', '方案确认', '商务谈判', '签约'].map((name, index) => ({
    name,
    status: index + 1,
    maxStatus: 2,
  }))

const MESSAGES = [
  '新素材',
  '线索提醒',
  '跟进提醒',
  '新会员提醒',
  '收款',
  '订单付款',
  '退单',
  '库存',
  '浏览提醒',
]

export const msgTypeText = (type: number | string): string =>
  MESSAGES[Number(type) - 1] ?? '系统消息'

// Colours and taps

/** The red, green and blue of "#rgb" or "#rrggbb". */
function channels(colour: string): number[] {
  const digits = colour.slice(1)
  const pairs = digits.length === 3 ? digits.replace(/./g, '$&$&') : digits
  return pairs.match(/../g)!.map((pair) => parseInt(pair, 16))
}

/** A ramp of `count` colours from one to the other. */
export function stepsColor(start: string, end: string, count: number, gamma?: number): string[] {
  const power = gamma || 1
  const light = (colour: string) => channels(colour).map((channel) => (channel / 255) ** power)
  const from = light(start)
  const to = light(end)
  return Array.from({ length: count }, (_, step) => {
    const share = count > 1 ? step / (count - 1) : 0
    const mixed = from.map((channel, index) => {
      const value = 255 * (channel * (1 - share) + to[index]! * share) ** (1 / power)
      return Math.round(value).toString(16).padStart(2, '0')
    })
    return `#${mixed.join('')}`
  })
}

/** An action that ignores calls for `interval` ms after one that ran. */
export function throttle<Args extends unknown[]>(
  action: (...args: Args) => unknown,
  interval = 1500,
): (...args: Args) => void {
  let last = -Infinity
  return (...args) => {
    const now = performance.now()
    if (now - last <= interval) return
    last = now
    action(...args)
  }
}
