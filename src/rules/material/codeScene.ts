import type { Loose } from '@/records/loose'
import { readJson } from '../loose'

/** Short marks of codes, and what links call the same. */
const marks: Record<string, string> = {
  poid: 'id',
  mid: 'merchantId',
  sid: 'shopId',
  umid: 'userMerchantId',
}

const isTenant = (text = '') => /^\w{15}$/.test(text)

/**
 * What the text behind a printed code says, under the keys of a link. It is a JSON record, or pieces
 * with the tenant at their end: marked ones, "poid=7_mid=3", or bare ones, "7_3_9", which are named by
 * their `places`.
 */
export function readScene(
  text: unknown,
  places = ['id', 'merchantId', 'shopId'],
): Record<string, string> {
  const record = Object.entries(readJson<Record<string, Loose>>(text, {}))
  const values = record.length ? record : piecesOf(String(text ?? ''), places)
  return Object.fromEntries(
    values
      .filter(([, value]) => value != null && value !== '')
      .map(([name, value]) => [marks[name] ?? name, String(value)]),
  )
}

function piecesOf(text: string, places: string[]): [string, string][] {
  const pieces = text.split('_')
  const tenant = pieces.length > 1 && isTenant(pieces.at(-1)) ? pieces.pop()! : ''
  const named = pieces.map((piece, place): [string, string] => {
    const cut = piece.indexOf('=')
    if (cut >= 0) return [piece.slice(0, cut), piece.slice(cut + 1)]
    return [places[place] ?? '', /^[\w-]+$/.test(piece) ? piece : '']
  })
  return [...named.filter(([name]) => name), ['appId', tenant]]
}

/** The shorter of the two forms; marks without a value are left out. */
export const markedScene = (marks: Partial<Record<string, Loose>>, appId: string): string =>
  [
    ...Object.entries(marks)
      .filter(([, value]) => value != null)
      .map(([mark, value]) => `${mark}=${value}`),
    appId,
  ].join('_')

/** The other form: values by their places, up to the first one that is missing. */
export function bareScene(values: (Loose | undefined)[], appId: string): string {
  const missing = values.findIndex((value) => value == null)
  return [...(missing < 0 ? values : values.slice(0, missing)), appId].join('_')
}

/** Whether a scanned text only names a code that the server keeps; "id=7" says by itself what it is for. */
export const isCodeKey = (text: string): boolean => !/=|%3D/i.test(text)
