/*
 * Feeds fixed inputs to the text, date and colour helpers and compares what comes back. The clock
 * is set to the same moment before each test and given back after it, because several results
 * depend on today: whether a year is shown, how long ago something was, which day lies 15 back.
 * That clock moves only when a test advances it, as the one about throttling does.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { excludeSpecial } from '@/utils/request'
import * as util from '@/utils/util'

/**
 * Months count from zero, so 5 is June.
 */
const now = new Date(2024, 5, 15, 12, 30, 5)

beforeEach(() => void vi.useFakeTimers({ now }))
afterEach(() => void vi.useRealTimers())

describe('dates', () => {
  // The first row matters most: `new Date('2024-02-01')` would read a bare date as midnight UTC,
  // which is another moment wherever local time differs.
  test.each([
    ['2024-02-01', new Date(2024, 1, 1)],
    ['2024/2/1 9:05', new Date(2024, 1, 1, 9, 5)],
    ['2024-02-01 10:00:30', new Date(2024, 1, 1, 10, 0, 30)],
  ])('the server text %s is local time', (text, expected) => {
    expect(util.readDate(text)).toEqual(expected)
  })

  test('a text that names no date shows as nothing', () => {
    expect(util.formatTimeCommStr('长期', 'Y-M-D')).toBe('')
    expect(util.formatTimeCommStr(null, 'Y-M-D')).toBe('')
    expect(util.getTimeText('')).toBe('')
  })

  // The clock's year 2024 is left out and another year is named once, unless the end lies in a
  // different one: 2022.12.30至2023.01.02 shows both, 2023.12.30至01.02 drops 2024. Seconds show
  // only when they are not zero, and an empty end leaves the start alone.
  test.each([
    ['2024-06-01 09:00:00', '2024-06-03 18:00:30', true, false, '06.01 09:00至06.03 18:00:30'],
    ['2024-06-01', '2024-06-03', false, true, '06月01日-06月03日'],
    ['2023-03-01', '', false, true, '2023年03月01日'],
    ['2023-03-01', '2023-03-09', true, true, '2023年03月01日至09日'],
    ['2023-03-28', '2023-04-02', true, false, '2023.03.28至04.02'],
    ['2022-12-30', '2023-01-02', true, false, '2022.12.30至2023.01.02'],
    ['2023-12-30', '2024-01-02 08:00:00', true, false, '2023.12.30至01.02 08:00'],
  ])('the period from %s to %s', (start, end, useTo, chineseUnits, expected) => {
    expect(util.getTimeText(start, end, useTo, chineseUnits)).toBe(expected)
  })

  // Ages are rounded down to the largest unit that fits: 29 days are 4 weeks, and 59,999 ms are
  // not yet a minute. A moment still to come gives `undefined`.
  test.each([
    [-1, undefined],
    [59_999, '刚刚'],
    [60_000, '1分钟前'],
    [3 * 3_600_000, '3小时前'],
    [6 * 86_400_000, '6天前'],
    [29 * 86_400_000, '4周前'],
    [60 * 86_400_000, '2月前'],
  ])('%i ms ago is %s', (age, expected) => {
    expect(util.getDateDiff(now.getTime() - age)).toBe(expected)
  })

  test('countdowns, months and days', () => {
    // Hours run on past a day here: 360,061 seconds are 100:01:01, while `formatDayTimes` splits
    // 90,061 seconds into one day and 01:01:01.
    expect(util.formatTimes(100 * 3600 + 61)).toBe('100:01:01')
    expect(util.formatDayTimes(59)).toBe('00天00:00:59')
    expect(util.formatDayTimes(86400 + 3661)).toBe('01天01:01:01')
    expect(util.getPreMonth('2024-01-15')).toEqual({ t1: '2024-01', t2: '2023-12' })
    expect(util.captureTime('2024-02-01 09:30:00', true)).toBe('09:30')
    expect(util.captureTime('2024-02-01 09:30:00')).toBe('2024-02-01')
    expect(util.getDaysAgoDateTime(15)).toBe('2024-05-31')
    expect(util.getCurrentDateTiem()).toBe('2024-06-15 12:30')
  })
})

