/*
 * Places a draw in time, then words its join button from that state and the customer's own entry,
 * which outweighs the state once the draw has begun.
 */
import type { Draw, OwnDraw } from '@/records/draw'
import { readDate } from '../dates'
import { same } from '../loose'

export const NO_PRIZE = 3

export type DrawState = 'ahead' | 'running' | 'over'

export function stateOfDraw({ startTime, endTime }: Draw, now = Date.now()): DrawState {
  // An unreadable time compares as false: without an end a draw is never 'over', without a start
  // it stays 'ahead'.
  if (now >= readDate(endTime).getTime()) return 'over'
  return now >= readDate(startTime).getTime() ? 'running' : 'ahead'
}

/** Whether somebody who has joined so often may join again. */
export const mayJoin = ({ frequency }: Draw, joins: number): boolean =>
  same(frequency, -1) || joins < Number(frequency)

/** What the join button reads. */
export function faceOf(state: DrawState, own: OwnDraw | undefined, consolation: string): string {
  if (state === 'ahead') return '未开始'
  if (!own) return state === 'running' ? '参与抽奖' : '已结束'
  if (!Number(own.isDraw)) return '等待开奖'
  return same(own.type, NO_PRIZE) ? consolation : '恭喜您中奖了'
}
