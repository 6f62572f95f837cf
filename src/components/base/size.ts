export type Size = number | string

/**
 * A size given as a prop, for a style: text with %, rpx or px is used unchanged, anything else
 * counts layout units, of which one rpx is one.
 */
export function size(value?: Size): string | undefined {
  const text = String(value ?? '').trim()
  if (!text) return undefined
  if (!/%|px/.test(text)) return units(text)
  return text.replace(/(-?[\d.]+)rpx/g, (_, count: string) => units(count))
}

/** A corner radius, or the four of a list. */
export const corners = (radius: Size | Size[]): string | undefined =>
  Array.isArray(radius) ? radius.map(size).join(' ') : size(radius)

const units = (count: string) => `calc(var(--spacing) * ${count})`
