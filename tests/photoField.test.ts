/*
 * Draws the photo field on a reactive form and follows the form's list of addresses through
 * upload, retry, dragging and deletion. The field reports changes through its update event, which
 * writes them back to the form, so both sides are tested together. The steps build on each other:
 * the order reached by one is where the next begins.
 */
import { screen } from '@testing-library/dom'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { h, reactive } from 'vue'
import { createPlatform } from '@server/index'
import PhotoField from '@/components/base/photo-field.vue'
import { connect, fault } from './support/app'
import { draw } from './support/draw'
import { chooses, picture } from './support/files'

test('photos keep the order of choice until one is dragged; a failed one is tried again', async () => {
  const platform = createPlatform()
  connect(platform)
  const form = reactive({ photos: ['/old.png'] })
  await draw(() =>
    h(PhotoField, {
      limit: 4,
      value: form.photos,
      'onUpdate:value': (photos: string[]) => (form.photos = photos),
    }),
  )
  fault(platform, { path: '/api/upload', kind: 'fail', times: 1 })
  // One photo is there already and the limit is four, so three of these four are taken. One upload
  // fails, which leaves three addresses in the form.
  chooses(picture('1.png'), picture('2.png'), picture('3.png'), picture('4.png'))
  await userEvent.click(screen.getByText('上传图片'))
  await vi.waitFor(() => expect(form.photos).toHaveLength(3))
  // The failed picture keeps its place, so there is no room to add another.
  expect(screen.queryByText('上传图片')).toBeNull()
  const [, second, third] = form.photos

  await userEvent.click(screen.getByText(/点击重试/))
  await vi.waitFor(() => expect(form.photos).toHaveLength(4))
  // The retried picture lands where it was chosen, ahead of the two that were uploaded before it.
  expect(form.photos).toEqual(['/old.png', expect.any(String), second, third])

  const finger = userEvent.setup()
  /** Holds a picture, as a finger that is never quite still does, and drops it on another one. */
  async function drag(from: number, to: number, x: number) {
    const held = screen.getByRole('button', { name: `查看第${from}张图片` })
    const place = screen.getByRole('button', { name: `查看第${to}张图片` })
    // Whatever point is asked about, the drop place is what lies there.
    document.elementFromPoint = () => place
    await finger.pointer({ keys: '[MouseLeft>]', target: held, coords: { x } })
    await finger.pointer({ target: held, coords: { x: x + 2 } })
    // The finger holds on before the real move; the 2 pixels above must not break the hold.
    await new Promise((resolve) => setTimeout(resolve, 350))
    await finger.pointer([{ target: held, coords: { x: x + 9 } }, '[/MouseLeft]'])
  }
  await drag(4, 2, 0)
  // Picture 4 moves to place 2 and the others shift along; the two are not swapped.
  expect(form.photos).toEqual(['/old.png', third, expect.any(String), second])
  await drag(2, 4, 100)
  expect(form.photos).toEqual(['/old.png', expect.any(String), second, third])

  await userEvent.click(screen.getByRole('button', { name: '删除第1张图片' }))
  expect(form.photos).toEqual([expect.any(String), second, third])
  form.photos = []
  await vi.waitFor(() => expect(screen.getAllByRole('button')).toHaveLength(1))
})
