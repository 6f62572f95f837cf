import type { MaterialDetail } from '@/records/material'
import { readJson } from '../loose'

/** Typed lines as rich text. */
export const withBreaks = (text: string | null | undefined): string =>
  (text ?? '').replace(/\r\n|\n|↵/g, '<br>')

/** Kinds that are all said in their summary and pictures. */
export const isShort = (rootCode?: string): boolean =>
  rootCode === 'hair_circle' || rootCode === 'marketing_script'

/** What a material is called: a post without a title by its first words. */
export function titleOf({ title, brief }: { title?: string; brief?: string }): string {
  const lines = (brief ?? '').split(/\n|↵|<br\s*\/?>/).map((line) => line.trim())
  const first = lines.find(Boolean) ?? ''
  return title || (first.length > 24 ? `${first.slice(0, 24)}…` : first)
}

/** The name of a file and its size in MB; without one, `unknown` says so. */
export function fileOf({ brief, params }: Partial<MaterialDetail>, unknown = '未知') {
  const file = readJson<{ title?: string; size?: number | string }>(params?.brief, {})
  const size = Number(file.size)
  return {
    name: file.title || brief || '',
    size: size ? `${(size / 1024 / 1024).toFixed(2)}MB` : unknown,
  }
}
