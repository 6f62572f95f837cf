/*
 * Reports the money of stores: totals and chart points for a period, payouts, and single receipts.
 * The receipt routes start from asked, which pairs the receipts of the stores in question with two
 * days; figuresOf then reduces them under a test of time, either for the whole period or for one
 * chart point. Payouts take the same days but read the withdrawals table instead. Sums are made in
 * cents and turned by yuan when an answer is built.
 */
import { isOn, same } from '@/rules/loose'
import { cents, yuan } from '@/rules/money'
import { orderTypes } from '@/rules/orderTypes'
import { daysOf, during, isWithin, type Days, type Period } from '@/rules/periods'
import { people } from '../../people'
import { choiceOf } from '../../lines'
import { area, type Call } from '../../platform'
import { walletChanges } from '../../tables/loyalty/wallet'
import { acting, askedStores } from '../../tables/member/staff'
import { withdrawals } from '../../tables/promotion/withdrawals'
import { channelsOf } from '../../steps/store/channels'
import {
  BY_CODE,
  figuresOf,
  payModeOf,
  pointsOf,
  receiptsOf,
  receivedIn,
  type Receipt,
} from '../../steps/store/receipts'
import { stores } from '../../tables/store/stores'

/**
 * A code without an entry here, such as 5, leaves periodOf to fall back on the month.
 */
const periods: Record<string, Period> = {
  1: 'today',
  2: 'yesterday',
  3: 'last7',
  4: 'last30',
  6: 'quarter',
  7: 'year',
}

/** Two days where they are sent, else one of the fixed periods up to today; this month unless told otherwise. */
function periodOf({ text, data, now }: Call): Days {
  // Ten characters keep the day and drop a time of day: '2024-03-05 08:00:00' becomes
  // '2024-03-05'.
  const [start, end] = [text('start').slice(0, 10), text('end').slice(0, 10)]
  // One day sent alone stands for both ends, so a start of '2024-03-05' without an end asks for
  // that single day.
  if (start || end) return [start || end, end || start]
  return daysOf(choiceOf(periods, data.dateType) ?? 'month', now)
}

/**
 * Receipts come back unfiltered by time; the caller has to apply the period itself.
 */
const asked = (call: Call) => ({
  receipts: receiptsOf(call, askedStores(call)),
  period: periodOf(call),
})
/**
 * Starts from 0, so an empty list sums to 0.
 */
const sum = <T>(list: T[], amount: (one: T) => number) =>
  list.reduce((total, one) => total + amount(one), 0)

/** Recharges go to the business as a whole, not to one of its stores. */
function recharged(call: Call, days: Days): number {
  // Naming a store, or lacking superAdmin, gives 0 rather than a refusal, so the rest of the
  // report still answers.
  if (call.data.merchantId || !isOn(acting(call).superAdmin)) return 0
  const paidIn = call
    .rows(walletChanges)
    .filter(({ logType, createDate }) => logType === 5 && isWithin(createDate, ...days))
  // The gift is taken off because nobody paid it in: money 120 with gift 20 adds 12000 - 2000 =
  // 10000 cents.
  return sum(paidIn, ({ money, gift }) => cents(money) - cents(gift))
}

/**
 * An order type without a name here is shown by receiptRecord as 商城订单.
 */
const typeNames: Record<number, string> = {
  [orderTypes.community]: '社区团购',
  [orderTypes.seckill]: '秒杀订单',
  [orderTypes.group]: '拼团订单',
  [orderTypes.newcomers]: '新人专享',
  [orderTypes.bargain]: '砍价订单',
  [orderTypes.deduction]: '余额划扣',
  [orderTypes.service]: '服务订单',
  [orderTypes.packaging]: '定制订单',
  [orderTypes.registration]: '预约挂号',
  [BY_CODE]: '二维码收款',
}

/**
 * Turns a kept receipt into the shape that is answered. A payer or collector who isn't among the
 * people leaves user or collectionUser undefined. An absent wallet or offline part is answered as
 * 0 without going through yuan.
 */
function receiptRecord(call: Call, receipt: Receipt) {
  const person = (of?: number) => call.rows(people).find(({ id }) => id === of)
  const { uid, orderType, money, wallet, offline, payee } = receipt
  const payer = person(uid)
  const collector = person(payee)
  return {
    id: receipt.id,
    orderType,
    user: payer && { id: uid, nickName: payer.nickName, avatar: payer.avatar },
    payTime: receipt.payTime,
    levaing: receipt.note,
    payMoney: yuan(money),
    balancePayMoney: wallet ? yuan(wallet) : 0,
    offlinePaymentMoney: offline ? yuan(offline) : 0,
    orderTypeName: typeNames[orderType] ?? '商城订单',
    merchant: { title: call.rows(stores).find(({ id }) => id === receipt.storeId)?.title },
    collectionUser: collector && { realName: collector.realName, nickName: collector.nickName },
    payMode: payModeOf(receipt),
  }
}

