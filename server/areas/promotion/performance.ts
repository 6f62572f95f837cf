/*
 * Answers questions about sales and commission: the caller's own overview, charts over time, and
 * lists by order, department and person. Handlers take the orders of a period, narrow them to
 * those the caller sold or to those of the stores in his charge, and let `turnover` add them up.
 * Amounts are summed, multiplied and sorted in cents and turned into yuan only as the answer is
 * built. The handlers change no rows themselves.
 */
import { yuan } from '@/rules/money'
import { daysOf, isWithin } from '@/rules/periods'
import { departments } from '../../demo/promotion/salespeople'
import { people } from '../../people'
import { area, type Call } from '../../platform'
import { earningsOf, pending, salesOf, soldFor, sumOf } from '../../steps/promotion/books'
import { reachOf } from '../../steps/promotion/reach'
import {
  BONUS,
  salePeriods,
  sellerOf,
  sellersOf,
  soldIn,
  stretches,
  TEAM_BONUS,
  turnover,
} from '../../steps/promotion/sales'
import { taken, withdrawable } from '../../steps/promotion/withdrawals'
import { askedStores, isStaff, staff } from '../../tables/member/staff'
import type { KeptOrder } from '../../tables/order/keptOrder'
import { inviterOf } from '../../tables/promotion/earners'
import { choiceOf } from '../../lines'

/**
 * The pair is the first and last day. A `dayType` for which `choiceOf` finds nothing falls back to
 * the month, and a call without one gets two empty strings.
 */
const asked = ({ data, now }: Call): [string, string] =>
  data.dayType ? daysOf(choiceOf(salePeriods, data.dayType) ?? 'month', now) : ['', '']

/**
 * Takes the call first, so that the result fits straight into `filter`. It goes by who sold the
 * order; `order.uid` is the buyer.
 */
const isOwn = (call: Call) => (order: KeptOrder) => sellerOf(call, order).uid === call.user.id

/** The growth over the month before, in percent, of what the caller may know of. */
function growth(call: Call, isIts: (order: KeptOrder) => boolean): number {
  // Both months pass through the same store and seller tests, so the two sums can be compared. The
  // days are handed over explicitly, which keeps the period that the call asks for out of the
  // growth.
  const [now, before] = (['month', 'lastMonth'] as const).map((period) =>
    turnover(call, ofHisStores(call, daysOf(period, call.now)).filter(isIts)),
  )
  // Rounding at ten thousandths and dividing by 100 leaves two decimals: 100 after 300 gives
  // -0.6667, then -6667, then -66.67. A month before without turnover gives 0 instead of a
  // division by zero.
  return before ? Math.round(((now! - before) / before) * 10_000) / 100 : 0
}

/** 1 and 2 sort by sales, 3 and 4 by what they bring; the odd ones fall. */
function sorted<Row>(
  call: Call,
  rows: Row[],
  values: [(row: Row) => number, (row: Row) => number],
) {
  // Without a sort code the rows keep the order in which they came.
  const sort = call.number('sort')
  if (!sort) return rows
  // Code 3, for example, takes the second function, and as 3 % 2 is 1 the larger values come
  // first; code 4 takes the same function and turns the order round.
  const by = values[sort > 2 ? 1 : 0]
  return rows.toSorted((a, b) => (sort % 2 ? by(b) - by(a) : by(a) - by(b)))
}

/** Figures of others go to whoever manages the stores that sold. */
function ofHisStores(call: Call, days = asked(call)): KeptOrder[] {
  // Orders of stores outside this list drop out before anything is summed. The default for `days`
  // is worked out only when the argument is left out, as `growth` brings its own.
  const stores = askedStores(call)
  return soldIn(call, ...days).filter(({ merchantId }) => stores.includes(merchantId))
}

