import { expect, test } from 'vitest'
import { ask } from './client'

const { platform, headers } = ask()

async function upload(content: string | Uint8Array<ArrayBuffer>, type: string) {
  // Node's own form: requests do not take the page's.
  const body = await new Response(new URLSearchParams()).formData()
  const file = await new Response(content, { headers: { 'content-type': type } }).blob()
  body.append('file', file, 'chosen')
  const request = new Request('http://127.0.0.1/api/upload', { method: 'POST', headers, body })
  return (await platform.fetch(request)).json()
}

test('nobody finds an upload by counting', async () => {
  const { data } = await upload('a', 'image/png')
  expect(data.src).toMatch(/\/static\/upload\/[\da-f-]{36}\.png$/)
})

test('an uploaded film is served as it was, whole or in parts', async () => {
  const { data } = await upload('0123456789', 'video/mp4')
  const whole = await platform.fetch(new Request(data.src))
  expect(whole.headers.get('content-type')).toBe('video/mp4')
  expect(await whole.text()).toBe('0123456789')

  const part = await platform.fetch(new Request(data.src, { headers: { range: 'bytes=7-' } }))
  expect([part.status, await part.text()]).toEqual([206, '789'])
  expect(part.headers.get('content-range')).toBe('bytes 7-9/10')
})

test('the records, which are saved after every call, grow by no file', async () => {
  // The first call wakes records that it has nothing to do with.
  await upload(new Uint8Array(1), 'video/mp4')
  const before = JSON.stringify(platform.state()).length
  await upload(new Uint8Array(1_000_000), 'video/mp4')
  expect(JSON.stringify(platform.state()).length - before).toBeLessThan(1000)
})

test.each([
  ['<script>alert(1)</script>', 'text/html', '仅支持上传图片、视频和文档'],
  ['<svg onload="alert(1)"/>', 'image/svg+xml', '仅支持上传图片、视频和文档'],
  ['', 'image/png', '请选择要上传的文件'],
  [new Uint8Array(8 * 1024 * 1024 + 1), 'image/png', '文件不能超过8MB'],
])('an upload is refused: %#', async (content, type, reason) => {
  expect(await upload(content, type)).toMatchObject({ msg: reason, data: null })
})
