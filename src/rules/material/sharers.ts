import type { Sharer } from '@/records/material'
import { same } from '../loose'

/** Everybody once, and of those only who can be shown. */
export const firstOfEach = (sharers: Sharer[]): Sharer[] =>
  sharers
    .filter(({ uid }, index) => sharers.findIndex((other) => same(other.uid, uid)) === index)
    .filter(({ avatar, adminAvatar }) => avatar || adminAvatar)
