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
  chooses(picture('1.png'), picture('2.png'), picture('3.png'), picture('4.png'))
  await userEvent.click(screen.getByText('上传图片'))
  await vi.waitFor(() => expect(form.photos).toHaveLength(3))
  expect(screen.queryByText('上传图片')).toBeNull()
  const [, second, third] = form.photos

  await userEvent.click(screen.getByText(/点击重试/))
  await vi.waitFor(() => expect(form.photos).toHaveLength(4))
  expect(form.photos).toEqual(['/old.png', expect.any(String), second, third])

  const held = screen.getByRole('button', { name: '查看第4张图片' })
  const place = screen.getByRole('button', { name: '查看第2张图片' })
  document.elementFromPoint = () => place
  const finger = userEvent.setup()
  await finger.pointer({ keys: '[MouseLeft>]', target: held })
  await new Promise((resolve) => setTimeout(resolve, 350))
  await finger.pointer([{ target: held, coords: { x: 9 } }, '[/MouseLeft]'])
  expect(form.photos).toEqual(['/old.png', third, expect.any(String), second])

  await userEvent.click(screen.getByRole('button', { name: '删除第1张图片' }))
  expect(form.photos).toEqual([third, expect.any(String), second])
  form.photos = []
  await vi.waitFor(() => expect(screen.getAllByRole('button')).toHaveLength(1))
})
