/** A point in time as a chart's axis names it: "08:00" is 08点, "2024-03" is 03月, "2024-03-15" is 03-15. */
export function pointName(time = ''): string {
  if (time.length === 5) return `${time.slice(0, 2)}点`
  const rest = time.slice(5)
  return rest.length === 2 ? `${rest}月` : rest
}
