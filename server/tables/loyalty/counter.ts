import { dateText, type Call } from '../../platform'
import { table } from '../../table'
import { payable, type Door } from '../order/payments'
import { collect } from './collections'

/** What a store asks for at its counter, printed as a code of its own. */
export interface PreparedCollection {
  id: number
  payee: number
  storeId: number
  /** In cents; 0 leaves it to whoever pays. */
  amount: number
}
export const preparedCollections = table<PreparedCollection>('preparedCollections', () => [
  { id: 71, payee: 1002, storeId: 12, amount: 25_00 },
  { id: 72, payee: 1002, storeId: 12, amount: 0 },
])

/** Money that somebody is about to pay at a counter. */
export interface CounterBill {
  id: number
  /** Prepared ones are orders, typed ones receipts. */
  door: Door
  payer: number
  /** Of the tenant himself, where nobody is named. */
  payee: number
  storeId?: number
  /** In cents. */
  amount: number
  note: string
  preparedId?: number
  payTime?: string
}
export const counterBills = table<CounterBill>('counterBills')

/** The bill to pay; whoever asks again for one that he hasn't paid gets the same. */
export function billFor(call: Call, what: Omit<CounterBill, 'id' | 'payTime'>): CounterBill {
  const all = call.rows(counterBills)
  const wanted = Object.entries(what)
  const isSame = (bill: CounterBill) =>
    wanted.every(([field, value]) => bill[field as keyof CounterBill] === value)
  const open = all.find((bill) => !bill.payTime && isSame(bill))
  const bill = open ?? { id: call.newId(), ...what }
  if (!open) all.push(bill)
  return bill
}

for (const door of ['order', 'receipt'] as const)
  payable<CounterBill>(door, 'collection', {
    find: ({ rows }, id) => rows(counterBills).find((bill) => bill.door === door && bill.id === id),
    mayPay: ({ payer }, user) => payer === user.id,
    title: () => '到店付款',
    due: ({ payTime, amount }) => (payTime ? 0 : amount),
    paid(platform, bill) {
      bill.payTime = dateText(platform.now())
      const { payer, payee, storeId, amount, note } = bill
      collect(platform, { payer, payee, storeId, amount, note })
    },
  })
