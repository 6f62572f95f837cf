/*
 * Holds tags with various texts to the inquiry page and checks where they lead: to the trace page,
 * or to a notice and back home. The function reader replaces the global class and has to run
 * before openInquiry, because a tag is held to the newest reader built from that replacement.
 * After each reading the test waits for the page to settle.
 */
import { expect, test, vi } from 'vitest'
import { topPage } from '@/kit/pages'
import { answer, dialog, openApp, route, seen, settled, toast } from '../support/app'

const HOST = new URL((await import('@/utils/settings/packaging')).traceSite).host

/** A browser that reads tags; answers how to hold one to it. */
function reader(scan = () => Promise.resolve()) {
  const readers: EventTarget[] = []
  vi.stubGlobal(
    'NDEFReader',
    class extends EventTarget {
      /**
       * The right-hand name is the parameter of the outer function, not this field, so each reader
       * scans as the test asked.
       */
      scan = scan
      constructor() {
        super()
        readers.push(this)
      }
    },
  )
  return async (...texts: string[]) => {
    const records = texts.map((text) => ({
      data: new DataView(new TextEncoder().encode(text).buffer),
    }))
    readers.at(-1)?.dispatchEvent(Object.assign(new Event('reading'), { message: { records } }))
    await settled()
  }
}

async function openInquiry() {
  // Intervals alone are faked, so promises and timeouts go on while a second of ticks is run off
  // at once.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  await openApp({ route: '/inquiry/index/index' })
  vi.advanceTimersByTime(1000)
  vi.useRealTimers()
  await settled()
}

test('a tag of the platform opens its trace page', async () => {
  const hold = reader()
  await openInquiry()
  await hold(`https://${HOST}/outside/trace?code=8\r\n`)
  expect(route()).toBe('webviews/webs/webs')
  expect(topPage()!.query.webUrl).toBe(`http://${HOST}/outside/trace?code=8&isWeixn=true`)
})

// The host in the path or before an @ is not the host of the address. An empty text is still one
// record, while undefined stands for a tag with none.
test.each([
  [`https://evil.test/${HOST}?a=1`, '非平台官方溯源NFC，请核实来源'],
  [`https://${HOST}@evil.test/?a=1`, '非平台官方溯源NFC，请核实来源'],
  ['', '非平台官方溯源NFC，请核实来源'],
  [undefined, '未获识别出NFC信息，请稍后重试'],
])('a tag that says %s is refused', async (text, notice) => {
  const hold = reader()
  await openInquiry()
  await (text === undefined ? hold() : hold(text))
  expect(dialog()?.content).toBe(notice)
  await answer('confirm')
  expect(route()).toBe('pages/index/index')
  await hold(`https://${HOST}/outside/trace?code=8`)
  expect(route()).toBe('pages/index/index')
})

test.each([
  ['NotSupportedError', '设备不支持NFC！'],
  ['NotReadableError', '请在系统设置中先启用NFC功能'],
])('a phone without a reader that can read is told so: %s', async (name, notice) => {
  reader(() => Promise.reject(new DOMException('', name)))
  await openInquiry()
  expect([toast(), route()]).toEqual([notice, 'inquiry/index/index'])
  expect(seen()).toContain('请将手机贴于产品包装识别区')
})