/** The receipts of a period; where none is named, all that one customer has paid. */
function foundReceipts(call: Call): Receipt[] {
  const { receipts, period } = asked(call)
  const search = call.text('search').trim()
  const { uid: customer, start, end, dateType } = call.data
  // Any date or dateType sent brings the period back; without a customer the period applies in
  // every case, falling back on the month.
  const isWhenever = customer && !start && !end && !dateType
  const isAsked = ({ uid }: Receipt) => !customer || same(uid, customer)
  const isFound = ({ uid }: Receipt) => {
    const payer = call.rows(people).find(({ id }) => id === uid)
    // Both names are joined with a space, so the search may hit either; a missing name counts as
    // empty instead of the word undefined.
    return `${payer?.nickName ?? ''} ${payer?.realName ?? ''}`.includes(search)
  }
  // The name test comes last and runs only for a non-blank search, because it looks through the
  // people again for each receipt.
  return receivedIn(receipts, isWhenever ? () => true : during(...period)).filter(
    (receipt) => isAsked(receipt) && (!search || isFound(receipt)),
  )
}

const states: Record<number, string> = { 1: 'pending', 2: 'succeeded', 3: 'failed' }

/** The money of stores, period by period. */
export default area(({ get }) => {
  get('/api/v3/report/statistics/finance', (call) => {
    const { receipts, period } = asked(call)
    // One test covers the whole period here, whereas the charts below run figuresOf once for each
    // point.
    const figures = figuresOf(receipts, during(...period))
    return {
      actualCollection: yuan(figures.actualCollection),
      validOrder: figures.validOrder,
      orderPayment: yuan(figures.orderPayment),
      offlineMoney: yuan(figures.offlineMoney),
      rechargeAmount: yuan(recharged(call, period)),
      refundAmount: yuan(figures.refund),
      refundOrder: figures.refundOrder,
    }
  })

  get('/api/v3/report/statistics/finance/chart', (call) => {
    const { receipts, period } = asked(call)
    // Every point brings its own test holds, and figuresOf goes through the full list with it, so
    // the receipts need no grouping beforehand.
    const points = pointsOf(period).map(({ dateTime, holds }) => ({
      dateTime,
      ...figuresOf(receipts, holds),
    }))
    // In a point, receipts is a figure spread in from figuresOf, not the list above; it is renamed
    // total to keep the two apart.
    return {
      payment: points.map(({ dateTime, turnover, receipts: total }) => ({
        dateTime,
        money: yuan(turnover),
        total,
      })),
      refund: points.map(({ dateTime, refund, refundOrder: total }) => ({
        dateTime,
        money: yuan(refund),
        total,
      })),
    }
  })

  get('/api/v3/report/statistics/dataBoard/chart', (call) => {
    const { receipts, period } = asked(call)
    return pointsOf(period).map(({ dateTime, holds }) => {
      const figures = figuresOf(receipts, holds)
      const { actualCollection, balancePayMoney, balanceDeduction } = figures
      return {
        dateTime,
        actualCollection: yuan(actualCollection),
        balancePayMoney: yuan(balancePayMoney),
        balanceDeduction: yuan(balanceDeduction),
      }
    })
  })

  get('/api/order/dataBoardV2', (call) => {
    const { receipts, period } = asked(call)
    const figures = figuresOf(receipts, during(...period))
    return {
      turnover: yuan(figures.turnover),
      validOrder: figures.validOrder,
      actualCollection: yuan(figures.actualCollection),
      balancePayMoney: yuan(figures.balancePayMoney),
      balanceDeduction: yuan(figures.balanceDeduction),
    }
  })

  // Shared by the detail and the census route, so the count always follows the same filter as the
  // list. A withdrawal without a store counts as store 0 and shows up only if 0 is among the ids
  // asked for. Newest come first.
  const payouts = (call: Call) => {
    const days = periodOf(call)
    const ids = askedStores(call)
    return call
      .rows(withdrawals)
      .filter(({ storeId, time }) => ids.includes(storeId ?? 0) && isWithin(time, ...days))
      .toSorted((a, b) => (a.time < b.time ? 1 : -1))
  }
  // The card is that of the store's first channel as it stands now, or blank where the store has
  // none. Paging comes before the mapping, so channels are looked up for the shown page alone.
  get('/api/v3/payout/statistics/settle/detail', (call) =>
    call.page(payouts(call)).map(({ storeId, state, money, time }) => ({
      cardNo: channelsOf(call, [storeId!])[0]?.cardIdMask ?? '',
      settleStat: states[state],
      settleAmt: yuan(money),
      settleDate: time,
    })),
  )
  get('/api/v3/payout/statistics/settle/census', (call) => payouts(call).length)

  get('/api/recipe/order/page', (call) =>
    call.page(foundReceipts(call)).map((receipt) => receiptRecord(call, receipt)),
  )
  // Adds up all receipts found, not one page of them, with the same filters as the page route.
  get('/api/recipe/order/count', (call) => yuan(sum(foundReceipts(call), ({ money }) => money)))

  /** Whether the money of a store has somewhere to go. */
  get(
    '/manage/v3/pay/channel/bind',
    (call) => channelsOf(call, askedStores(call))[0]?.accountStatus === 1,
  )
})
