/*
 * Measures how far customers are with tasks that earn points. A task's title picks the function in
 * `deeds` that counts matching rows since the task was taken up, and `doneOf` caps that count at
 * `taskCount`. A title without such a function counts as nothing done.
 */
import { same } from '@/rules/loose'
import type { Call } from '../../platform'
import { table } from '../../table'
import { posts } from '../community/posts'
import { behaviours } from '../material/behaviour'
import { orders } from '../order/orders'

type Deeds = (call: Call, uid: number, since: string) => number

/**
 * Makes a counter for one kind of behaviour. Dates are compared as text, which works only while
 * both sides share one format that sorts by time.
 */
const looksAndShares =
  (behaviorType: number): Deeds =>
  ({ rows }, uid, since) =>
    rows(behaviours).filter(
      (row) => same(row.uid, uid) && row.behaviorType === behaviorType && row.createDate >= since,
    ).length

/** What counts for a task, by its title. */
const deeds: Record<string, Deeds> = {
  内容浏览: looksAndShares(4),
  内容分享有礼: looksAndShares(5),
  下单赚积分: ({ rows }, uid, since) =>
    rows(orders).filter((order) => order.uid === uid && (order.payTime ?? '') >= since).length,
  // Posts keep their time in milliseconds, so `since` is parsed first; the T makes it a form that
  // `Date` reads as local time.
  发布互动: ({ rows }, uid, since) =>
    rows(posts).filter(
      (post) => post.uid === uid && post.writtenAt >= new Date(since.replace(' ', 'T')).getTime(),
    ).length,
}

/**
 * Titles double as keys of `deeds`: rename one here and its progress stays at 0 until the key
 * follows.
 */
export const tasks = table('tasks', () => [
  { id: 3301, title: '内容浏览', brief: '浏览 2 个页面', taskCount: 2, integral: 10 },
  { id: 3302, title: '内容分享有礼', brief: '把喜欢的内容分享给朋友', taskCount: 1, integral: 20 },
  { id: 3303, title: '下单赚积分', brief: '在商城完成 1 笔订单', taskCount: 1, integral: 50 },
  { id: 3304, title: '发布互动', brief: '在社区发布 1 条动态', taskCount: 1, integral: 30 },
])
export type Task = ReturnType<(typeof tasks)['demo']>[number]

/** Tasks that customers have taken up, and whether their points were claimed. */
export const takenTasks = table<{
  uid: number
  taskId: number
  takenAt: string
  isPaid: boolean
}>('takenTasks', () => [], {
  stays: true,
  onceBy: ({ uid, taskId }) => [uid, taskId],
  join: (kept, { isPaid }) => {
    // Once paid stays paid: merging in an unpaid row cannot open the claim again.
    kept.isPaid ||= isPaid
  },
})

/** How much of a task somebody has done since he took it up. */
export const doneOf = (call: Call, task: Task, uid: number, since: string): number =>
  Math.min(task.taskCount, deeds[task.title]?.(call, uid, since) ?? 0)
