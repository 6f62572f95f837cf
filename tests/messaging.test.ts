/*
 * Checks the sheets on which a person answers sign-in, notice and sharing requests, and the
 * outcome each call resolves to. A call stays pending until consent taps a button, so the tests
 * keep the promise, answer on the screen and then await it.
 */
import { expect, test, vi } from 'vitest'
import { expectOutcome, requestSubscription, sendCard, sharePage, signIn } from '@/kit/messaging'
import { topPage } from '@/kit/pages'
import { consent, openApp } from './support/app'

test('a person accepts or refuses on the screen, or a test says what he does', async () => {
  await openApp()
  // Neither call is awaited, since both wait for an answer. They are served in the order they were
  // made: the first gets 允许, the second 拒绝.
  const first = signIn()
  const second = signIn()
  await consent('允许')
  await consent('拒绝')
  const answer = await first
  expect(answer).toMatchObject({ ok: true, data: { openid: expect.any(String) } })
  expect(await second).toEqual({ ok: false, outcome: 'refused' })

  // With an outcome set in advance, no consent is needed. The openid has to be the same as before,
  // as it identifies the person.
  expectOutcome('signIn', 'accepted')
  const again = await signIn()
  expect(again.ok && answer.ok && again.data.openid === answer.data.openid).toBe(true)
})

test('whoever is tired of being asked about notices has his answer kept', async () => {
  await openApp()
  const first = requestSubscription(['t1'])
  // The box has to be ticked while the sheet is open, before 允许 closes it; that makes the answer
  // hold for t2, which is then accepted without a tap.
  await vi.waitFor(() => document.querySelector<HTMLElement>('.messaging-sheet input')!.click())
  await consent('允许')
  expect(await first).toEqual({ ok: true, data: { t1: 'accept' } })
  expect(await requestSubscription(['t2'])).toEqual({ ok: true, data: { t2: 'accept' } })
})

test('a page is shared with the card it gives, else as it stands', async () => {
  await openApp({ route: '/mine/address/address', query: { note: '茶&礼' }, user: 1001 })
  const link = () => document.querySelector('.messaging-sheet')?.textContent
  void sharePage()
  // The & inside the note must be encoded as %26, or the link would split there into two
  // parameters.
  await vi.waitFor(() =>
    expect(link()).toContain('#/mine/address/address?note=%E8%8C%B6%26%E7%A4%BC'),
  )
  await consent('取消')

  // Once the page has a share handler, its card replaces the page's own address.
  topPage()!.on('share', () => ({ title: '好茶', path: '/product/detail/detail?id=7&userId=1001' }))
  const sent = sharePage()
  await vi.waitFor(() => expect(link()).toContain('#/product/detail/detail?id=7&userId=1001'))
  await consent('发送')
  expect((await sent).ok).toBe(true)

  // Browsers reject share with an AbortError when a person closes the dialog, so it counts as
  // refused and not as an error.
  const share = vi
    .fn<(card: object) => Promise<void>>()
    .mockRejectedValue(new DOMException('', 'AbortError'))
  Object.assign(navigator, { share })
  expect(await sendCard({ href: 'https://shop.test/7' })).toEqual({ ok: false, outcome: 'refused' })
  expect(share).toHaveBeenCalledWith(expect.objectContaining({ url: 'https://shop.test/7' }))
  // The stub sits on the navigator itself and would otherwise stay for later tests.
  Reflect.deleteProperty(navigator, 'share')
})
