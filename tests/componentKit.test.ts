/*
 * Draws one base component at a time from a render function that reads refs, and these refs play
 * the part of the host's state. Changing a ref from the test sends new props down. Update events
 * write back into the same ref where the binding goes both ways, so the checks can compare ref and
 * DOM. Vue patches the DOM asynchronously, so a check after a changed ref waits for its effect.
 */
import { screen, within } from '@testing-library/dom'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { h, ref } from 'vue'
import Avatar from '@/components/base/avatar.vue'
import MvBanner from '@/components/base/mv-banner.vue'
import MvButton from '@/components/base/mv-button.vue'
import MvPopBottom from '@/components/base/mv-pop-bottom.vue'
import MvPopCenter from '@/components/base/mv-pop-center.vue'
import MvProgress from '@/components/base/mv-progress.vue'
import MvSearch from '@/components/base/mv-search.vue'
import MvUpload from '@/components/base/mv-upload.vue'
import { askBeforeLeaving } from '@/kit/leaving'
import { newPage, stack } from '@/kit/pages'
import { draw } from './support/draw'
import { chooses, picture } from './support/files'

test('a picture of somebody that doesn’t load gives way to the stand-in, until he has another', async () => {
  const src = ref<string>()
  const page = await draw(() => h(Avatar, { src: src.value }))
  const face = page.querySelector('img')!
  // The fallback address is read from the image itself while there is no src, so the test need not
  // know which picture it is.
  const standIn = face.src
  src.value = 'http://a.test/gone.png'
  await vi.waitFor(() => expect(face.src).toBe(src.value))
  // The failure is dispatched by hand and needs no real request. The wait before it matters:
  // without it the next check could pass on the fallback that was still showing.
  face.dispatchEvent(new Event('error'))
  await vi.waitFor(() => expect(face.src).toBe(standIn))
  // A new address has to clear the remembered failure, or the fallback would stay for good.
  src.value = 'http://a.test/new.png'
  await vi.waitFor(() => expect(face.src).toBe(src.value))
})

test('the search box keeps in step with its host and tells the search key', async () => {
  const text = ref('绿茶')
  const searched = vi.fn<(text: string) => void>()
  await draw(() =>
    h(MvSearch, {
      value: text.value,
      'onUpdate:value': (typed: string) => (text.value = typed),
      // Reads the ref at the moment of the event, so the test also proves that the typed text
      // reached the host before the search was confirmed.
      onConfirm: () => searched(text.value),
    }),
  )
  const box = screen.getByRole<HTMLInputElement>('textbox', { name: '搜索' })
  expect(box.value).toBe('绿茶')
  // Typing appends to what is in the box, so 绿茶 and 礼盒 become 绿茶礼盒; {Enter} is user-event's
  // notation for the key.
  await userEvent.type(box, '礼盒{Enter}')
  expect(searched).toHaveBeenCalledExactlyOnceWith('绿茶礼盒')
  await userEvent.click(screen.getByRole('button', { name: '清除' }))
  expect([text.value, box.value]).toEqual(['', ''])
})

// A number in rpx is multiplied by the spacing variable, so 300rpx becomes 300 times --spacing;
// auto and percentages pass through unchanged.
test.each([
  ['300rpx', 'calc(var(--spacing) * 300)'],
  ['auto', 'auto'],
  ['80%', '80%'],
])('a search box can be %s wide', async (width, style) => {
  await draw(() => h(MvSearch, { width }))
  expect(screen.getByRole('search').style.width).toBe(style)
})

test('a disabled search box is a button with a text', async () => {
  const click = vi.fn<() => void>()
  await draw(() => h(MvSearch, { disabled: true, placeholder: '智能包装', onClick: click }))
  // The placeholder becomes the accessible name of the button, which is how it is found here.
  await userEvent.click(screen.getByRole('button', { name: '智能包装' }))
  expect(click).toHaveBeenCalledOnce()
  expect(screen.queryByRole('textbox')).toBeNull()
})

test('a disabled button says nothing', async () => {
  const click = vi.fn<() => void>()
  await draw(() => [
    h(MvButton, { onClick: click }, () => '提交'),
    h(MvButton, { onClick: click, disable: true, line: true }, () => '已提交'),
  ])
  // Both buttons share one spy, so two clicks and one call show that the disabled one kept quiet.
  for (const button of screen.getAllByRole('button')) await userEvent.click(button)
  expect(click).toHaveBeenCalledOnce()
})

