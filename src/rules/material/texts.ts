import type { MaterialDetail } from '@/records/material'
import { readJson } from '../loose'

/** Typed lines as rich text. */
export const withBreaks = (text: string | null | undefined): string =>
  (text ?? '').replace(/\r\n|\n|↵/g, '<br>')

/** The name of a file and its size in MB; without one, `unknown` says so. */
export function fileOf({ brief, params }: Partial<MaterialDetail>, unknown = '未知') {
  const file = readJson<{ title?: string; size?: number | string }>(params?.brief, {})
  const size = Number(file.size)
  return {
    name: file.title || brief || '',
    size: size ? `${(size / 1024 / 1024).toFixed(2)}MB` : unknown,
  }
}
