/*
 * Tests the rules for typed amounts and the form rows that use such values. The rows hold no value
 * of their own here: they get `modelValue` and report changes, and where a test types or chooses,
 * a `ref` takes the report and feeds it back. Inputs are driven by setting the field and sending
 * an `input` event, as setting it alone tells nobody.
 */
import { expect, test } from 'vitest'
import { h, ref } from 'vue'
import ChoiceRow from '@/components/base/form/choice-row.vue'
import NumberRow from '@/components/base/form/number-row.vue'
import TextRow from '@/components/base/form/text-row.vue'
import { amountWith } from '@/rules/money'
import { draw } from './support/draw'

test('an amount takes digits, one point and two decimals', () => {
  // Keys go in one by one, with the amount so far. For `12.345` the amount is `12.34` when the 5
  // comes, and stays so; for `1..2` the second point changes nothing.
  const typed = (keys: string) => [...keys].reduce(amountWith, '')
  const cases = { '12.345': '12.34', '.5': '0.5', '007': '7', '1..2': '1.2', '0.00': '0.00' }
  for (const [keys, amount] of Object.entries(cases)) expect(typed(keys)).toBe(amount)
})

test('rows take what is missing, say what is wrong, and rest', async () => {
  const page = await draw(() => [
    h(TextRow, { label: '姓名', modelValue: null, error: '请填写姓名' }),
    h(ChoiceRow, { label: '性别', modelValue: undefined, choices: null, disabled: true }),
  ])
  expect(page.querySelector('input')!.value).toBe('')
  expect(page.textContent).toContain('请填写姓名')
  expect(page.querySelector('button')!.disabled).toBe(true)
})

test('an address has as many lines as it needs, and is one all the same', async () => {
  const address = ref('')
  const page = await draw(() =>
    h(TextRow, {
      label: '详细地址',
      wraps: true,
      modelValue: address.value,
      'onUpdate:modelValue': (text: string) => (address.value = text),
    }),
  )
  const field = page.querySelector('textarea')!
  field.value = '江南大道 1088 号\n 1 号库'
  field.dispatchEvent(new Event('input'))
  // The line break and the space after it become one space, in the field as well as in the value.
  expect([address.value, field.value]).toEqual(Array(2).fill('江南大道 1088 号 1 号库'))
})

test('a number row keeps other signs out of its number', async () => {
  const value = ref<string | number | null>()
  const page = await draw(() =>
    h(NumberRow, {
      decimals: 2,
      modelValue: value.value,
      'onUpdate:modelValue': (number?: string | number | null) => (value.value = number),
    }),
  )
  const field = page.querySelector('input')!
  // The order matters: `12a` comes while the value is already `12`, so the value does not change
  // and gives no reason to redraw. The row must still put the field back to `12`.
  for (const [typed, kept] of [
    ['12', '12'],
    ['12a', '12'],
    ['12.345', '12.34'],
  ]) {
    field.value = typed!
    field.dispatchEvent(new Event('input'))
    // Vue redraws in a microtask, so a timer's turn is enough for the field to be up to date.
    await new Promise((resolve) => setTimeout(resolve))
    expect([value.value, field.value]).toEqual([kept, kept])
  }
})

test('several choices wait for their button', async () => {
  const value = ref<(string | number)[]>([1])
  const page = await draw(() =>
    h(ChoiceRow, {
      label: '标签',
      several: true,
      choices: [
        { value: 1, label: '茶' },
        { value: 2, label: '香' },
      ],
      modelValue: value.value,
      'onUpdate:modelValue': (chosen: unknown) => (value.value = chosen as number[]),
    }),
  )
  const press = async (text: string) => {
    const buttons = [...page.querySelectorAll('button')]
    // The last button with this text is taken, as the row itself may show the same text earlier in
    // the page. If there is none, the click throws.
    buttons.findLast((button) => button.textContent!.trim() === text)!.click()
    await new Promise((resolve) => setTimeout(resolve))
  }
  page.querySelector('button')!.click()
  await new Promise((resolve) => setTimeout(resolve))
  await press('香')
  // The tap on 香 has changed the choice inside the list, but nothing is reported until 确定.
  expect(value.value).toEqual([1])
  await press('确定')
  expect(value.value).toEqual([1, 2])
})
