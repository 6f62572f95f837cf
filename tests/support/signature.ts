/*
 * Stores an empty PNG upload under a fresh id, goes back a page, and only then hands its address
 * to the page on top.
 */
import type { Platform } from '@server/platform'
import { uploads } from '@server/tables/uploads'
import { topPage } from '@/kit/pages'
import { settled } from './app'

/** The signature pad has handed over a drawn name. */
export async function draws(platform: Platform): Promise<void> {
  const id = platform.newId()
  platform.rows(uploads).push({ id, type: 'image/png', content: '' })
  topPage()!.back()
  topPage()!.setData({ drawUrl: `http://127.0.0.1/static/upload/${id}.png` })
  await settled()
}
