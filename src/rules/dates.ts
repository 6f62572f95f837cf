/**
 * The moment that a server text names: "2024-02-01", "2024/2/1 9:30" or "2024-02-01 09:30:00", in
 * local time in every browser. Text that names none gives an invalid date.
 */
export function readDate(text: string | null | undefined): Date {
  const parts =
    /^\s*(\d{4})[-/](\d{1,2})[-/](\d{1,2})(?:\s+(\d{1,2}):(\d{1,2})(?::(\d{1,2}))?)?/.exec(
      text ?? '',
    )
  if (!parts) return new Date(NaN)
  const [year, month, day, hours, minutes, seconds] = parts
    .slice(1)
    .map((part) => Number(part ?? 0))
  return new Date(year, month - 1, day, hours, minutes, seconds)
}

/** Whole seconds from the server's `nowTime` to a moment; 0 when it has passed or is none. */
export function secondsUntil(moment: string | null | undefined, nowTime?: string | null): number {
  const now = nowTime ? readDate(nowTime).getTime() : Date.now()
  return Math.max(0, Math.floor((readDate(moment).getTime() - now) / 1000)) || 0
}
