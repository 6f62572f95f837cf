import type { Loose } from './loose'

export interface StationPictures {
  legalPersonidPositivePic: string
  legalPersonidOppositePic: string
  licensePic: string
}

/** Who stands behind a station, and the account that its money goes to. */
export interface StationAccount {
  id?: Loose
  name?: string
  /** JSON text of `StationPictures`. */
  fileJson?: string
  /** 1 with a licence, 2 without. */
  haveLicenseNo?: Loose
  provCode?: string
  areaCode?: string
  merchantName?: string
  legalPerson?: string
  socialCreditCode?: string
  socialCreditCodeExpires?: string
  businessScope?: string
  address?: string
  legalCertName?: string
  legalCertId?: string
  legalCertIdExpires?: string
  bankUrl?: string
  /** 1 a company's account, 2 a private one. */
  bankAcctType?: Loose
  bankCode?: string
  cardName?: string
  cardNo?: string
  legalMp?: string
  /** The first says how the application stands: 1 passed, 2 refused. */
  channelList?: { state?: Loose; errMsg?: string }[] | null
}
