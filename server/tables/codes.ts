import type { Call } from '../platform'
import { OUTSIDE, table } from '../table'

/** What stands behind the printed codes that lead into the app. */
export const codes = table<{ key: string; page: string; scene: string; userId?: number }>(
  'codes',
  () => [],
  { stays: true, onceBy: ({ key }) => [key] },
)

/** The picture of a code that says this text. */
export const codePicture = (text: string): string =>
  `${OUTSIDE}/static/code/${Buffer.from(text).toString('base64url')}.png`

/**
 * Prints a code that opens a page of the app, or of a web site when `page` is an address. The page
 * gets a key as its `scene` and asks what stands behind it; nobody can guess one.
 */
export function printCode(
  call: Call,
  page: string,
  scene: string,
  key = String(call.platform.secretId()),
): string {
  call.rows(codes).push({ key, page, scene, userId: call.visitor?.id })
  const address = /^https?:/.test(page) ? page : `${new URL(call.request.url).origin}/#/${page}`
  return codePicture(`${address}${address.includes('?') ? '&' : '?'}scene=${key}`)
}
