import { LOST_FILES } from '@/kit/keptPages'
import type { Page } from '@/kit/pages'

/** A picture or film that somebody has chosen; once it has arrived it has an address. */
interface Chosen {
  src: string
  hasFailed: boolean
}

const chosen = new WeakMap<Page, Set<() => Chosen[]>>()

/** Counts these to what was chosen on a page, until the answered function is called. */
export function countChosen(page: Page, files: () => Chosen[]): () => void {
  const lists = chosen.get(page) ?? new Set()
  chosen.set(page, lists.add(files))
  const { end } = page.keep(LOST_FILES, () => files().filter(({ src }) => !src).length || undefined)
  return () => {
    lists.delete(files)
    end()
  }
}

/** Lets the page wait for a file while this step chooses and sends it. */
export async function whileSending<T>(page: Page | undefined, step: () => Promise<T>): Promise<T> {
  const isThere = page && countChosen(page, () => [{ src: '', hasFailed: false }])
  try {
    return await step()
  } finally {
    isThere?.()
  }
}

/** Why what is written on a page can't be sent yet: a file that was chosen for it isn't there. */
export function missingFiles(page: Page): string | undefined {
  const missing = [...(chosen.get(page) ?? [])]
    .flatMap((files) => files())
    .filter(({ src }) => !src)
  const failed = missing.filter(({ hasFailed }) => hasFailed).length
  if (failed) return `有${failed}张图片上传失败，请重试或删除`
  return missing.length ? '图片还在上传，请稍候' : undefined
}
