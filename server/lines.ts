import { refuse } from './table'

/** Lists that calls send can name the same record twice; whoever reads one goes through these. */

/** Each record once: what is said of it again is added up. */
export function summed<T extends object>(lines: T[], id: keyof T, quantity: keyof T): T[] {
  const found = new Map<string, T>()
  for (const line of lines) {
    const known = found.get(String(line[id]))
    const sum = Number(line[quantity]) + Number(known?.[quantity] ?? 0)
    found.set(String(line[id]), { ...line, [quantity]: sum })
  }
  return [...found.values()]
}

/** Refuses a list that names a record twice. */
export function eachOnce<T>(
  lines: T[],
  idOf: (line: T) => unknown,
  message = '列表中有重复的内容',
) {
  const ids = new Set(lines.map((line) => String(idOf(line))))
  return ids.size === lines.length ? lines : refuse(message)
}
