/*
 * Tests what happens on the way back. `askBeforeLeaving` gives false when something open was
 * closed instead, and true when the page may go; `backByUser` also brings up the question about
 * unsaved text. What is open belongs to its page, so it holds nobody back on another.
 */
import { expect, test } from 'vitest'
import { waitFor } from '@testing-library/dom'
import { createApp, ref } from 'vue'
import { askBeforeLeaving, backByUser, useCloseOnBack } from '@/kit/leaving'
import { pageKey } from '@/kit/page'
import { navigateBack, navigateTo, reLaunch, topPage } from '@/kit/pages'
import { answer, dialog, openApp, route, screen, sees, settled, tap, type } from './support/app'

test.each([
  ['/office/detail/detail?contentId=8501', '说点什么吧', '提交'],
  ['/integralshop/index/index', '积分', '积分降序'],
  ['/office/search/index', '话题', '投票'],
  ['/material/pressFirst/index', '发布设置', '公开发布'],
])('%s: back closes what "%s" has opened, then the page', async (path, opens, shown) => {
  await openApp({ route: path, user: 1004 })
  await tap(opens)
  await sees(shown)
  expect(await askBeforeLeaving()).toBe(false)
  await waitFor(() => expect(screen().queryByText(shown)).toBeNull())
  expect(await askBeforeLeaving()).toBe(true)
})

test('what a page pops up once its user has gone on keeps him on no other page', async () => {
  await openApp({ route: '/mine/address/address', user: 1001 })
  const isOpen = ref(false)
  const part = createApp({ setup: () => (useCloseOnBack(isOpen), () => null) })
  // The part is given the address page, which is on top until `navigateTo`. It opens when that
  // page is already covered, so the first question gives true and, back on its page, the second
  // gives false and closes it.
  part.provide(pageKey, topPage()!).mount(document.createElement('div'))
  navigateTo('/mine/feedback/feedback')
  isOpen.value = true
  await settled()
  expect(await askBeforeLeaving()).toBe(true)
  navigateBack()
  expect(await askBeforeLeaving()).toBe(false)
  expect(isOpen.value).toBe(false)
  part.unmount()
})

test('back while a comment is written keeps it for whoever comes back to it', async () => {
  await openApp({ route: '/office/detail/detail?contentId=8501', user: 1003 })
  await tap('说点什么吧')
  await type('输入的内容', '这茶香')
  await askBeforeLeaving()
  await tap('说点什么吧')
  expect(screen().getByDisplayValue('这茶香')).toBeTruthy()
  await askBeforeLeaving()
  // An answer to somebody is a different text from the comment on the article, so the draft must
  // not appear in it.
  await tap('回复')
  expect(screen().queryByDisplayValue('这茶香')).toBeNull()
})

const write = async (name: string) => {
  const editor = await waitFor(() => screen().getByRole('textbox', { name }))
  // The editor fills itself after it is drawn; text written before that could be overwritten.
  await waitFor(() => expect(editor.innerHTML).not.toBe(''))
  editor.innerHTML = '<p>雨前三日。</p>'
  // Setting `innerHTML` sends no event, so the editor hears of the text through this one.
  editor.dispatchEvent(new Event('input', { bubbles: true }))
  await settled()
}

test.each([
  ['/material/pressFirst/index', () => type('输入标题', '头春')],
  ['/material/pressFirst/index', () => write('请输入软文内容')],
  ['/material/circleCreate/index', () => type('说点什么...', '头春')],
  ['/material/talkEdit/index', () => type('输入标题', '头春')],
  ['/office/news/news', () => write('请输入内容')],
  ['/card/editDesc/editDesc', () => write('输入个人简介内容')],
])('%s asks whoever leaves with something written and not saved', async (path, writes) => {
  await openApp({ route: path, user: 1004 })
  expect(await askBeforeLeaving()).toBe(true)
  await writes()
  // Not awaited yet: it ends when the dialog is answered, and the answer comes two lines further
  // on.
  const left = backByUser()
  await waitFor(() => expect(dialog()?.content).toBe('确认返回？'))
  await answer('cancel')
  await left
  expect(`/${route()}`).toBe(path)
  reLaunch('/pages/index/index')
})