export default area(({ get }) => {
  get('/api/v3/distribution/commission/index', (call) => {
    const { user, rows } = call
    const [first, last] = asked(call)
    // Earnings in state 3 are dropped here, so they are missing from each sum below that is built
    // on `own`.
    const own = earningsOf(call, user.id).filter(
      ({ order, state }) => state !== 3 && isWithin(order.payTime, first, last),
    )
    const sold = soldIn(call, first, last)
    const personal = turnover(call, sold.filter(isOwn(call)))
    // A row in the staff table decides whether team turnover is worked out and the two bonus
    // entries appear. For anyone else `team` is 0 and `types` has a single entry.
    const employee = rows(staff).find(({ id }) => id === user.id)
    const team = employee ? turnover(call, ofHisStores(call)) : 0
    // The first entry adds up earnings already in the books, while the bonus entries are a share
    // of turnover, rounded to whole cents.
    const types = [
      { scaleType: 1, personal: salesOf(call, own), estimate: sumOf(own) },
      ...(employee
        ? [
            { scaleType: 3, personal, estimate: Math.round(personal * BONUS) },
            { scaleType: 4, personal: team, estimate: Math.round(team * TEAM_BONUS) },
          ]
        : []),
    ]
    const all = types.reduce((sum, { estimate }) => sum + estimate, 0)
    return {
      avatar: user.avatar,
      nickName: user.nickName,
      deptName: employee?.deptName,
      titleName: employee?.roleName,
      // Without a period the promoter's account is meant: an employee's bonuses never come to it.
      estimate: yuan(call.data.dayType ? all : sumOf(own)),
      settled: yuan(sumOf(pending(own))),
      withdrawal: yuan(withdrawable(call, user.id)),
      accumulatedWithdrawal: yuan(taken(call, (row) => row.uid === user.id && !row.storeId, true)),
      saleTypeIndexResponses: types.map(({ scaleType, personal, estimate }) => ({
        scaleType,
        personal: yuan(personal),
        estimate: yuan(estimate),
      })),
    }
  })

  get('/api/v3/distribution/commission/indexChart', (call) => {
    // The sales are read once, without a period, and the stretches then pick theirs by payment
    // time.
    const sold = soldIn(call).filter(isOwn(call))
    const parts = stretches(call.data.dayType, call.now).map(({ label, days }) => ({
      label,
      within: sold.filter(({ payTime }) => isWithin(payTime, ...days)),
    }))
    // The lists run in parallel: one index means the same stretch in each. The chart gets money as
    // plain numbers, hence the division by 100 where `yuan` would give text.
    return {
      timeList: parts.map(({ label }) => label),
      totalList: parts.map(({ within }) => within.length),
      moneyList: parts.map(({ within }) => turnover(call, within) / 100),
    }
  })

  get('/api/v3/distribution/commission/customer', (call) => reachOf(call, call.user.id))
  get('/api/v3/distribution/commission/marketChart', (call) => {
    const parts = stretches(call.data.dayType, call.now).map(({ label, days }) => ({
      label,
      ...reachOf(call, call.user.id, ...days),
    }))
    return {
      timeList: parts.map(({ label }) => label),
      shareList: parts.map(({ shareCount }) => shareCount),
      browseList: parts.map(({ browseCount }) => browseCount),
      customerList: parts.map(({ customerCount }) => customerCount),
    }
  })

  /** The orders that the caller has sold himself. */
  get('/api/v3/distribution/commission/achievementList', (call) => {
    // The money is worked out once for each order and kept beside it for sorting and display.
    // Turned round, the list starts with the last order from `soldIn` when no sort is asked for.
    const own = soldIn(call, ...asked(call))
      .filter(isOwn(call))
      .map((order) => ({ order, money: soldFor(call, order) }))
      .toReversed()
    // Each commission is the same share of the money, so sorting by either gives the same order
    // and one function serves both places.
    const worth = ({ money }: (typeof own)[number]) => money
    // Sorting has to come before paging, or each page would be sorted only within itself.
    return call.page(sorted(call, own, [worth, worth])).map(({ order, money }) => {
      // The buyer may not be found, and the name is then left undefined. His phone number goes out
      // only when `inviterOf` names the caller for him.
      const buyer = call.rows(people).find(({ id }) => id === order.uid)
      return {
        money: yuan(money),
        commission: yuan(Math.round(money * BONUS)),
        createDate: order.createDate,
        nickName: buyer?.nickName,
        phone: inviterOf(call, order.uid) === call.user.id ? buyer?.mobile : undefined,
        merchantName: order.merchantName,
        productList: order.products.map(({ pic, title, quantity }) => ({ pic, title, quantity })),
      }
    })
  })

  get('/api/v3/distribution/commission/nextDept', (call) => (isStaff(call) ? departments : []))

  get('/api/v3/distribution/commission/teamAchievementList', (call) => {
    const sold = ofHisStores(call)
    // Builds one line from the orders read above. `growth` runs the same test over this month and
    // the last, so `bl` does not follow the asked period.
    const row = (isTotal: 0 | 1, name: string, deptId: number | undefined) => {
      // Without a `deptId` each order passes, which is how the total line is made.
      const isIts = (order: KeptOrder) => !deptId || sellerOf(call, order).deptId === deptId
      const money = turnover(call, sold.filter(isIts))
      const estimate = Math.round(money * TEAM_BONUS)
      return { isTotal, name, deptId, money, estimate, bl: growth(call, isIts) }
    }
    const wanted = call.number('deptId')
    const own = departments.filter(({ id }) => !wanted || id === wanted)
    const rows = own.map(({ id, name }) => row(0, name, id))
    // The total also covers orders whose seller belongs to no listed department, so it can exceed
    // the sum of the lines. It is left out when a single department is asked for.
    const total = wanted ? [] : [row(1, '全部部门', undefined)]
    const list = sorted(call, rows, [({ money }) => money, ({ estimate }) => estimate])
    // The total is put in front after sorting and so stays first under any sort code, but it takes
    // up one place of the first page.
    return call.page([...total, ...list]).map((each) => ({
      ...each,
      money: yuan(each.money),
      estimate: yuan(each.estimate),
    }))
  })

  get('/api/v3/distribution/commission/personAchievementList', (call) => {
    const sold = ofHisStores(call)
    const deptId = call.number('deptId')
    const rows = sellersOf(call)
      .filter((person) => !deptId || person.deptId === deptId)
      .map((person) => {
        // Compares account and name together, so sellers with the same `uid` but different names
        // keep separate lines.
        const isIts = (order: KeptOrder) => {
          const { uid, realName } = sellerOf(call, order)
          return uid === person.uid && realName === person.realName
        }
        // The test travels with its row, because `growth` needs it again later.
        return { person, isIts, money: turnover(call, sold.filter(isIts)) }
      })
      .filter(({ money }) => money > 0)
    const money = (row: (typeof rows)[number]) => row.money
    // Growth is worked out only for the rows of the asked page, since it goes through two months
    // of orders for each.
    return call.page(sorted(call, rows, [money, money])).map(({ person, isIts, money }) => ({
      realName: person.realName,
      personal: yuan(money),
      estimate: yuan(Math.round(money * BONUS)),
      bl: growth(call, isIts),
    }))
  })
})
