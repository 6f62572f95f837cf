/*
 * Shows a customer's points and their ledger, and gives points for signing in daily. Sign-ins have
 * no table of their own: a ledger entry with source 1 is a sign-in, and the streak, the week and
 * the check for today are all read from those entries. Signing in must therefore write its entry
 * with that source.
 */
import type { User } from '@/records/user'
import { same } from '@/rules/loose'
import { area, dateText, type Call } from '../../platform'
import { refuse } from '../../table'
import {
  changePoints,
  POINTS_BACK,
  pointsLedger,
  pointsOf,
  pointsRules,
  REWARD_BACK,
  type PointsRule,
} from '../../tables/loyalty/points'

const ofUser = (call: Call, user?: User) => pointsLedger(call, user?.id)

const DAY = 86_400_000
/**
 * The text must have the form of the first ten characters of createDate, or no day would be found
 * among the signed ones.
 */
const dayOf = (moment: number) => dateText(moment, 'Y-M-D')

/** How many days in a row, up to the given one, the customer has signed in. */
function daysInARow(call: Call, user: User | undefined, last: number): number {
  const signed = ofUser(call, user).filter(({ source }) => source === 1)
  const days = new Set(signed.map(({ createDate }) => createDate.slice(0, 10)))
  // Counts backwards from the given day until one is missing. Signed in on the 3rd, 4th and 5th,
  // the count up to the 5th is 3, and up to the 6th it is 0 at once. The Set merges several
  // entries of one day.
  let count = 0
  while (days.has(dayOf(last - count * DAY))) count++
  return count
}

function earned(rule: PointsRule, dayInARow: number): number {
  const { firstGiveIntegral = 0, fixedGiveIntegral = 0, superpositionIntegral = 0 } = rule
  if (dayInARow === 1) return firstGiveIntegral
  if (same(rule.giveMode, 1)) return fixedGiveIntegral
  // The bonus grows daily up to maxFrequency steps. With 5 for the first day, 2 on top and a
  // maximum of 3, day 1 brings 5, day 3 brings 5 + 2 × 2 = 9, and from day 4 on it stays at 11.
  return firstGiveIntegral + superpositionIntegral * Math.min(dayInARow - 1, rule.maxFrequency ?? 0)
}

export default area(({ get, once }) => {
  get('/api/integral/returnIntegral', (call) => pointsOf(call, call.user.id))

  get('/api/integral/totalIntegral', (call) => {
    const changes = ofUser(call, call.visitor)
    // What a refund has taken back was never earned, nor are points earned anew that come back.
    const given = changes.filter(({ integralChange, sourceStr }) =>
      integralChange > 0 ? sourceStr !== POINTS_BACK : sourceStr === REWARD_BACK,
    )
    // An entry of REWARD_BACK is added with its own sign: 100 earned and 30 taken back by a refund
    // give 70. Points spent don't lower this sum.
    return {
      userIntegral: pointsOf(call, call.visitor?.id),
      cumulativeIntegral: given.reduce((sum, { integralChange }) => sum + integralChange, 0),
    }
  })

  /** One month, the newest first. */
  get('/api/integral/list', (call) =>
    call.page(
      ofUser(call, call.user)
        .filter(({ createDate }) => createDate.startsWith(call.text('dataTime')))
        .toReversed(),
    ),
  )

  /** The days of this week, with what signing in on each of them brings. */
  get('/api/v3/task/sign', (call) => {
    const { rows, visitor, now } = call
    const rule = rows(pointsRules).find(({ type, state }) => type === 1 && same(state, 2))
    if (!rule) return { response: [] }
    // getDay starts the week with Sunday as 0; the shift makes Monday 0 and Sunday (0 + 6) % 7 =
    // 6, in step with the names below.
    const weekday = (new Date(now).getDay() + 6) % 7
    const signed = new Set(
      ofUser(call, visitor)
        .filter(({ source }) => source === 1)
        .map(({ createDate }) => createDate.slice(0, 10)),
    )
    // The streak is counted up to yesterday, so the figures stay the same whether or not the
    // customer has signed in today.
    const before = daysInARow(call, visitor, now - DAY)
    // Today and later days assume that the streak goes on. On a Wednesday, weekday 2, after two
    // days in a row, today is day 2 + 2 - 2 + 1 = 3 and Friday day 5.
    return {
      response: ['周一', '周二', '周三', '周四', '周五', '周六', '周日'].map((time, day) => ({
        time,
        isSign: signed.has(dayOf(now + (day - weekday) * DAY)) ? 1 : 0,
        sameDay: day === weekday ? 1 : 0,
        integral: earned(rule, day < weekday ? 1 : before + day - weekday + 1),
      })),
    }
  })

  get('/api/integral/config', ({ rows }) => rows(pointsRules))

  /** 0 once the customer has signed in today. */
  get('/api/integral/isSign', (call) => (daysInARow(call, call.visitor, call.now) ? 0 : 1))

  once('/api/integral/sign', (call) => {
    const { rows, user, now } = call
    const rule = rows(pointsRules).find(({ type, state }) => type === 1 && same(state, 2))
    if (!rule) refuse('签到活动已结束')
    // This check has to come before the entry is written, since that entry makes today count as
    // signed.
    if (daysInARow(call, user, now)) refuse('今天已经签到过了')
    // If yesterday is missing the count is 0, so today starts a new streak as day 1.
    const continuityDay = daysInARow(call, user, now - DAY) + 1
    const integralChange = earned(rule, continuityDay)
    const what = { source: 1, sourceStr: '每日签到', note: '每日签到' }
    changePoints(call.platform, user.id, integralChange, what)
    return { continuityDay, IntegralChange: integralChange }
  })
})
