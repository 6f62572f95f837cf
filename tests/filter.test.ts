/*
 * Tests the filter and its sheet together. Presses change a draft; confirming moves it into
 * `chosen`, and a preset under the key `kept` carries it over to filters made later. `materials`
 * makes a new filter for the same page at each call, which is how the tests look at what was kept.
 */
import { screen } from '@testing-library/dom'
import userEvent from '@testing-library/user-event'
import { beforeEach, expect, test, vi } from 'vitest'
import { createApp, h } from 'vue'
import ChipGroup from '@/components/base/chip-group.vue'
import FilterSheet from '@/components/base/filter-sheet.vue'
import { useFilter, type Filter } from '@/composables/filter'
import { dialogs } from '@/kit/dialogs'
import { pageKey } from '@/kit/page'
import { newPage } from '@/kit/pages'
import { dateText } from '@/rules/dates'
import { getStorage } from '@/utils/request'
import { draw } from './support/draw'

interface Kinds {
  kinds: string[]
}
const choices = [
  { value: '', label: '全部' },
  { value: 'poster', label: '海报' },
  { value: 'video', label: '短视频' },
]
/**
 * `runWithContext` lets `useFilter` inject the page although no component is being set up.
 */
const visit = createApp({}).provide(pageKey, newPage({ route: 'materials', title: '' }))
const materials = () =>
  visit.runWithContext(() => useFilter<Kinds>({ own: { kinds: [] }, preset: 'kept' }))
const press = async (name: string) => userEvent.click(await screen.findByRole('button', { name }))

async function show(filter: Filter<Kinds>) {
  const confirmed = vi.fn<() => void>()
  const kinds = ({ draft }: { draft: Kinds }) =>
    h(ChipGroup, {
      choices,
      several: true,
      modelValue: draft.kinds,
      'onUpdate:modelValue': (kinds: unknown) => (draft.kinds = kinds as string[]),
    })
  await draw(() => h(FilterSheet<Kinds>, { filter, onConfirm: confirmed }, kinds))
  filter.open()
  return confirmed
}

// The preset lies in local storage and would otherwise reach the next test.
beforeEach(() => localStorage.clear())

test('a filter is a draft until it is confirmed, and is kept when somebody says so', async () => {
  const filter = materials()
  const confirmed = await show(filter)
  await press('今日')
  await press('海报')
  await press('关闭')
  expect(filter.chosen).toMatchObject({ dateIndex: -1, kinds: [] })

  filter.open()
  // The second press on 海报 takes it out again, which leaves `video` alone.
  for (const name of ['海报', '短视频', '海报', '今日', '设为默认', '确定']) await press(name)
  expect(confirmed).toHaveBeenCalledOnce()
  expect([filter.period, filter.chosen.kinds]).toEqual([{ timeType: 1 }, ['video']])
  expect(materials().chosen).toEqual(filter.chosen)

  filter.open()
  await press('重置')
  // Resetting touches the draft; the preset stays until the reset is confirmed.
  expect(materials().periodText).toBe('今日')
  await press('确定')
  expect([filter.period, filter.chosen.kinds, getStorage('kept')]).toEqual([{}, [], ''])
})

test('two days in the wrong order change nothing; one alone is a period of one day', async () => {
  const filter = materials()
  // Set before `show` opens the sheet, so the draft starts with this end. The picker then offers
  // today as the start, which is later and is refused.
  filter.chosen.endTime = '2020-01-01'
  await show(filter)
  await press('选择日期')
  await userEvent.click(await screen.findByText('确认'))
  expect(dialogs.notice?.text).toBe('开始时间不能小于结束时间')
  expect(filter.draft!.startTime).toBe('')

  Object.assign(filter.draft!, { dateIndex: 1, endTime: '' })
  // With both ends empty two buttons bear this name, and the second one is the end. Confirming it
  // fills the start with the same day.
  await userEvent.click((await screen.findAllByRole('button', { name: '选择日期' }))[1]!)
  await userEvent.click(await screen.findByText('确认'))
  const today = dateText(Date.now()).slice(0, 10)
  expect(filter.draft).toMatchObject({ dateIndex: -1, startTime: today, endTime: today })
})
