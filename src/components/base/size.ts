export type Size = number | string

/**
 * A size given as a prop, for a style: a plain number counts layout units, of which one rpx is one;
 * any other text is used unchanged.
 */
export function size(value?: Size): string | undefined {
  const text = String(value ?? '').trim()
  if (!text) return undefined
  if (/^-?[\d.]+$/.test(text)) return units(text)
  return text.replace(/(-?[\d.]+)rpx/g, (_, count: string) => units(count))
}

/** A corner radius, or the four of a list. */
export const corners = (radius: Size | Size[]): string | undefined =>
  Array.isArray(radius) ? radius.map(size).join(' ') : size(radius)

const units = (count: string) => `calc(var(--spacing) * ${count})`