// The first two masks leave a text of another shape as it is. The third always puts four stars
// after the first three characters, however many it hides, and drops the tail when the text is too
// short for it: 12345 becomes 123****.
test.each([
  [util.styleHintText, '110105194912310021', '110105********0021'],
  [util.styleHintText, '11010519491231002X', '110105********002X'],
  [util.styleHintText, 'E12345678', 'E12345678'],
  [util.styTelText, '13800138000', '138****8000'],
  [util.styTelText, '0755-123456', '0755-123456'],
  [util.styleHintPhoneText, '13800138000', '138****8000'],
  [util.styleHintPhoneText, '6222021234567890', '622****7890'],
  [util.styleHintPhoneText, '12345', '123****'],
  [util.styleHintPhoneText, '', ''],
])('%o hides the middle of %s', (mask, text, expected) => {
  expect(mask(text)).toBe(expected)
})

test('what people type is checked', () => {
  const valid = (check: (text: string) => boolean, ...texts: string[]) => texts.filter(check)
  expect(valid(util.isMobile, '13800138000', '12800138000', '138001380001')).toEqual([
    '13800138000',
  ])
  expect(valid(util.isEmail, 'a.b@shop.com.cn', 'a@b', 'a b@c.cn', 'a@b..cn')).toEqual([
    'a.b@shop.com.cn',
  ])
  // The second number shares its first 17 digits with the valid one, whose check character is X,
  // so its final 1 is wrong; the third names a month 13.
  expect(
    valid(util.isCardNo, '11010519491231002X', '110105194912310021', '11010519491331002X'),
  ).toEqual(['11010519491231002X'])
})

test('punctuation and blanks leave a typed name', () => {
  expect(excludeSpecial(' 李_雷-Li 2，（东门）。')).toBe('李雷Li2东门')
  expect(excludeSpecial(undefined)).toBeUndefined()
})

test('typed text is stored as rich text that shows exactly what was typed', () => {
  const typed = '5 < 6 & "7"\r\n<img src=x onerror=alert(1)>\n&nbsp; &amp;lt; <br>'
  const stored = util.preText(typed)
  const shown = document.createElement('div')
  // Parsing the result as real markup shows that only the two line breaks became elements and the
  // typed tags stayed text.
  shown.innerHTML = stored
  expect([...shown.children].map((child) => child.tagName)).toEqual(['BR', 'BR'])
  // Line breaks come back as `\r\n` whichever way they were typed.
  expect(util.nextText(stored)).toBe(typed.replace(/\r?\n/g, '\r\n'))
  expect(util.nextText('一<BR />二&nbsp;<b>三</b>')).toBe('一\r\n二 <b>三</b>')
})

test('texts and counts', () => {
  expect([98, 99, 999, 12345].map(util.formatNumbers)).toEqual([98, '99+', '999+', '1w+'])
  // 1.005 is held as slightly less in binary, so a plain `toFixed(2)` would give 1.00.
  expect(util.toDecimal(1.005)).toBe('1.01')
  expect(util.removeHtml('<p>一 <b class="x">二</b>\n</p><br\n/>三')).toBe('一二三')
  expect(util.convertUrlObj({ a: 1, b: ['x', 'y'], c: undefined })).toBe('a=1&b=x&b=y')
  expect(util.extractImageNameFromUrl('https://a.cn/b/c.png')).toBe('c.png')
  // The middle step lies halfway between 255 and 0: 127.5 is rounded up to 128, which is 80 in
  // hex.
  expect(util.stepsColor('#f00', '#0000ff', 3)).toEqual(['#ff0000', '#800080', '#0000ff'])
  expect(util.stepsColor('#123', '#fff', 1)).toEqual(['#112233'])
})

test('records are equal when all they hold is', () => {
  expect(util.equalsObj({ a: [1, { b: 2 }] }, { a: [1, { b: 2 }] })).toBe(true)
  // Both have one key, and reading `a` from either gives `undefined`, so the keys themselves must
  // be compared too.
  expect(util.equalsObj({ a: undefined }, { b: 1 })).toBe(false)
  expect(util.equalsObj([], {})).toBe(false)
})

test('a throttled button drops taps until its interval has passed', () => {
  const ran: number[] = []
  const tap = util.throttle((tap: number) => ran.push(tap))
  tap(1)
  vi.advanceTimersByTime(1500)
  // Exactly 1500 ms after the first tap is still too early; one more millisecond lets the next
  // through.
  tap(2)
  vi.advanceTimersByTime(1)
  tap(3)
  expect(ran).toEqual([1, 3])
})
