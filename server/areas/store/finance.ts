import { isOn, same } from '@/rules/loose'
import { cents, yuan } from '@/rules/money'
import { orderTypes } from '@/rules/orderTypes'
import { people } from '../../people'
import { area, dateText, type Call } from '../../platform'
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
  within,
  type Period,
  type Receipt,
} from '../../steps/store/receipts'
import { stores } from '../../tables/store/stores'

/** Two days where they are sent, else one of the fixed periods up to today; this month unless told otherwise. */
function periodOf({ text, number, now }: Call): Period {
  const today = dateText(now).slice(0, 10)
  const [start, end] = [text('start').slice(0, 10), text('end').slice(0, 10)]
  if (start || end) return { from: start || end, to: end || start }
  const [year, month, day] = today.split('-').map(Number) as [number, number, number]
  const first = (y: number, m: number, d: number) =>
    dateText(new Date(y, m - 1, d).getTime()).slice(0, 10)
  const yesterday = first(year, month, day - 1)
  const begins: Record<number, string> = {
    1: today,
    2: yesterday,
    3: first(year, month, day - 6),
    4: first(year, month, day - 29),
    6: first(year, month - ((month - 1) % 3), 1),
    7: first(year, 1, 1),
  }
  const type = number('dateType')
  return { from: begins[type] ?? first(year, month, 1), to: type === 2 ? yesterday : today }
}

const asked = (call: Call) => ({
  receipts: receiptsOf(call, askedStores(call)),
  period: periodOf(call),
})
const sum = <T>(list: T[], amount: (one: T) => number) =>
  list.reduce((total, one) => total + amount(one), 0)

/** Recharges go to the business as a whole, not to one of its stores. */
function recharged(call: Call, { from, to }: Period): number {
  if (call.data.merchantId || !isOn(acting(call).superAdmin)) return 0
  const paidIn = call.rows(walletChanges).filter(({ logType, createDate }) => {
    const day = createDate.slice(0, 10)
    return logType === 5 && day >= from && day <= to
  })
  return sum(paidIn, ({ money, gift }) => cents(money) - cents(gift))
}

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

/** The receipts of a period, or those of customers who are searched for. */
function foundReceipts(call: Call): Receipt[] {
  const { receipts, period } = asked(call)
  const search = call.text('search').trim()
  const isAsked = ({ uid }: Receipt) => !call.data.uid || same(uid, call.data.uid)
  const isFound = ({ uid }: Receipt) => {
    const payer = call.rows(people).find(({ id }) => id === uid)
    return `${payer?.nickName ?? ''} ${payer?.realName ?? ''}`.includes(search)
  }
  return receivedIn(receipts, within(period)).filter(
    (receipt) => isAsked(receipt) && (!search || isFound(receipt)),
  )
}

const states: Record<number, string> = { 1: 'pending', 2: 'succeeded', 3: 'failed' }

/** The money of stores, period by period. */
export default area(({ get }) => {
  get('/api/v3/report/statistics/finance', (call) => {
    const { receipts, period } = asked(call)
    const figures = figuresOf(receipts, within(period))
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
    const points = pointsOf(period).map(({ dateTime, holds }) => ({
      dateTime,
      ...figuresOf(receipts, holds),
    }))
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
    const figures = figuresOf(receipts, within(period))
    return {
      turnover: yuan(figures.turnover),
      validOrder: figures.validOrder,
      actualCollection: yuan(figures.actualCollection),
      balancePayMoney: yuan(figures.balancePayMoney),
      balanceDeduction: yuan(figures.balanceDeduction),
    }
  })

  const payouts = (call: Call) => {
    const { from, to } = periodOf(call)
    const ids = askedStores(call)
    return call
      .rows(withdrawals)
      .filter(({ storeId, time }) => {
        const day = time.slice(0, 10)
        return !!storeId && ids.includes(storeId) && day >= from && day <= to
      })
      .toSorted((a, b) => (a.time < b.time ? 1 : -1))
  }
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
  get('/api/recipe/order/count', (call) => yuan(sum(foundReceipts(call), ({ money }) => money)))

  /** Whether the money of a store has somewhere to go. */
  get(
    '/manage/v3/pay/channel/bind',
    (call) => channelsOf(call, askedStores(call))[0]?.accountStatus === 1,
  )
})
