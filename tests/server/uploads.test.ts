/*
 * Uploads files through `platform.fetch` and checks how they are named, served, measured, stored
 * and refused. One platform serves the whole run, so what earlier tests uploaded is still there,
 * and growth is measured as a difference. `upload` sends a finished form and returns the parsed
 * answer. Two tests go round it: one writes the multipart body by hand as a stream, the other
 * works on `filesInFolder` in a temporary folder.
 */
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { open } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { filesInFolder } from '@server/files'
import { ask } from './client'

const { platform, headers } = ask()

async function upload(content: string | Uint8Array<ArrayBuffer>, type: string) {
  // Node's own form: requests do not take the page's.
  const body = await new Response(new URLSearchParams()).formData()
  // The header becomes the type of the blob, and the form sends that type along with the file, so
  // `type` is what the server is told.
  const file = await new Response(content, { headers: { 'content-type': type } }).blob()
  body.append('file', file, 'chosen')
  const request = new Request('http://127.0.0.1/api/upload', { method: 'POST', headers, body })
  return (await platform.fetch(request)).json()
}

test('nobody finds an upload by counting', async () => {
  const { data } = await upload('a', 'image/png')
  // The pattern wants 36 characters of hex digits and dashes, the shape of a UUID; a running
  // number would not match.
  expect(data.src).toMatch(/\/static\/upload\/[\da-f-]{36}\.png$/)
})

test('an uploaded film is served as it was, whole or in parts', async () => {
  const { data } = await upload('0123456789', 'video/mp4')
  const whole = await platform.fetch(new Request(data.src))
  expect(whole.headers.get('content-type')).toBe('video/mp4')
  expect(await whole.text()).toBe('0123456789')

  const stretch = (range: string) => platform.fetch(new Request(data.src, { headers: { range } }))
  // A range that ends before it begins is invalid and is passed over, so the whole film comes.
  expect(await (await stretch('bytes=7-2')).text()).toBe('0123456789')
  const part = await stretch('bytes=7-')
  // The ten bytes count from 0 to 9: from 7 to the end are the three bytes 7, 8 and 9, hence
  // `7-9/10`.
  expect([part.status, await part.text()]).toEqual([206, '789'])
  expect(part.headers.get('content-range')).toBe('bytes 7-9/10')
})

test('the records, which are saved after every call, grow by no file', async () => {
  // The first call wakes records that it has nothing to do with.
  await upload(new Uint8Array(1), 'video/mp4')
  const before = JSON.stringify(platform.state()).length
  await upload(new Uint8Array(1_000_000), 'video/mp4')
  // A million bytes went in, and fewer than 1000 characters may be added: enough to note the file,
  // not to hold it.
  expect(JSON.stringify(platform.state()).length - before).toBeLessThan(1000)
})

test('a file is measured while it comes: one without an end is refused, and nothing of it stays', async () => {
  const write = vi.spyOn(platform.files, 'write')
  const remove = vi.spyOn(platform.files, 'remove')
  // The `b` after the dashes has to match the boundary in the content type below. The empty line
  // that ends these headers makes everything after it content of the file.
  const head = '--b\r\ncontent-disposition: form-data; name="file"; filename="a"\r\n'
  // The stream adds a megabyte whenever its reader asks for more and is never closed. A server
  // that waited for the end before measuring would give no answer.
  const endless = new ReadableStream({
    start: (stream) => stream.enqueue(Buffer.from(`${head}content-type: image/png\r\n\r\n`)),
    pull: (stream) => stream.enqueue(new Uint8Array(1_000_000)),
  })
  const type = { 'content-type': 'multipart/form-data; boundary=b' }
  // Node refuses to make a request with a stream as its body unless `duplex` is `'half'`.
  const request = new Request('http://127.0.0.1/api/upload', {
    method: 'POST',
    headers: { ...headers, ...type },
    body: endless,
    duplex: 'half',
  } as RequestInit)
  expect(await (await platform.fetch(request)).json()).toMatchObject({ msg: '文件不能超过8MB' })
  // The spies let the real calls through and note their arguments, which shows that the file
  // removed is the one that was written first.
  expect(remove).toHaveBeenCalledWith(write.mock.calls[0]![0])
})

test('a disk that takes only a part of a file gets the rest; a full one fails the upload', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'morvane-files-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  const files = filesInFolder(folder)
  const tea = () => files.write('tea', 0, Buffer.from('0123456789'))
  const file = await open(join(folder, 'any'), 'w')
  // This file is opened just to reach the prototype of its handle. A spy there also catches the
  // handles that `filesInFolder` opens for itself.
  const write = vi.spyOn(Object.getPrototypeOf(file), 'write')
  await file.close()
  // The first write claims three bytes and puts down none; later ones are real. The rest must
  // therefore start at position 3, which leaves three zero bytes before `3456789`.
  write.mockResolvedValueOnce({ bytesWritten: 3 })
  await tea()
  expect(readFileSync(join(folder, 'tea'), 'utf8')).toBe('\0\0\u00003456789')
  // Here the first write takes three bytes and the second fails, so the error must come out of the
  // continued writing.
  write.mockResolvedValueOnce({ bytesWritten: 3 }).mockRejectedValueOnce(new Error('ENOSPC'))
  await expect(tea()).rejects.toThrow('ENOSPC')
})

// An SVG is refused although its type is an image's, an empty file has a reason of its own, and
// the last row is one byte over the limit.
test.each([
  ['<script>alert(1)</script>', 'text/html', '仅支持上传图片、视频和文档'],
  ['<svg onload="alert(1)"/>', 'image/svg+xml', '仅支持上传图片、视频和文档'],
  ['', 'image/png', '请选择要上传的文件'],
  [new Uint8Array(8 * 1024 * 1024 + 1), 'image/png', '文件不能超过8MB'],
])('an upload is refused: %#', async (content, type, reason) => {
  expect(await upload(content, type)).toMatchObject({ msg: reason, data: null })
})
