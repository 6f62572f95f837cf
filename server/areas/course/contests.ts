import type { Contest } from '@/records/contest'
import { same } from '@/rules/loose'
import { area, dateText } from '../../platform'
import { contests, enlists, type KeptContest } from '../../tables/course/contests'

/** 1 sign-up not open yet, 2 open, 3 closed, 4 running, 5 over. */
function stateOf(contest: KeptContest, now: string): number {
  const { enlistStartTime, enlistEndTime, startTime, endTime } = contest
  return (
    1 + [enlistStartTime, enlistEndTime, startTime, endTime].filter((time) => time <= now).length
  )
}

export default area(({ get }) => {
  get('/api/match/list', (call) => {
    const { rows, data, text, now, visitor } = call
    const shown = rows(contests).map((contest): Contest => ({
      ...contest,
      state: stateOf(contest, dateText(now)),
      isEnlist: rows(enlists).some(
        ({ uid, matchId }) => uid === visitor?.id && matchId === contest.id,
      ),
    }))
    return call.page(
      shown.filter(
        ({ state, title }) =>
          (!data.state || same(state, data.state)) && title.includes(text('search').trim()),
      ),
    )
  })
})
