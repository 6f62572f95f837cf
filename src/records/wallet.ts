import type { Loose } from './loose'

/** What a customer keeps with the tenant, in yuan. */
export interface Wallet {
  all?: Loose
}

/** An offer: so much paid, so much credited on top. */
export interface RechargeRule {
  id: Loose
  rechargeAmount: Loose
  donationAmount?: Loose
}

/** One movement of the wallet's balance. */
export interface LedgerRow {
  id?: Loose
  logType: Loose
  logTypeName: string
  orderId?: string
  createDate: string
  changeMoney: Loose
  /** What a recharge brought, without its gift. */
  actuallyMenoy?: Loose
  giveMenoy?: Loose
  currentMoney?: Loose
}
