/*
 * Fills a station's application form from two records, takes it apart into two again, and checks
 * it step by step. storePart and accountPart each give a part of the form, meant to be laid over
 * emptyForm; storeOf and accountOf build the records to send. Many fields change their names on
 * the way, so a new field has to be added to the matching pair of functions. The step is handed to
 * stepProblem and is not kept in the form.
 */
import type { CodedName } from '@/records/lakala'
import type { StationAccount, StationPictures } from '@/records/station'
import type { StoreDetail } from '@/records/store'
import { bankRegions } from '../bankArea'
import { firstProblem, type Check } from '../checks'
import { readJson, same } from '../loose'
import { isMobile } from '../person'
import { taken, withoutBlanks } from './papers'

/**
 * The other value in the form is 2, and accountPart turns whatever is not this number into 2.
 */
export const WITH_LICENCE = 1

/**
 * Blank values and, for accountPart, the list of keys that may be taken out of fileJson; other
 * keys in that text are dropped.
 */
const pictures: StationPictures = {
  legalPersonidPositivePic: '',
  legalPersonidOppositePic: '',
  licensePic: '',
}

/** The application as it is filled in. */
export const emptyForm = () => ({
  logo: '',
  title: '',
  businessTime: '',
  erpCode: '',
  phone: '',
  merchantAddress: { address: '', latitude: 0, longitude: 0 },
  fileInfo: { ...pictures },
  haveLicenseNo: 2,
  cName: '',
  cFName: '',
  cCode: '',
  cValidDate: '',
  cBusiness: '',
  /** Province and city. */
  addIds: [] as string[],
  addressDetails: '',
  rName: '',
  rCode: '',
  rValidDate: '',
  bankAcctType: 1,
  bankUrl: '',
  bankCode: '',
  bankNo: '',
  bankAcctName: '',
  bankAcctPhone: '',
})
/**
 * Follows emptyForm, so a field added there must also get a value wherever a whole form is built.
 */
export type StationForm = ReturnType<typeof emptyForm>

/** The fields as the form calls them. */
export const stationNames = {
  logo: '驿站LOGO',
  title: '驿站名称',
  businessTime: '营业时间',
  erpCode: '会员编号',
  phone: '联系方式',
  merchantAddress: '驿站地址',
  legalPersonidPositivePic: '身份证人像面',
  legalPersonidOppositePic: '身份证国徽面',
  licensePic: '营业执照',
  haveLicenseNo: '营业执照',
  cName: '商户名称',
  cFName: '法人姓名',
  cCode: '统一社会信用代码',
  cValidDate: '营业执照有效期限',
  cBusiness: '经营范围',
  addIds: '所在地区',
  addressDetails: '详细地址',
  rName: '姓名',
  rCode: '身份证号',
  rValidDate: '身份证有效期限',
  bankAcctType: '账户类型',
  bankUrl: '银行卡',
  bankCode: '开户银行',
  bankNo: '银行卡号',
  bankAcctName: '户主名称',
  bankAcctPhone: '绑定手机号',
}

/** "襄樊" has another name by now. */
const cityName = (name: string) => {
  // The new name goes through the suffix rule as well: "襄樊" becomes "襄阳" and then "襄阳市".
  const current = name === '襄樊' ? '襄阳' : name
  // A name that already ends in 市, 省 or 区 stays as it is, so no suffix is doubled.
  return /[市省区]$/.test(current) ? current : `${current}市`
}
/**
 * Provinces and cities are copied before a name changes, which leaves the lists from bankRegions
 * as they were. Codes are untouched, and a province without children stays without.
 */
export const stationRegions = (): CodedName[] =>
  bankRegions().map((province) => ({
    ...province,
    children: province.children?.map((city) => ({ ...city, name: cityName(city.name) })),
  }))

/**
 * The defaults step in for undefined fields, so a partly filled store still gives text for each of
 * them.
 */
export function storePart(store: Partial<StoreDetail>): Partial<StationForm> {
  const { logo = '', title = '', erpCode = '', phone = '', businessTime = '' } = store
  const { address = '', lat, lng } = store
  // Coordinates become numbers: "30.5" gives 30.5, while missing or unreadable ones give NaN and
  // end as 0.
  const merchantAddress = { address, latitude: Number(lat) || 0, longitude: Number(lng) || 0 }
  return { logo, title, erpCode, phone, businessTime, merchantAddress }
}

/**
 * Undoes accountOf: cName comes back from merchantName, and addressDetails from the account's
 * address, which is not the station's own address in merchantAddress.
 */
export function accountPart(account: StationAccount): Partial<StationForm> {
  // The region is taken whole or not at all. With a province code alone addIds is [], and
  // companyChecks, which wants two codes, asks for the region again.
  const { provCode, areaCode } = account
  return {
    fileInfo: taken(pictures, readJson<Partial<StationPictures>>(account.fileJson, {})),
    haveLicenseNo: same(account.haveLicenseNo, WITH_LICENCE) ? WITH_LICENCE : 2,
    cName: account.merchantName ?? '',
    cFName: account.legalPerson ?? '',
    cCode: account.socialCreditCode ?? '',
    cValidDate: account.socialCreditCodeExpires ?? '',
    cBusiness: account.businessScope ?? '',
    addIds: provCode && areaCode ? [provCode, areaCode] : [],
    addressDetails: account.address ?? '',
    rName: account.legalCertName ?? '',
    rCode: account.legalCertId ?? '',
    rValidDate: account.legalCertIdExpires ?? '',
    bankAcctType: same(account.bankAcctType, 2) ? 2 : 1,
    bankUrl: account.bankUrl ?? '',
    bankCode: account.bankCode ?? '',
    bankNo: account.cardNo ?? '',
    bankAcctName: account.cardName ?? '',
    bankAcctPhone: account.legalMp ?? '',
  }
}

