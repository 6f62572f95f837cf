/*
 * Serves the pages for officers: joining, their rewards and the ranking. Rewards are read from a
 * table of their own, whereas the ranking's figures come from `figuresOf` at each request. Both
 * the full ranking and the caller's own place go through `ranked`, so with the same order field
 * they agree.
 */
import { daysOf, isWithin, type Period } from '@/rules/periods'
import { people } from '../../people'
import { area, type Call } from '../../platform'
import { figuresOf } from '../../steps/promotion/officers'
import { fields, officers, rewards } from '../../tables/promotion/officers'

/**
 * A `dateType` that is not among these keys makes the log use the request's own `start` and `end`.
 */
const periods: Record<number, Period> = {
  1: 'today',
  2: 'yesterday',
  3: 'last7',
  4: 'last30',
  5: 'month',
  6: 'quarter',
  7: 'year',
}

/** The officers by one of their figures. */
function ranked(call: Call) {
  // The figure is asked for in capitals: DEAL picks `deal`. A name that doesn't match sorts by
  // `share`.
  const field = fields.find((name) => name.toUpperCase() === call.text('orderField')) ?? 'share'
  // Highest figure first. The sort is stable, so officers with equal figures stay in the order of
  // the table.
  return call
    .rows(officers)
    .map((officer) => {
      // The empty object keeps an officer in the ranking even if his person row is missing; only
      // his names and picture are then undefined.
      const { avatar, nickName, realName } =
        call.rows(people).find(({ id }) => id === officer.uid) ?? {}
      return { uid: officer.uid, avatar, nickName, realName, ...figuresOf(call, officer) }
    })
    .toSorted((a, b) => b[field] - a[field])
}

export default area(({ get, post }) => {
  const path = '/api/v3/brand/recommend/officer'
  get(`${path}/config`, () => ({ state: 1, condition: { userCondition: 1, levels: [] } }))
  get(`${path}/check`, (call) => call.rows(officers).some(({ uid }) => uid === call.visitor?.id))
  post(`${path}/add`, (call) => {
    const { id: uid } = call.user
    // Joining again changes nothing, so the first row and its `before` figures stay.
    if (call.own(officers).length) return
    const before = { share: 0, browse: 0, invite: 0, niche: 0, deal: 0 }
    call.rows(officers).push({ uid, before })
  })

  get(`${path}/reward`, (call) => {
    // Only rewards in state 1 are added up. Without a visitor all three sums are 0.
    const own = call.visitor ? call.own(rewards).filter(({ state }) => state === 1) : []
    // Two rewards of type 1 worth 10 and 5 give `integral` 15, and a type with no rewards gives 0.
    const sum = (type: number) =>
      own
        .filter(({ rewardType }) => rewardType === type)
        .reduce((total, { rewardNum }) => total + rewardNum, 0)
    return { integral: sum(1), giveAmount: sum(2), coupon: sum(3) }
  })
  get(`${path}/logs/page`, (call) => {
    const type = call.number('dateType')
    const days = periods[type]
      ? daysOf(periods[type], call.now)
      : ([call.text('start'), call.text('end')] as const)
    const own = call.own(rewards).filter(({ effectTime }) => isWithin(effectTime, ...days))
    // The uid of the person behind a reward is taken out of the row and replaced by name and
    // picture.
    const list = call.page(own).map(({ sourceUid, ...row }) => {
      const source = call.rows(people).find(({ id }) => id === sourceUid)
      return { ...row, sourceAvatar: source?.avatar, sourceName: source?.nickName }
    })
    return { list, total: own.length }
  })

  get(`${path}/rank`, (call) => {
    const all = ranked(call)
    return { list: call.page(all), total: all.length }
  })
  get(`${path}/myRank`, (call) => {
    const all = ranked(call)
    // The index starts at 0, so the first officer gets rank 1. A caller who isn't an officer gives
    // -1 and receives zeros without a rank.
    const place = all.findIndex(({ uid }) => uid === call.visitor?.id)
    if (place >= 0) return { ...all[place], rank: place + 1 }
    return { avatar: call.visitor?.avatar, share: 0, browse: 0, invite: 0, niche: 0, deal: 0 }
  })
})
