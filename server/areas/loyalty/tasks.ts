/*
 * Shows the tasks, lets a customer take one and pays its points once. The row made on taking links
 * the steps: doneOf counts progress from its takenAt, the reward requires the row, and isPaid
 * closes it.
 */
import { area, type Call } from '../../platform'
import { refuse } from '../../table'
import { changePoints } from '../../tables/loyalty/points'
import { doneOf, takenTasks, tasks, type Task } from '../../tables/loyalty/tasks'

const asked = ({ rows, number }: Call): Task =>
  rows(tasks).find(({ id }) => id === number('taskId')) ?? refuse('任务不存在')

const takenBy = (call: Call, { id }: Task, uid?: number) =>
  call.rows(takenTasks).find((row) => row.uid === uid && row.taskId === id)

export default area(({ get, post, once, platform }) => {
  get('/api/v3/task/page', (call) => {
    const all = call.rows(tasks).map((task) => {
      // For a visitor who isn't signed in the uid is undefined, so his tasks show as not taken,
      // with a count of 0.
      const taken = takenBy(call, task, call.visitor?.id)
      return {
        ...task,
        isGet: taken ? 1 : 0,
        isCompletion: taken?.isPaid ? 1 : 0,
        bindType: 1,
        bindId: task.id,
        completionCount: taken ? doneOf(call, task, taken.uid, taken.takenAt) : 0,
      }
    })
    return { list: call.page(all), total: all.length }
  })

  post('/api/v3/task/receive', (call) => {
    const task = asked(call)
    // Taking a task again changes nothing; a second row or a new takenAt would disturb the
    // progress made so far.
    if (takenBy(call, task, call.user.id)) return
    const takenAt = call.daysAgo(0)
    call.rows(takenTasks).push({ uid: call.user.id, taskId: task.id, takenAt, isPaid: false })
  })

  once('/api/v3/task/receive/reward', (call) => {
    const task = asked(call)
    const taken = takenBy(call, task, call.user.id) ?? refuse('请先领取任务')
    if (taken.isPaid) refuse('积分已领取')
    // With a taskCount of 3, two done are refused and three are enough.
    if (doneOf(call, task, taken.uid, taken.takenAt) < task.taskCount) refuse('任务还未完成')
    // Marked before the points are paid, so a repeated call stops at the isPaid check above.
    taken.isPaid = true
    const what = { source: 99, sourceStr: task.title, note: '积分任务' }
    changePoints(platform, taken.uid, task.integral, what)
  })
})
