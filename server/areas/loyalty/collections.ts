/*
 * Serves the records of money paid through store codes: the code picture itself, the list for
 * staff with its total, the period each user last chose, and the caller's own payments. The list
 * and the total both start from the same selection, so they agree on people, days and search text.
 * Amounts are added up as plain numbers and formatted by yuan last.
 */
import type { Collected } from '@/records/collection'
import { same } from '@/rules/loose'
import { yuan } from '@/rules/money'
import { daysOf, isWithin, type Period } from '@/rules/periods'
import { people } from '../../people'
import { area, type Call } from '../../platform'
import { refuse } from '../../table'
import { collectionPeriods, collections, type Collection } from '../../tables/loyalty/collections'
import { codePicture } from '../../tables/codes'

/**
 * A timeType that has no entry here, such as 0, gives undefined, and daysAsked then falls back to
 * the typed dates.
 */
const periods: Record<number, Period> = {
  1: 'week',
  2: 'month',
  3: 'quarter',
  4: 'year',
  5: 'today',
}

/**
 * With timeType 2 the lookup gives 'month' and daysOf works out the first and last day from now;
 * with 0 it gives undefined and startTime and endTime are taken as sent.
 */
function daysAsked({ number, text, now }: Call): [string, string] {
  const period = periods[number('timeType')]
  return period ? daysOf(period, now) : [text('startTime'), text('endTime')]
}

/** The collections of the stores that somebody serves in, and those by his own code. */
function asked(call: Call): Collected[] {
  const { user, rows, text } = call
  // A user without stores gets an empty list, so for him just the payee test below can match.
  const stores = user.listMerchant?.map(({ id }) => id) ?? []
  const [first, last] = daysAsked(call)
  // The empty string at the end keeps the word "undefined" out of the text that the search runs
  // on.
  const nameOf = (uid: number) => {
    const person = rows(people).find(({ id }) => id === uid)
    return person?.realName || person?.nickName || ''
  }
  // The search has to come after the mapping, because a collection holds ids and the names are
  // looked up there. An empty search keeps each row, since includes('') is true.
  return rows(collections)
    .filter(
      ({ storeId, payee, payTime }) =>
        (payee === user.id || stores.includes(storeId ?? 0)) && isWithin(payTime, first, last),
    )
    .map(({ id, payer, payee, amount, note, payTime }) => ({
      id,
      money: yuan(amount),
      paymentName: nameOf(payer),
      payeeName: nameOf(payee),
      payTime,
      remarks: note,
    }))
    .filter((row) => `${row.paymentName} ${row.payeeName}`.includes(text('search').trim()))
    .toReversed()
}

const sum = (rows: Pick<Collection, 'amount'>[]) =>
  rows.reduce((total, { amount }) => total + amount, 0)

export default area(({ get, post }) => {
  /** The code of a store's member of staff; whoever scans it pays him. */
  get('/api/QrCode/collectionQr', (call) => {
    const { user, data, request } = call
    // The store is looked up among the caller's own ones, so an id he doesn't serve in is refused.
    // Without merchantId the code may go out with an empty store and just his uid.
    const store = user.listMerchant?.find(({ id }) => same(id, data.merchantId))
    if (data.merchantId && !store) refuse('您没有管理该门店的权限')
    // Resolving '/' against the request's address keeps its origin and drops path and query, so
    // the code leads to the host the caller is using.
    const page = new URL('/', request.url)
    page.hash = `/topic/payment/payment?merchantId=${store?.id ?? ''}&uid=${user.id}`
    return codePicture(page.href)
  })

  get('/api/receipt/getDefaultOption', ({ rows, user }) => {
    // The empty object lets the destructuring work for a user who has kept nothing; uid is then
    // undefined and the answer null. Taking uid out leaves just the period in the answer.
    const { uid, ...period } = rows(collectionPeriods).find(({ uid }) => uid === user.id) ?? {}
    return uid ? period : null
  })
  post('/api/receipt/setDefaultOption', ({ rows, user, number, text }) => {
    const all = rows(collectionPeriods)
    // One row per user is kept: the former goes before the new one is added. The check for -1
    // matters, as splice(-1, 1) would remove the last row, somebody else's.
    const former = all.findIndex(({ uid }) => uid === user.id)
    if (former >= 0) all.splice(former, 1)
    const timeType = number('timeType')
    // Dates are stored just for timeType 0. A named period is kept without them, so it can be
    // worked out anew on the day it is used.
    const days = timeType ? {} : { startTime: text('startTime'), endTime: text('endTime') }
    all.push({ uid: user.id, timeType, ...days })
  })
  post('/api/receipt/collectionLogs', (call) => call.page(asked(call)))
  get('/api/receipt/collectionCount', (call) => {
    // The rows from asked carry formatted money, so their ids lead back to the stored amounts,
    // which can be added.
    const ids = asked(call).map(({ id }) => id)
    return yuan(sum(call.rows(collections).filter(({ id }) => ids.includes(id))))
  })

  /** What the caller himself has paid by codes. */
  get('/api/v3/collection/logs', (call) => {
    // The total is the length before paging, so the client knows how many payments there are
    // beyond this page.
    const own = call.rows(collections).filter(({ payer }) => payer === call.user.id)
    const list = own.toReversed().map(({ id, payTime, amount }) => ({
      id,
      payTime,
      payMoney: yuan(amount),
    }))
    return { list: call.page(list), total: list.length }
  })
})
