import type { Loose } from '@/records/loose'

/**
 * The server is loose with its types: a switch comes as 1, "1" or true, a record sometimes as
 * JSON text. Everything that reads such values does it through these.
 */

export type Code = Loose | boolean | null | undefined

const codeText = (value: Code) => String(typeof value === 'boolean' ? Number(value) : value)

/** Anything can be sent where a code is expected; a long list would be written out for each comparison. */
const isCode = (value: unknown) => value != null && typeof value !== 'object'

/** Whether two codes or ids mean the same: 1 and "1" do; a missing one is never the same as anything. */
export function same(a: Code, b: Code): boolean {
  return isCode(a) && isCode(b) && codeText(a) === codeText(b)
}

/** Whether a switch stands on 1. */
export const isOn = (value: Code): boolean => same(value, 1)

/** Fields that hold an id, a state, a type or a switch. */
const CODE = /^(id|status|mode|is[A-Z].*)$|Id$|[sS]tate$|[tT]ype$/
/** What a number can hold to the last digit, and gives back as it came. */
const WHOLE = /^(0|-?[1-9]\d{0,14})$/

/** Fields that hold money, which some servers write as "399.000000". */
const AMOUNT = /(money|price|amount|fee|balance|commission)$/i
const PADDED = /^(-?\d+\.\d\d\d*?)0+$/

/**
 * What a JSON text says, in one form whatever server has written it. A field that holds null is
 * missing, so that every default holds (items of a list stay in their places); a code is a number
 * wherever it can be one, and an amount ends in no more zeros than its two decimals have.
 */
export function parse(text: string): unknown {
  const whole = JSON.parse(text)
  // One after the other: no text is nested so deeply that it ends here.
  const parts: unknown[] = [whole]
  for (const part of parts) {
    const fields = (part ?? {}) as Record<string, unknown>
    for (const [name, value] of typeof part === 'object' ? Object.entries(fields) : []) {
      if (value === null && !Array.isArray(part)) delete fields[name]
      else if (typeof value === 'object') parts.push(value)
      else if (typeof value !== 'string') continue
      else if (WHOLE.test(value) && CODE.test(name)) fields[name] = Number(value)
      else if (PADDED.test(value) && AMOUNT.test(name)) fields[name] = value.replace(PADDED, '$1')
    }
  }
  return whole
}

/**
 * The record, list or value inside a JSON text. What is read already passes through. The fallback
 * stands in for text that is missing, empty or broken, and for a value of another kind than its own,
 * so that a caller who falls back on a list always gets a list.
 */
export function readJson<T>(text: unknown, fallback: T): T {
  let value = text
  if (typeof text === 'string') {
    try {
      value = parse(text)
    } catch {
      return fallback
    }
  }
  if (value == null) return fallback
  const sameKind =
    fallback == null ||
    (typeof value === typeof fallback && Array.isArray(value) === Array.isArray(fallback))
  return sameKind ? (value as T) : fallback
}
