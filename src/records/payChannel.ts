import type { Loose } from './loose'

/** A store's way to take payments, at one of the acquirers. */
export interface PayChannel {
  /** 5 Huifu, 8 Lakala. */
  channelType?: Loose
  /** 0 under review, 1 passed, 2 refused. */
  accountStatus?: Loose
  errorMsg?: string
  brief?: string
  /** In percent. */
  serviceRate?: Loose
  entryMerType?: Loose
  merShortName?: string
  merName?: string
  licenseCode?: string
  bankAcctType?: Loose
  cardIdMask?: string
  bankCode?: string
  bankName?: string
  /** JSON text of the application. */
  params?: string
  cardName?: string
  contPhone?: string
  payScene?: string[]
}
