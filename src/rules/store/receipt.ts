import type { MoneyChart, MoneyPoint, Receipt } from '@/records/storeMoney'
import type { Loose } from '@/records/loose'
import { pointName } from './chart'

/** How a payout stands. */
export const payoutStates: Record<string, string> = {
  pending: '打款中',
  succeeded: '到账',
  failed: '打款失败',
}

const kinds: Record<string, string> = {
  16: '余额划扣',
  93: '二维码收款',
  96: '开卡登记收款',
}
export const receiptKind = (orderType: Loose): string => kinds[String(orderType)] ?? '订单收款'

/** What the page about one receipt shows of it; what is missing or zero stays away. */
export function receiptQuery(receipt: Receipt, isBrief = false): Record<string, Loose> {
  const { id, orderType, user, payMoney, balancePayMoney, levaing, payTime } = receipt
  const { realName, nickName } = receipt.collectionUser ?? {}
  const more = {
    offlinePaymentMoney: receipt.offlinePaymentMoney,
    orderTypeName: receipt.orderTypeName,
    merchantTitle: receipt.merchant?.title,
    collectionUser: realName || nickName,
    payMode: receipt.payMode,
  }
  const known = { nickName: user?.nickName, payMoney, balancePayMoney, levaing, payTime }
  const fields = Object.entries({ ...known, ...(isBrief ? {} : more) }).filter(
    (field): field is [string, Loose] => !!field[1] && Number(field[1]) !== 0,
  )
  return { id, title: receiptKind(orderType), ...Object.fromEntries(fields) }
}

/** Collections and refunds side by side, by their amounts or by how many they were. */
export function moneyLines(chart: MoneyChart | undefined, field: 'money' | 'total') {
  if (!chart?.payment) return undefined
  const values = (points?: MoneyPoint[] | null) => (points ?? []).map((point) => point[field])
  return {
    categories: chart.payment.map(({ dateTime }) => pointName(dateTime)),
    series: [
      { name: '收款', data: values(chart.payment) },
      { name: '退款', data: values(chart.refund) },
    ],
  }
}
