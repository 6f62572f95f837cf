import type { Loose } from './loose'

/** An entry of the acquirer's lists, with those below it. */
export interface CodedName {
  code: string
  name: string
  children?: CodedName[]
}

/** What codes in an application stand for. */
export interface EntryLists {
  areas: CodedName[]
  bankAreas: CodedName[]
  categories: CodedName[]
}

export interface Licence {
  socialCreditCode: string
  legalPerson: string
  socialCreditCodeExpires: string
  socialCreditStartExpires: string
  businessScope: string
}

/** What is asked of every merchant. */
export interface MerchantDetails {
  email: string
  merchantName: string
  address: string
  lat: string
  lng: string
  legalCertName: string
  legalCertId: string
  legalCertStartExpires: string
  legalCertIdExpires: string
  bankName: string
  bankCode: string
  clearingCode: string
  cardNo: string
  cardName: string
  legalMp: string
}

export interface CardSides {
  legalPersonidPositivePic: string
  legalPersonidOppositePic: string
}

export interface ShopPictures {
  licensePic: string
  checkStandImg: string
  merchantPhoto: string
  shopInner: string
}

interface Codes {
  /** 1 a company or sole trader, 2 a private person. */
  haveLicenseNo: Loose
  /** 1 a company's account, 2 a private one. */
  bankAcctType: Loose
  /** Where the shop is: province, city, district. */
  provCode: string
  areaCode: string
  countryCode: string
  /** Where the bank is. */
  province: string
  city: string
}

interface OtherPictures {
  bankPic: string
  /** The signed agreement: addresses joined by ",". */
  networkXy: string
  agreeProtocol: string
}

/** What a merchant files to take payments through Lakala. */
export interface LakalaEntry {
  name: string
  phone: string
  settlement: Partial<MerchantDetails & Licence & Codes>
  attachFile: Partial<CardSides & ShopPictures & OtherPictures>
  /** `mcc` is the JSON text of the codes of category and sub-category. */
  bizContent?: { mcc: string }
}

/** An application as the platform answers it. */
export interface FiledEntry {
  id: Loose
  /** 1 passed, 2 refused, else under review. */
  settleStatus: Loose
  errorMsg?: string
  merShortName?: string
  /** JSON text of a `LakalaEntry`. */
  params?: string
}

/** The papers to sign, and the least share in percent that a merchant keeps when receipts are split. */
export interface EntryTerms {
  agreement?: string
  attorney?: string
  ratio?: Loose
}

export interface SplitApplication {
  id: Loose
  settleId: Loose
  mobile: string
  splitLowestRatio: Loose
  /** JSON text of `path` and `name`. */
  splitFile?: string
  /** 1 passed, 2 refused, else under review. */
  state: Loose
  failedMsg?: string
}
