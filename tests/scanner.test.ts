/*
 * Follows a code from the server that prints it to the app that scans it, once by typing its text
 * and once through a simulated scan. A scan is a promise that settles when a code is read or the
 * user goes back, so each test starts it first, acts, and awaits it last.
 */
import { findByLabelText, findByText } from '@testing-library/dom'
import userEvent from '@testing-library/user-event'
import { expect, test } from 'vitest'
import { backByUser } from '@/kit/leaving'
import { scanCode } from '@/kit/scanner'
import { getRequest } from '@/utils/request'
import { openApp, scan } from './support/app'

test('a printed code opens its page; without a camera it is typed', async () => {
  await openApp({ user: 1001 })
  const printed = await getRequest<string>('/api/program/codev', {
    page: 'merchant/scanPay',
    scene: 'balance',
  })
  // The picture's file name is the code's text in base64url, so decoding it gives what a camera
  // would read.
  const name = printed.ok ? printed.data.split('/').at(-1)!.replace('.png', '') : ''
  const text = Buffer.from(name, 'base64url').toString()

  const scanned = scanCode()
  await userEvent.type(await findByLabelText(document.body, '码的内容'), text)
  await userEvent.click(await findByText(document.body, '确定'))
  // The printed scene is a key, which the server exchanges for the original scene and the person
  // it was printed for.
  const scene = text.split('=').at(-1)
  expect(await scanned).toEqual({ text, path: `merchant/scanPay?scene=${scene}` })
  expect(await getRequest('/api/code/params', { scene })).toMatchObject({
    data: { scene: 'balance', userId: 1001 },
  })
})

test('other codes are mere texts, and the way back closes the scanner alone', async () => {
  await openApp()
  const scanned = scanCode()
  await scan('HX20240105')
  expect(await scanned).toEqual({ text: 'HX20240105', path: '' })

  const unread = scanCode()
  await backByUser()
  // Going back resolves the promise with undefined instead of rejecting it, so callers need no
  // catch for it.
  expect(await unread).toBeUndefined()
})
