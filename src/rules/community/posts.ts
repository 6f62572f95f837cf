import type { Loose } from '@/records/loose'
import type { Poll, PollOption, Post, PostPlace } from '@/records/post'
import { readJson } from '../loose'

/** What a post shows besides its text: pictures, or one video. Its address ends the text of both. */
export function mediaOf({ url }: Pick<Post, 'url'>): { pictures: string[]; video?: string } {
  if (!url) return { pictures: [] }
  const isVideo = /mp4/i.test(url.slice(url.lastIndexOf('.') + 1))
  return isVideo ? { pictures: [], video: url } : { pictures: url.split(',').filter(Boolean) }
}

export const optionsOf = ({ optionJson }: Poll): PollOption[] =>
  readJson<PollOption[]>(optionJson, [])

/** How many votes a poll has had. */
export const votesOf = (poll: Poll): number =>
  optionsOf(poll).reduce((sum, { count }) => sum + (Number(count) || 0), 0)

/** Likes and comments where there is little room. */
export const shortCount = (count: Loose = 0): string => (Number(count) < 99 ? String(count) : '99+')

/** "800m", from a kilometre on "1.5km"; empty where the reader's own place isn't known. */
export function placeDistance({ poiDistance }: PostPlace): string {
  const metres = Number(poiDistance) || 0
  if (metres <= 0) return ''
  return metres < 1000 ? `${metres}m` : `${(metres / 1000).toFixed(1)}km`
}

/** A district's code with those of its city and province before it. */
export const regionCodes = (district: string): string =>
  [`${district.slice(0, 2)}0000`, `${district.slice(0, 4)}00`, district].join()

/** The most products that a post can name. */
export const MOST_PRODUCTS = 3
