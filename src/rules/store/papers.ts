/** What the platform reads off the photo of a document: its fields by their printed names. */
export type Papers = Record<string, string>

const two = (part: string | undefined) => (part ?? '').padStart(2, '0')

/**
 * A date as documents print it, "20200105" or "2020年1月5日", as "2020-01-05". Words for "no end" give
 * `endless`; what is no date gives nothing.
 */
export function paperDate(text: string | undefined, endless: string): string {
  if (['长期', '无', '年月日'].includes(text ?? '')) return endless
  const parts =
    /^(\d{4})(\d\d)(\d\d)$/.exec(text ?? '') ??
    /^(\d{4})\D(\d{1,2})\D(\d{1,2})\D?$/.exec((text ?? '').trim())
  return parts ? [parts[1], two(parts[2]), two(parts[3])].join('-') : ''
}

/** How long a paper is good, as people read it: the last day of one that never ends is far ahead. */
export const validUntil = (date = ''): string =>
  /^(2099|9999)-12-31/.test(date) ? '长期' : date.slice(0, 10)

/** A card's number as it is sent; cards print it in groups. */
export const withoutBlanks = (text = ''): string => text.replace(/\s/g, '')

/** These fields as a record has them; what it lacks stays empty. */
export const taken = <T extends object>(fields: T, from: Partial<T>): T =>
  Object.fromEntries(
    Object.entries(fields).map(([name, empty]) => [name, from[name as keyof T] ?? empty]),
  ) as T
