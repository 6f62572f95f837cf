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
  const [year = 0, month = 1, day, hours, minutes, seconds] = parts
    .slice(1)
    .map((part) => Number(part ?? 0))
  return new Date(year, month - 1, day, hours, minutes, seconds)
}

/** Whole seconds from the server's `nowTime` to a moment; 0 when it has passed or is none. */
export function secondsUntil(moment: string | null | undefined, nowTime?: string | null): number {
  const now = nowTime ? readDate(nowTime).getTime() : Date.now()
  return Math.max(0, Math.floor((readDate(moment).getTime() - now) / 1000)) || 0
}

/** 5 is "05"; what is broken off counts for nothing. */
export const twoDigits = (value: number): string => String(Math.floor(value)).padStart(2, '0')

/**
 * A moment, also in ms, by a pattern; without one as the server writes it. "M月D日" is "03月05日" and
 * "n月d日" "3月5日". An invalid date reads as nothing.
 */
export function dateText(moment: number | Date, pattern = 'Y-M-D h:m:s'): string {
  const date = new Date(moment)
  if (Number.isNaN(date.getTime())) return ''
  const [month, day] = [date.getMonth() + 1, date.getDate()]
  const parts: Record<string, string | number> = {
    Y: date.getFullYear(),
    M: twoDigits(month),
    D: twoDigits(day),
    h: twoDigits(date.getHours()),
    m: twoDigits(date.getMinutes()),
    s: twoDigits(date.getSeconds()),
    n: month,
    d: day,
  }
  return pattern.replace(/[YMDhmsnd]/g, (letter) => String(parts[letter]))
}