/**
 * Flattens merchantAddress into address, lat and lng, the reverse of storePart. isBusiness is
 * fixed at 1, so sending this record marks the store as in business whatever it was before.
 */
export const storeOf = (form: StationForm) => ({
  logo: form.logo,
  title: form.title,
  isBusiness: 1,
  businessTime: form.businessTime,
  erpCode: form.erpCode,
  phone: form.phone,
  address: form.merchantAddress.address,
  lat: form.merchantAddress.latitude,
  lng: form.merchantAddress.longitude,
})

/**
 * cName is sent twice, as name and as merchantName, and the pictures travel as one JSON text.
 * Blanks leave the card number only here, so the form may keep it in groups.
 */
export function accountOf(form: StationForm): StationAccount {
  // With no region chosen both codes are undefined, not empty text.
  const [provCode, areaCode] = form.addIds
  return {
    name: form.cName,
    fileJson: JSON.stringify(form.fileInfo),
    haveLicenseNo: form.haveLicenseNo,
    provCode,
    areaCode,
    merchantName: form.cName,
    legalPerson: form.cFName,
    socialCreditCode: form.cCode,
    socialCreditCodeExpires: form.cValidDate,
    businessScope: form.cBusiness,
    address: form.addressDetails,
    legalCertName: form.rName,
    legalCertId: form.rCode,
    legalCertIdExpires: form.rValidDate,
    bankUrl: form.bankUrl,
    bankAcctType: form.bankAcctType,
    bankCode: form.bankCode,
    cardName: form.bankAcctName,
    cardNo: withoutBlanks(form.bankNo),
    legalMp: form.bankAcctPhone,
  }
}

/**
 * The length of erpCode and the form of the phone are tested after their emptiness, so a blank
 * field gets its own message first.
 */
const storeChecks = (form: StationForm): Check[] => {
  // "09:00-21:00" gives both ends. An empty text splits into [''], which leaves the end undefined,
  // and "09:00-" gives an empty end, so either fails.
  const [begins, ends] = form.businessTime.split('-')
  return [
    [form.logo, '请上传驿站LOGO'],
    [begins, '营业开始时间不能为空'],
    [ends, '营业结束时间不能为空'],
    [form.title, '驿站名称不能为空'],
    [form.erpCode, '会员编号不能为空'],
    [form.erpCode.length >= 7, '请输入正确的会员编号'],
    [form.phone, '联系方式不能为空'],
    [isMobile(form.phone), '请输入正确的手机号码'],
  ]
}

/**
 * The merchant's name, region and address are needed with or without a licence.
 */
const companyChecks = (form: StationForm): Check[] => {
  // When true, this makes the licence checks pass at once, whatever their fields hold.
  const hasNone = form.haveLicenseNo !== WITH_LICENCE
  return [
    [hasNone || form.fileInfo.licensePic, '请上传营业执照'],
    [form.cName, '商户不能为空'],
    [hasNone || form.cFName, '法人姓名不能为空'],
    [hasNone || form.cCode, '统一社会信用代码不能为空'],
    [hasNone || form.cValidDate, '有效期限不能为空'],
    [hasNone || form.cBusiness, '经营范围不能为空'],
    [form.addIds.length === 2, '请选择所在地区'],
    [form.addressDetails, '详细地址不能为空'],
  ]
}

/**
 * Applies to each applicant, since the licence plays no part in these fields.
 */
const personChecks = (form: StationForm): Check[] => [
  [form.fileInfo.legalPersonidPositivePic, '请上传身份证人像面'],
  [form.fileInfo.legalPersonidOppositePic, '请上传身份证国徽面'],
  [form.rName, '姓名不能为空'],
  [form.rCode, '身份证号不能为空'],
  [form.rValidDate, '身份证有效期不能为空'],
]

/**
 * The bank must be among the codes handed in: a code filled from an older record fails if the list
 * lacks it, and so does every code while the list is empty.
 */
const accountChecks = (form: StationForm, bankCodes: string[]): Check[] => [
  [form.bankUrl, '请上传银行卡'],
  [bankCodes.includes(form.bankCode), '请选择开户银行'],
  [form.bankNo, '请输入银行卡号'],
  [form.bankAcctName, '请输入户主名称'],
  [form.bankAcctPhone, '请输入银行绑定手机号'],
]

/** What a step still lacks. */
export function stepProblem(
  form: StationForm,
  step: number,
  bankCodes: string[],
): string | undefined {
  // Steps count from 0 to 3 in this order, and another number would find no function to call. The
  // bank codes reach each function, but accountChecks alone reads them.
  const checks = [storeChecks, companyChecks, personChecks, accountChecks][step]!
  return firstProblem(checks(form, bankCodes))
}