test('the carousel goes where its host sends it; a service picture is none of his', async () => {
  const current = ref(0)
  const tapped = vi.fn<(index: number) => void>()
  const place = await draw(() =>
    h(MvBanner, {
      bannerList: [{ pic: '/1.png' }, { pic: '/2.png', isContact: true }, { pic: '/3.png' }],
      swiperCurrent: current.value,
      'onUpdate:swiperCurrent': (index: number) => (current.value = index),
      onSwiperClick: tapped,
    }),
  )
  const track = () => place.querySelector('.van-swipe__track')!.children
  await userEvent.click(within(track()[0] as HTMLElement).getByRole('button'))
  expect(tapped).toHaveBeenCalledExactlyOnceWith(0)
  current.value = 2
  await vi.waitFor(() => expect(within(track()[2] as HTMLElement).getByRole('button')).toBeTruthy())
  // Without the focus, which would turn to this slide.
  within(track()[1] as HTMLElement)
    .getByRole('button')
    .click()
  // The second slide carries isContact, so its click adds no call to the one from the first slide
  // and leaves the host's index at 2.
  expect(tapped).toHaveBeenCalledOnce()
  expect(current.value).toBe(2)
})

test('the step bar ticks what is done', async () => {
  const place = await draw(() =>
    h(MvProgress, {
      progressLabel: ['提交需求', '厂商报价', '确认报价', '完成'],
      activeIndex: '2',
    }),
  )
  // activeIndex counts from zero and may be a string. With '2', the steps at 0 and 1 are done and
  // lose their number, while those at 2 and 3 show index plus one: 3 and 4.
  expect([...place.querySelectorAll('li')].map((step) => step.textContent)).toEqual([
    '提交需求',
    '厂商报价',
    '3确认报价',
    '4完成',
  ])
})

test('a field for one picture is replaced by tapping its picture', async () => {
  const pictures = ref<string[]>([])
  // The host keeps the first path it is handed. A component that put the new picture behind the
  // old one would therefore fail the last check.
  const taken = (paths: string[]) => (pictures.value = paths.slice(0, 1))
  await draw(() => h(MvUpload, { value: pictures.value, onChooseImage: taken }))
  chooses(picture())
  await userEvent.click(screen.getByRole('button', { name: '点击上传' }))
  const [first] = pictures.value
  expect(await (await fetch(first!)).text()).toBe('photo.png')
  expect(screen.queryByText('点击上传')).toBeNull()

  // Choosing nothing must leave the old picture in place.
  chooses()
  await userEvent.click(screen.getByRole('button', { name: '重新选择图片' }))
  expect(pictures.value).toEqual([first])
  chooses(picture('other.png'))
  await userEvent.click(screen.getByRole('button', { name: '重新选择图片' }))
  expect(pictures.value).not.toEqual([first])
})

test.each([MvPopCenter, MvPopBottom])(
  'a pop-up is closed by its mask and the way back; its buttons leave that to the host',
  async (PopUp) => {
    const visible = ref(true)
    const isFirm = ref(false)
    const confirm = vi.fn<() => void>()
    // The same page object goes on the stack and into draw, which lets askBeforeLeaving find the
    // pop-up that belongs to the top page.
    const page = newPage({ route: 'drawn', title: '' })
    stack.push(page)
    const popUp = () =>
      h(
        PopUp,
        {
          visible: visible.value,
          maskClickDisable: isFirm.value,
          'onUpdate:visible': (value: boolean) => (visible.value = value),
          onConfirm: confirm,
        },
        () => '进件信息',
      )
    const place = await draw(popUp, page)
    const mask = place.querySelector('.absolute')!
    await userEvent.click(screen.getByText('确定'))
    expect(confirm).toHaveBeenCalledOnce()
    // Confirming emits an event and no more; the pop-up stays until the host changes visible.
    expect(visible.value).toBe(true)
    await userEvent.click(mask)
    expect(visible.value).toBe(false)

    visible.value = true
    // Retried because the pop-up may not have opened again yet. False means that the way back was
    // spent on closing the pop-up; the next question then gets true, as nothing holds the page any
    // longer.
    await vi.waitFor(async () => expect(await askBeforeLeaving()).toBe(false))
    expect(visible.value).toBe(false)
    expect(await askBeforeLeaving()).toBe(true)

    // The chained assignment opens the pop-up and bars its mask together, so the same click that
    // closed it before now changes nothing.
    isFirm.value = visible.value = true
    await userEvent.click(mask)
    expect(visible.value).toBe(true)
  },
)
