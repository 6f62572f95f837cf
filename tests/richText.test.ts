/*
 * Renders html of unknown origin through the rich text component and looks at what reaches the
 * page. A table of inputs covers what is stripped, clamped or left alone, and a last test covers
 * taps on pictures and links. Both go through one helper that mounts the component and waits for
 * its contents.
 */
import { screen } from '@testing-library/dom'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { h } from 'vue'
import RichText from '@/components/base/rich-text/rich-text.vue'
import { topPage } from '@/kit/pages'
import { openApp } from './support/app'
import { draw } from './support/draw'

/**
 * The contents arrive after mounting, hence the wait for something other than an empty string. A
 * case whose html is cleaned down to nothing would therefore time out here.
 */
async function shown(html: string, onPreview = vi.fn<() => void>()) {
  const place = await draw(() => h(RichText, { html, onPreview }))
  await vi.waitFor(() => expect(place.querySelector('.rich-text')!.innerHTML).not.toBe(''))
  return place
}

// The right side is a fragment that must come out, not the whole result. A style within bounds
// keeps its spelling, as `padding:10px` does, while a changed one is written anew with a space:
// `line-height:900` becomes `line-height: 60px;`.
test.each([
  ['<p onclick="steal()">茶</p><script>steal()</script>', '<p>茶</p>'],
  ['<a href="javascript:steal()">茶</a>', '<a>茶</a>'],
  ['<a href="//tea.cn/1">茶</a>', '<a href="//tea.cn/1">茶</a>'],
  ['<iframe src="https://a.cn"></iframe><form><b>茶</b><input></form>', '<b>茶</b>'],
  [
    '<p style="position:fixed;top:0;text-align:center;background:url(//a.cn/1)">茶</p>',
    '<p style="text-align: center;">茶</p>',
  ],
  [
    '<p style="padding:100000px;margin:0 auto;border:9999px solid red;font-size:99em">茶</p>',
    'font-size: 30px',
  ],
  ['<p style="line-height:90000px">茶</p>', '<p style="line-height: 60px;">'],
  ['<p style="line-height:900">茶</p>', '<p style="line-height: 60px;">'],
  ['<p style="padding:10px;font-size:20px">茶</p>', '<p style="padding:10px;font-size:20px">'],
  [
    '<p style="line-height:1.8;font-size:110%">茶</p>',
    '<p style="line-height:1.8;font-size:110%">',
  ],
  ['<img src="data:image/png;base64,AA==" onerror="steal()">', 'src="data:image/png;base64,AA=="'],
  ['<img src="https://a.cn/1.png">', 'alt=""'],
])('%s is shown harmless', async (html, clean) => {
  const text = (await shown(html)).querySelector('.rich-text')!
  expect(text.innerHTML).toContain(clean)
  expect(text.innerHTML).not.toMatch(/steal|iframe|form|fixed|url\(/)
})

test('a picture tells all pictures, a link opens inside the app', async () => {
  await openApp()
  const preview = vi.fn<() => void>()
  // The middle picture has no address and is left out of the list, so the last one is reported at
  // index 1, not 2.
  const place = await shown(
    '<img src="https://a.cn/1.png"><img><img src="https://a.cn/2.png"><a href="https://tea.cn/?a=1&b=茶">看茶</a>',
    preview,
  )
  await userEvent.click(place.querySelector('[src$="2.png"]')!)
  expect(preview).toHaveBeenCalledWith(['https://a.cn/1.png', 'https://a.cn/2.png'], 1)
  await userEvent.click(screen.getByText('看茶'))
  // The address keeps its own query inside `webUrl`, with 茶 written as its UTF-8 bytes, %E8%8C%B6.
  expect(topPage()).toMatchObject({
    route: 'webviews/webs/webs',
    query: { webUrl: 'https://tea.cn/?a=1&b=%E8%8C%B6' },
  })
})
