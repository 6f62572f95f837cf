/*
 * Charts are drawn into a test document and read the way a user would, through button names, the
 * status line and visible text. The axis rule is checked by itself through marksFor. The drawing
 * tests share isSound, which looks for failed arithmetic in the markup, and cover full, empty and
 * single-valued data.
 */
import { screen } from '@testing-library/dom'
import userEvent from '@testing-library/user-event'
import { expect, test } from 'vitest'
import { h, type Component } from 'vue'
import { marksFor } from '@/components/base/charts/chart'
import ColumnChart from '@/components/base/charts/column-chart.vue'
import LineChart from '@/components/base/charts/line-chart.vue'
import RingChart from '@/components/base/charts/ring-chart.vue'
import TreeChart from '@/components/base/charts/tree-chart.vue'
import { draw } from './support/draw'

// Each axis has five evenly spaced marks that enclose zero and the values. For 7 and 38 the step
// is 10 and the top 40; for -5 and 20 the axis starts a step below zero and ends at 30. Without
// values, or with 0 alone, it runs from 0 to 4. The comparison is exact, so 0.3 must not come out
// as 0.30000000000000004.
test.each([
  [[], [0, 1, 2, 3, 4]],
  [[0], [0, 1, 2, 3, 4]],
  [[3], [0, 1, 2, 3, 4]],
  [
    [7, 38],
    [0, 10, 20, 30, 40],
  ],
  [[0.3], [0, 0.1, 0.2, 0.3, 0.4]],
  [
    [-5, 20],
    [-10, 0, 10, 20, 30],
  ],
])('an axis for %j', (values, marks) => expect(marksFor(values)).toEqual(marks))

/**
 * Amounts come as text and a value may be null. The reading must keep 99.50 and 0.00 with their
 * zeros and show the null as a dash.
 */
const sales = {
  categories: ['9-1', '9-2'],
  series: [
    { name: '销量', data: ['12', null] },
    { name: '销售额', data: ['99.50', '0.00'] },
  ],
}
/**
 * The markup is searched rather than the text, because a failed calculation would end up in
 * attributes such as coordinates.
 */
const isSound = (place: HTMLElement) =>
  expect(place.innerHTML).not.toMatch(/NaN|Infinity|undefined/)

test.each<[string, Component]>([
  ['lines', LineChart],
  ['columns', ColumnChart],
])('a tap on %s reads all values of a day as the server gave them', async (_, chart) => {
  const place = await draw(() => h(chart, { data: sales }))
  isSound(place)
  await userEvent.click(screen.getByRole('button', { name: /^9-1/ }))
  expect(screen.getByRole('status').textContent).toMatch(/9-1\s*销量\s*12\s*销售额\s*99.50/)
  await userEvent.click(screen.getByRole('button', { name: /^9-2/ }))
  expect(screen.getByRole('status').textContent).toMatch(/9-2\s*销量\s*-\s*销售额\s*0.00/)
})

test('a ring reads a slice with its share', async () => {
  // The values mix text and numbers: 3 of 3 + 1 + 0 is 75%, while joining '3' and 1 as text would
  // spoil the sum. The slice of 0 gets no button.
  const data = { categories: ['分享', '搜索', '其他'], series: [{ name: '', data: ['3', 1, 0] }] }
  const place = await draw(() => h(RingChart, { data }))
  isSound(place)
  await userEvent.click(screen.getByRole('button', { name: '分享 3' }))
  expect(screen.getByRole('status').textContent).toMatch(/3\s*分享 75%/)
  expect(screen.queryByRole('button', { name: /其他/ })).toBeNull()
})

test.each<[string, Component]>([
  ['line', LineChart],
  ['column', ColumnChart],
  ['ring', RingChart],
])('a %s chart says that it has no data, and shows a single value', async (_, chart) => {
  const empty = await draw(() => [
    h(chart, { data: undefined }),
    h(chart, { data: { categories: [], series: [] } }),
  ])
  // Missing data and empty lists are drawn side by side, hence the message twice.
  expect(empty.textContent).toBe('暂无数据暂无数据')
  const single = { categories: ['9-1'], series: [{ name: '销量', data: [5] }] }
  const place = await draw(() => h(chart, { data: single }))
  isSound(place)
  // The value may be labelled with the series or with the category, depending on the chart.
  expect(place.innerHTML).toMatch(/(销量|9-1) 5/)
})

test('a tree is unfolded as deep as asked, and its middle stands alone without people', async () => {
  // The root counts as the first level, so depth 2 ends at 林小满 and leaves 周叙 folded. The nameless
  // root reads 游客.
  const nodes = [{ name: '', children: [{ name: '林小满', children: [{ name: '周叙' }] }] }]
  const place = await draw(() => [h(TreeChart, { nodes, depth: 2 }), h(TreeChart, { nodes: null })])
  isSound(place)
  const [tree, bare] = place.querySelectorAll('svg')
  expect(tree!.textContent).toMatch(/游客\s*林小满/)
  expect(tree!.textContent).not.toContain('周叙')
  expect(bare!.querySelectorAll('circle')).toHaveLength(1)
})
