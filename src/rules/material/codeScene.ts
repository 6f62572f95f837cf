import type { Loose } from '@/records/loose'
import { readJson } from '../loose'

/**
 * What the text behind a printed code says: `poid` names the product or bundle, `acid` the offer of
 * an activity, `mid` the store and `sid` the small shop.
 */
export type CodeScene = Partial<Record<string, Loose>>

/**
 * Reads every form: a JSON record, "poid=7_mid=3_sid=9_" with the tenant at its end, and the bare ids
 * of product, store and small shop, "7_3_9".
 */
export function readScene(text: unknown): CodeScene {
  const record = readJson<CodeScene>(text, {})
  if (Object.keys(record).length) return record
  if (/^\d+(_\d*){0,2}$/.test(String(text))) {
    const [poid, mid, sid] = String(text).split('_')
    return { poid, mid, sid }
  }
  const marks: CodeScene = {}
  const rest = String(text ?? '').replace(
    /(?<![^_])(poid|acid|mid|sid)=([^_]*)(_|$)/g,
    (_, mark: string, value: string) => ((marks[mark] = value), ''),
  )
  return rest ? { ...marks, appId: rest } : marks
}

/** The shorter of the two forms; marks without a value are left out. */
export const markedScene = (marks: CodeScene, appId: string): string =>
  [
    ...Object.entries(marks)
      .filter(([, value]) => value != null)
      .map(([mark, value]) => `${mark}=${value}`),
    appId,
  ].join('_')
