/*
 * Mounts the share sheet in a small host and calls its share method directly with the short name
 * of a channel. What follows is read from the platform's behaviours and deeds, the clipboard, the
 * toast and the host's flag. The last tests need no sheet: they check how the words of a share are
 * chosen and how a title is broken into poster lines.
 */
import { screen } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { h, reactive } from 'vue'
import { deeds } from '@server/tables/material/deeds'
import { behaviours } from '@server/tables/material/behaviour'
import { sharing } from '@/components/material/share-group/material'
import { titleLines } from '@/components/material/share-group/poster'
import ShareGroup from '@/components/material/share-group/share-group.vue'
import { dialogs } from '@/kit/dialogs'
import { expectOutcome } from '@/kit/messaging'
import { openApp, settled, toast } from '../support/app'
import { draw } from '../support/draw'

const article = {
  code: 'A1',
  rootCode: 'native_content',
  id: 5,
  title: '春茶上市',
  pic: '/static/a.png',
}

/** The sheet on a page of a host that closes it when it asks for that. */
async function open(props: Partial<InstanceType<typeof ShareGroup>['$props']> = {}) {
  // The app is opened first, so that the sheet is drawn for a signed-in seller on a running
  // platform.
  const platform = await openApp({ user: 1004 })
  const host = reactive({ isShowShare: true })
  let sheet: InstanceType<typeof ShareGroup>
  await draw(() =>
    h(ShareGroup, {
      // Called with the instance once the sheet is mounted, which is why its method can be handed
      // out after draw has finished.
      ref: (drawn) => void (sheet = drawn as typeof sheet),
      materialParams: article,
      ...props,
      isShowShare: host.isShowShare,
      // The sheet doesn't hide itself: it asks, and the host lowers the flag. Tests read that flag
      // to learn whether the sheet was closed.
      onHidePop: () => (host.isShowShare = false),
    }),
  )
  return { platform, host, share: sheet!.getShareCode }
}

test.each([
  ['native_content', ['生成海报']],
  ['poster', ['保存图片']],
  ['marketing_script', []],
])('of %s the sheet offers %o', async (rootCode, channels) => {
  await open({ materialParams: { ...article, rootCode } })
  const names = screen.getAllByRole('button').map((button) => button.textContent?.trim())
  // Takes the names just before 取消, as many as are expected; with one channel that is the button
  // directly in front of it.
  const own = names.slice(names.indexOf('取消') - channels.length, names.indexOf('取消'))
  expect(own).toEqual(channels)
})

test('a copied link names the share as the parent of the next', async () => {
  const copied = vi.fn<(text: string) => Promise<void>>().mockResolvedValue()
  // Defined as a property of its own, since navigator.clipboard can't be relied on to accept a
  // plain assignment.
  Object.defineProperty(navigator, 'clipboard', {
    configurable: true,
    value: { writeText: copied },
  })
  const { platform, host, share } = await open({
    materialParams: { ...article, rootCode: 'course' },
  })
  await share('lk')
  await settled()
  const [record] = platform.rows(behaviours).filter((row) => Number(row.behaviorType) === 5)
  expect(record).toMatchObject({ bindId: 'A1', type: 15, uid: 1004, client: '', source: '' })
  // The parent in the link is the code of the share just recorded, which ties the next reader's
  // visit to it.
  expect(copied).toHaveBeenCalledWith(
    `${location.origin}/#/course/detail/index?ccode=A1&rootCode=course&appId=mvtenant0000001&userId=1004&parentCode=${record!.code}&id=A1`,
  )
  expect(toast()).toBe('链接复制成功')
  expect(host.isShowShare).toBe(false)
  // The deed is bound to the material's id, 5, as text, whereas the behaviour above is bound to
  // its code, A1.
  expect(platform.rows(deeds)).toEqual([
    expect.objectContaining({ behavior: 6, type: 7, bindId: '5' }),
  ])
})

test('a chain that is shared on keeps its code; a refused card leaves the sheet', async () => {
  const { platform, host, share } = await open({ continueShareCode: 'CHAIN' })
  // Settles beforehand how the next card ends. After a refusal the sheet stays open for another
  // try.
  expectOutcome('card', 'refused')
  await share('hy')
  expect(host.isShowShare).toBe(true)
  expectOutcome('card', 'accepted')
  await share('pyq')
  expect(toast()).toBe('分享成功')
  await settled()
  const codes = platform.rows(behaviours).filter((row) => Number(row.behaviorType) === 5)
  // Both attempts are recorded, the refused one too, and both under the given code instead of a
  // new one.
  expect(codes.map(({ code }) => code)).toEqual(['CHAIN', 'CHAIN'])
})

test('a poster that cannot be drawn ends in a message, not in waiting', async () => {
  const { share } = await open()
  // The call has to come to an end by itself although the drawing fails, or the test would hang
  // here.
  await share('hb')
  expect(dialogs.notice).toMatchObject({ kind: 'toast', text: '海报生成失败，请重试' })
})

test('what a share says comes from the first field that says something', () => {
  // The case is spread last, so it may replace the kind as well.
  const of = (material: object) => sharing({ code: 1, rootCode: 'file', ...material })
  // Without a title the brief serves for both, freed of its tags.
  expect(of({ brief: '<b>好茶</b>' })).toMatchObject({ title: '好茶', summary: '好茶' })
  expect(of({ title: '茶', text: '<p>正文</p>' })).toMatchObject({ title: '茶', summary: '正文' })
  // For a brochure the share text goes before the title.
  expect(of({ rootCode: 'brochure', title: '册', params: { shareText: '看看' } }).title).toBe(
    '看看',
  )
  expect(of({ params: { imageList: [{ url: '/1.png' }] } }).cover).toBe('/1.png')
})

test.each([
  [22, [22]],
  [44, [22, 22]],
  [50, [22, 23]],
])('a title of %i characters fills the lines of its poster', (length, lines) => {
  // A line holds 22 characters and there are two lines. Of 50 characters the second line keeps 20
  // and adds three dots, which makes 23.
  const drawn = titleLines('茶'.repeat(length))
  expect(drawn.map((line) => line.length)).toEqual(lines)
  // Exactly 44 characters still fit, so the dots appear only beyond that.
  expect(drawn.at(-1)!.endsWith('...')).toBe(length > 44)
})
