import type { Loose } from './loose'

export interface MerchantPicture {
  /** None while the platform doesn't know it. */
  id: Loose | null
  /** "01" licence, "02" and "03" the sides of the identity card, "04" the shop, "05" the account. */
  fileType: string
  uri: string
}

/** How a merchant enters the payment tools, and how far he is there. */
export interface MerchantResident {
  provinceCode?: string
  cityCode?: string
  districtCode?: string
  /** JSON text: what payments are taken by. */
  addValueList?: string
  clsId?: Loose
  merType?: Loose
  modelType?: number
  wxRequestParams?: string
  wxStat?: Loose
  wxMessage?: string
  alipayStat?: Loose
}

/** What a merchant tells in words. */
export interface MerchantTexts {
  licenseCode: string
  usrPhone: string
  contName: string
  contPhone: string
  customerEmail: string
  merName: string
  merShortName: string
  regAddr: string
  custAddr: string
  custTel: string
  legalName: string
  legalIdno: string
  legalMp: string
  cardName: string
}

/** Days as eight digits; the last one of 2099 never comes. */
export interface MerchantDates {
  merStartValidDate: string
  merValidDate: string
  legalStartCertIdExpires: string
  legalIdExpires: string
}

export interface MerchantSettlement extends Partial<MerchantTexts & MerchantDates> {
  id?: Loose
  /** 1 a company, 2 a small business. */
  entryMerType?: Loose
  legalType?: number
  /** Where the account was opened: province and city. */
  provCode?: string
  areaCode?: string
  /** 1 a company's account, 2 a private one. */
  bankAcctType?: Loose
  bankCode?: string
  cardIdMask?: string
  settleStatus?: Loose
  picStatus?: Loose
  picAuditDesc?: string
  accountStatus?: Loose
  errorMsg?: string
}

/** What a merchant files to take payments through Huifu, with its reviews. */
export interface HuifuRecord {
  merchantPicList: MerchantPicture[]
  merchantResident: MerchantResident
  merchantSettlement: MerchantSettlement
}

/** A branch of trade in three levels; the last has a number. */
export interface MerchantIndustry {
  title: string
  clsId?: Loose
  children?: MerchantIndustry[]
}
