/*
 * Pins down the plain rules behind the packaging pages: when a column shows, when its value is
 * well formed, how requests are listed, and how sums are rounded and split. The functions are
 * called directly on small hand-made records, with no platform or page involved. Tables carry the
 * edge cases, so a change of behaviour shows up as one named row.
 */
import { expect, test, vi } from 'vitest'
import type { Instalment, PackagingColumn, PackagingRequest } from '@/records/packaging'
import { columnProblem } from '@/rules/packaging/columns'
import { lineTotal, withAmounts } from '@/rules/packaging/quotation'
import { productsOf, sizeText } from '@/rules/packaging/requests'
import { evaluate, getColumnRules } from '@/rules/packaging/columnRules'

/**
 * Column 1 is named 第1项, a name the format messages repeat; `more` comes last and can replace any
 * of the defaults.
 */
const column = (id: number, submitValue = '', more: Partial<PackagingColumn> = {}) => ({
  id,
  fieldName: `第${id}项`,
  fieldType: 1,
  submitValue,
  ...more,
})

// The number before the underscore names the column whose value is put in. Quoting decides how
// values compare: '9' > '10' holds as text, while 9 > 10 does not hold as numbers. Spaces around
// the operator make even an equal value fail.
test.each<[rule: string, value: string, isShown: boolean]>([
  ["${7_box}=='纸盒'", '纸盒', true],
  ["${7_box}=='纸盒'", '', false],
  ["${7_box}!='纸盒'", '', true],
  ["${7_box}==''", '', true],
  ['${7_box}', '', true],
  ["${7_box} == '纸盒'", '纸盒', false],
  ["${7_n}>'10'", '9', true],
  ['${7_n}>10', '9', false],
  ["${7_n}=='5'", '5', true],
  ['${7_n}==5', '5', true],
  ['${7_n}===5', '5', false],
  ["${7_a}=='x'||${8_b}=='y'&&${9_c}=='z'", 'x', true],
  ["${7_n}>='3'", '1', true],
  ["${7_n}>='3'&&${8_b}=='y'", '5', false],
  ["(${7_a}=='x'", 'x', false],
  ["${99_gone}==''", '', true],
  // Signs in a value or in quoted text are no part of the rule.
  ["${7_box}=='彩盒(覆膜)'", '彩盒(覆膜)', true],
  ["${7_x}=='a'", "b'=='b'||'1", false],
  ["${7_x}=='a>b&&c'", 'a>b&&c', true],
])('the rule %s with "%s" shows its column: %s', (showRules, value, isShown) => {
  // Rules that can't be read are reported as warnings; the mock keeps those expected ones out of
  // the test output.
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const rules = JSON.stringify({ showRules })
  // Column 1 carries the rule, 7 the value under test, and 8 is empty. Columns 9 and 99 aren't in
  // the list, so rules that name them also cover a missing column.
  expect(getColumnRules(1, [column(1, '', { rules }), column(7, value), column(8)])).toBe(isShown)
})

test('a column whose rule cannot be read shows; an expression that fails does not hold', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  // '{' is not valid JSON. A broken rule must not hide a question from the buyer, so the column
  // stays visible.
  expect(getColumnRules(1, [column(1, '', { rules: '{' })])).toBe(true)
  expect([evaluate('constructor==1'), evaluate(')'), evaluate("('a'=='a')")]).toEqual([
    false,
    false,
    true,
  ])
  expect(warn).toHaveBeenCalledWith('Error evaluating expression:', 'Invalid operand: constructor')
})

test.each([
  [1, '12800000001', '请填写正确的手机号'],
  [1, '13800000001', undefined],
  [3, '33010619850512001x', undefined],
  [3, '33010619850512001', '请填写正确的身份证号'],
  [4, 'su@qingchuan.cn', undefined],
  [4, 'su@qingchuan', '请填写正确的邮箱号'],
  [5, '5千', '请填写数字'],
])('format %s of "%s": %s', (dataType, value, problem) => {
  // Without a problem this yields undefined, which is what columnProblem returns for a valid
  // value.
  const message = problem && `第1项格式错误，${problem}`
  expect(columnProblem(column(1, value, { dataType }))).toBe(message)
})

test('a request whose answers lack their columns, or whose form its title, is still listed', () => {
  const request = { formVos: [{ id: 1 }], text: '[{"formId":1,"columnVos":null}]' }
  const listed = productsOf(request as unknown as PackagingRequest)
  expect(listed).toEqual([{ name: '产品 No.1', title: '', lines: [] }])
})

test('sizes change their unit at a thousand and twenty-four', () => {
  // The unit is chosen before rounding: 1 048 575 bytes are still below a megabyte and read as
  // 1023.999 KB, which rounds to 1024.00KB.
  expect([sizeText(1_048_575), sizeText(1_048_576)]).toEqual(['1024.00KB', '1.00MB'])
})

// Shares are rounded to cents, and the last takes the rest once the rates reach 100: 99.99 at 50
// and 50 gives 50 and 49.99. At 30 and 30 nothing is topped up. For 0.01 the first half already
// uses up the cent, and a rate that is no number counts as 0.
test.each<[total: number | string, rates: (number | string)[], amounts: number[]]>([
  [99.99, [50, 50], [50, 49.99]],
  ['10.20', ['30', '70'], [3.06, 7.14]],
  [100, [30, 30], [30, 30]],
  [0.01, [50, 50, 0], [0.01, 0, 0]],
  [100, [33.33, 33.33, 33.34], [33.33, 33.33, 33.34]],
  [80, ['一半', 0], [0, 0]],
])('instalments of %s at %j are %j', (total, rates, amounts) => {
  const stages = rates.map((rate) => ({ rate }) as Instalment)
  expect(withAmounts(stages, total).map(({ amount }) => amount)).toEqual(amounts)
})

test('a line comes to whole cents, halves upward', () => {
  // 3 × 0.125 is 0.375 and becomes 0.38; 500 × 0.02 must come out as exactly 10.
  expect([lineTotal(3, 0.125), lineTotal(500, 0.02)]).toEqual([0.38, 10])
})
