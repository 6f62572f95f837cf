import type { ComponentCustomOptions } from 'vue'

/** The files of all pages are apart from the script of the start, which must not grow with each page. */

export interface PageFile {
  default: Pick<ComponentCustomOptions, 'codePlaces'>
  /** Routes that the page leads to; told in builds only. */
  leadsTo?: string[]
}

const files = import.meta.glob<PageFile>([
  '../views/**/*.vue',
  '!../views/**/components/**',
  '!../views/pages/index/index.vue',
])

/** Fetches the file of a page; nothing where there is no such page. */
export const fetchPage = (route: string): Promise<PageFile> | undefined =>
  files[`../views/${route}.vue`]?.()
