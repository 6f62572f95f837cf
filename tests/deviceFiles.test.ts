/*
 * Covers what is handed to the device: the text of a contact file and the saving of pictures.
 */
import { expect, test, vi } from 'vitest'
import { contactFile } from '@/kit/contacts'
import { saveImageToAlbum } from '@/kit/media'
import { openApp } from './support/app'

test('a contact file keeps signs that mean something in it, and leaves out what is missing', () => {
  const file = contactFile({
    name: '林, 小满',
    mobile: '13800000000',
    company: 'A;B',
    wechat: 'lin',
  })
  // A comma or semicolon inside a value gets a backslash, as it would otherwise separate parts:
  // `A;B` becomes `A\;B`. The empty last item comes from the line break after `END:VCARD`.
  expect(file.split('\r\n')).toEqual([
    'BEGIN:VCARD',
    'VERSION:3.0',
    'N:;林\\, 小满;;;',
    'FN:林\\, 小满',
    'TEL;TYPE=CELL:13800000000',
    'ORG:A\\;B',
    'NOTE:微信：lin',
    'END:VCARD',
    '',
  ])
})

test('several pictures are saved together, or none of them', async () => {
  await openApp()
  const saved: string[] = []
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (
    this: HTMLAnchorElement,
  ) {
    saved.push(this.download)
  })
  const path = () => URL.createObjectURL(new Blob(['x'], { type: 'image/png' }))
  // One readable picture and one lost one give no download, so reading must be finished before the
  // first click.
  expect(await saveImageToAlbum([path(), 'blob:nodedata:lost'])).toBe('failed')
  expect(saved).toEqual([])
  expect(await saveImageToAlbum([path(), path()])).toBe('saved')
  expect(new Set(saved).size).toBe(2)
})
