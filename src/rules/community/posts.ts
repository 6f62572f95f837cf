import type { Poll, PollOption, Post } from '@/records/post'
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
