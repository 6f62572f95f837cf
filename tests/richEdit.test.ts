/*
 * Mounts the rich text editor and drives it as a reader of the page would, through roles and
 * visible texts. The editing surface appears only some time after mounting, so the tests wait for
 * the textbox before relying on it. One test follows the contents handed over by the finish and
 * publish actions, the other what is locked until the editor is ready.
 */
import { screen } from '@testing-library/dom'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { h } from 'vue'
import { createPlatform } from '@server/index'
import RichEdit from '@/components/base/rich-edit.vue'
import { connect } from './support/app'
import { draw } from './support/draw'
import { chooses, picture } from './support/files'

test('the editor hands back what nobody changed, then the pictures that were put in', async () => {
  connect(createPlatform())
  const done = vi.fn<(contents: { html: string; isPublic?: boolean }) => void>()
  // The handler in this html must be missing from the editing surface, yet 完成 has to return the
  // very same string as long as nobody has edited it.
  const html = '<h2>春茶</h2><p><strong>上新</strong><img src="x" onerror="steal()"></p>'
  await draw(() => h(RichEdit, { html, onEditOk: done }))
  await vi.waitFor(() => expect(screen.getByRole('textbox').innerHTML).toContain('上新'))
  expect(screen.getByRole('textbox').innerHTML).not.toContain('steal')
  await userEvent.click(screen.getByText('完成'))
  expect(done).toHaveBeenLastCalledWith({ html })

  chooses(picture('1.png'), picture('2.png'))
  await userEvent.click(screen.getByRole('button', { name: '插入图片' }))
  await vi.waitFor(() => expect(screen.getAllByAltText('图片')).toHaveLength(2))
  await userEvent.click(screen.getByRole('button', { name: '发布设置' }))
  await userEvent.click(screen.getByText('公开发布'))
  // 完成 has already called the mock once, so only the last call tells what publishing passed on.
  const [contents] = done.mock.lastCall!
  expect(contents.isPublic).toBe(true)
  expect(contents.html.match(/upload\/[\w-]+\.png/g)).toHaveLength(2)
})

test('nothing can be typed or saved before the editor is there', async () => {
  const changed = vi.fn<(html: string) => void>()
  await draw(() => h(RichEdit, { html: '<p>春茶</p>', onChange: changed }))
  screen.getByText('加载中')
  expect(screen.queryByRole('textbox')).toBeNull()
  // `closest` starts at the element itself and climbs, so `inert` may sit on the button or on any
  // wrapper around it.
  expect(screen.getByText('完成').closest('[inert]')).toBeTruthy()
  await userEvent.type(await screen.findByRole('textbox'), '上新')
  expect(screen.queryByText('加载中')).toBeNull()
  expect(changed.mock.lastCall![0]).toContain('上新')
  expect(screen.getByText('完成').closest('[inert]')).toBeNull()
})
