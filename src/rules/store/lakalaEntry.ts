/*
 * Carries a merchant's application between the record that is filed and one flat form, and tells
 * what a step of that form still lacks. lakalaForm lays a filed record over emptyForm and looks up
 * names for its codes in the lists it is given; entryOf goes the other way and groups the fields
 * into settlement, attachFile and bizContent. The blank objects near the top serve both
 * directions, as starting values and as the list of keys that taken copies. stepProblem picks the
 * checks by the step stored in the form itself.
 */
import type {
  CardSides,
  CodedName,
  EntryLists,
  LakalaEntry,
  Licence,
  MerchantDetails,
  ShopPictures,
} from '@/records/lakala'
import type { Loose } from '@/records/loose'
import { firstProblem, type Check } from '../checks'
import { readJson, same } from '../loose'
import { isMobile } from '../person'
import { taken, withoutBlanks } from './papers'

/** A merchant with a licence, and one without. */
export const COMPANY = 1
/**
 * lakalaForm maps a record's value to this number or else to COMPANY, so the strict comparisons
 * with COMPANY in entryOf and merchantChecks hold for text codes too.
 */
export const PRIVATE = 2

/** A branch of trade, with the one below it that was chosen. */
export interface Category extends CodedName {
  childrenObj: CodedName
}

/**
 * A key added here is blank in a new form, read from settlement and written back to it, with no
 * other line to change.
 */
const details: MerchantDetails = {
  email: '',
  merchantName: '',
  address: '',
  lat: '',
  lng: '',
  legalCertName: '',
  legalCertId: '',
  legalCertStartExpires: '',
  legalCertIdExpires: '',
  bankName: '',
  bankCode: '',
  clearingCode: '',
  cardNo: '',
  cardName: '',
  legalMp: '',
}
/**
 * Kept apart from the details because entryOf files these fields for a company only.
 */
const licence: Licence = {
  socialCreditCode: '',
  legalPerson: '',
  socialCreditCodeExpires: '',
  socialCreditStartExpires: '',
  businessScope: '',
}
/**
 * The one group that stays nested in the form, under fileInfo; emptyForm spreads it so that two
 * forms never share the object.
 */
const cardSides: CardSides = { legalPersonidPositivePic: '', legalPersonidOppositePic: '' }
const shopPictures: ShopPictures = {
  licensePic: '',
  checkStandImg: '',
  merchantPhoto: '',
  shopInner: '',
}

/** The application as it is filled in; pages that choose for it write into these fields. */
export const emptyForm = () => ({
  /** The step on view, from 0. */
  step: 0,
  name: '',
  phone: '',
  ...details,
  ...licence,
  ...shopPictures,
  fileInfo: { ...cardSides },
  haveLicenseNo: COMPANY,
  mcc: null as Category | null,
  cityAddress: '',
  cityIds: [] as string[],
  zhiPicUrls: [] as string[],
  bankAcctType: 1,
  cardAddress: [] as string[],
  cardIds: [] as string[],
  bankPic: '',
})
/**
 * Derived from emptyForm, which is why its null and empty arrays carry casts: without them the
 * fields could not take a category or codes.
 */
export type EntryForm = ReturnType<typeof emptyForm>

/** The fields as the form calls them. */
export const entryNames = {
  name: '姓名',
  phone: '联系人手机号',
  email: '邮箱',
  haveLicenseNo: '资质类型',
  mcc: '商户类型',
  cityAddress: '经营地区',
  cityIds: '经营地区',
  address: '详细地址',
  lat: '经营坐标',
  lng: '经营坐标',
  legalCertName: '姓名',
  legalCertId: '身份证号',
  legalCertStartExpires: '身份证有效期限',
  legalCertIdExpires: '身份证有效期限',
  legalPersonidPositivePic: '身份证人像面',
  legalPersonidOppositePic: '身份证国徽面',
  merchantName: '注册名称',
  licensePic: '营业执照',
  socialCreditCode: '统一社会信用代码',
  legalPerson: '营业执照法人',
  socialCreditStartExpires: '营业执照到期时间',
  socialCreditCodeExpires: '营业执照到期时间',
  businessScope: '经营范围',
  checkStandImg: '收银台照片',
  merchantPhoto: '商户门头照',
  shopInner: '商铺内部照片',
  zhiPicUrls: '开户许可协议',
  bankAcctType: '账户类型',
  cardAddress: '银行所在地区',
  cardIds: '银行所在地区',
  bankPic: '银行卡照片',
  bankName: '开户银行',
  bankCode: '开户银行',
  clearingCode: '开户银行',
  cardNo: '银行卡号',
  cardName: '户名',
  legalMp: '预留手机号',
}

/** The names behind codes, from the top of the tree down. */
export function namesOf(tree: CodedName[], [code, ...below]: (string | undefined)[]): string[] {
  // The walk ends at the first code that is empty or not found, so names already found are kept:
  // with a known province and an unknown city, only the province's name comes back.
  const found = code ? tree.find((one) => same(one.code, code)) : undefined
  return found ? [found.name, ...namesOf(found.children ?? [], below)] : []
}

/** A category counts only with its sub-category. */
export function categoryOf(
  categories: CodedName[],
  [first, second]: Loose[],
  by: 'code' | 'name' = 'code',
): Category | null {
  // Both levels are searched by the same field, so a pair of codes and a pair of names cannot be
  // mixed in one call.
  const category = categories.find((one) => same(one[by], first))
  const childrenObj = category?.children?.find((one) => same(one[by], second))
  return category && childrenObj ? { ...category, childrenObj } : null
}

/** "一般类/百货商店" */
export const categoryText = (mcc: EntryForm['mcc']): string =>
  [mcc?.name, mcc?.childrenObj.name].filter(Boolean).join('/')

/** An application that was filed, to be read or changed. */
export function lakalaForm(
  { name, phone, settlement = {}, attachFile = {}, bizContent }: Partial<LakalaEntry>,
  { areas, bankAreas, categories }: EntryLists,
): EntryForm {
  // Missing and empty codes are dropped, so a record without a region gives [] and not a list of
  // blanks.
  const chosen = (...codes: (string | undefined)[]) => codes.flatMap((code) => code || [])
  // From the widest area to the narrowest: namesOf descends the tree in this order, and entryOf
  // takes the codes apart by the same positions.
  const cityIds = chosen(settlement.provCode, settlement.areaCode, settlement.countryCode)
  const cardIds = chosen(settlement.province, settlement.city)
  // Later spreads win over emptyForm, and the step is back at 0. The licence agreement pictures
  // come as one text, from agreeProtocol where networkXy is empty: "a,b" becomes ["a", "b"], while
  // '' splits into [''] and needs the filter to end as [].
  return {
    ...emptyForm(),
    name: name ?? '',
    phone: phone ?? '',
    ...taken(details, settlement),
    ...taken(licence, settlement),
    ...taken(shopPictures, attachFile),
    fileInfo: taken(cardSides, attachFile),
    haveLicenseNo: same(settlement.haveLicenseNo, PRIVATE) ? PRIVATE : COMPANY,
    mcc: categoryOf(categories, readJson<Loose[]>(bizContent?.mcc, [])),
    cityIds,
    cityAddress: namesOf(areas, cityIds).join(''),
    zhiPicUrls: (attachFile.networkXy || attachFile.agreeProtocol || '').split(',').filter(Boolean),
    bankAcctType: same(settlement.bankAcctType, 2) ? 2 : 1,
    cardIds,
    cardAddress: namesOf(bankAreas, cardIds),
    bankPic: attachFile.bankPic ?? '',
  }
}

/** The application as it is filed. A private person goes by the name on his identity card. */
export function entryOf(form: EntryForm): LakalaEntry {
  // Spreading false adds nothing, so without a licence the licence fields and shop pictures are
  // absent from the record rather than blank. merchantName and cardNo must stay below the spread
  // of details, which would otherwise put the raw form values back.
  const isCompany = form.haveLicenseNo === COMPANY
  const [provCode, areaCode, countryCode] = form.cityIds
  const [province, city] = form.cardIds
  return {
    name: form.name,
    phone: form.phone,
    settlement: {
      ...taken(details, form),
      merchantName: isCompany ? form.merchantName : form.legalCertName,
      cardNo: withoutBlanks(form.cardNo),
      haveLicenseNo: form.haveLicenseNo,
      bankAcctType: form.bankAcctType,
      provCode,
      areaCode,
      countryCode,
      province,
      city,
      ...(isCompany && taken(licence, form)),
    },
    attachFile: {
      ...form.fileInfo,
      bankPic: form.bankPic,
      networkXy: form.zhiPicUrls.join(),
      ...(isCompany && taken(shopPictures, form)),
    },
    bizContent: { mcc: JSON.stringify([form.mcc?.code, form.mcc?.childrenObj.code]) },
  }
}

/**
 * An unknown province and one without children both give an empty list, which hasBankArea reads as
 * "no city needed".
 */
export const bankCities = (bankAreas: CodedName[], province: string | undefined): CodedName[] =>
  bankAreas.find(({ code }) => same(code, province))?.children ?? []

/** Some provinces have no cities: then the province is enough. */
export const hasBankArea = ({ cardIds }: EntryForm, bankAreas: CodedName[]): boolean =>
  !!cardIds[0] && (!!cardIds[1] || !bankCities(bankAreas, cardIds[0]).length)

/**
 * A pair holds what must be there and the message for when it is not. Being empty is asked before
 * being well formed, so that a blank phone gets the plainer message.
 */
const contactChecks = (form: EntryForm): Check[] => [
  [form.name, '姓名不能为空'],
  [form.phone, '联系人手机号不能为空'],
  [isMobile(form.phone), '请填写正确的联系人手机号'],
  [form.email, '邮箱不能为空'],
]

/**
 * The licence checks are spliced in before the last one, for a company only. They are a const
 * declared further down, which works because this function first runs after the module has loaded.
 */
const merchantChecks = (form: EntryForm): Check[] => [
  [form.mcc, '请选择商户类型'],
  [form.cityAddress, '请选择经营地区'],
  [form.address, '请填写详细地址'],
  [form.address.length >= 6, '详细地址要求6-200字符之间'],
  [form.lat, '请选择经营坐标'],
  [form.fileInfo.legalPersonidPositivePic, '请上传身份证人像面'],
  [form.fileInfo.legalPersonidOppositePic, '请上传身份证国徽面'],
  [form.legalCertName, '姓名不能为空'],
  [form.legalCertId, '身份证号不能为空'],
  [form.legalCertIdExpires, '身份证有效期不能为空'],
  ...(form.haveLicenseNo === COMPANY ? licenceChecks(form) : []),
  [form.zhiPicUrls.length, '开户许可协议不能为空'],
]

/**
 * These cover just the fields that entryOf leaves out for a private person, along with
 * merchantName, which is then replaced by the name on the card.
 */
const licenceChecks = (form: EntryForm): Check[] => [
  [form.merchantName, '请填写注册名称'],
  [form.licensePic, '营业执照不能为空'],
  [form.socialCreditCode, '统一社会信用码不能为空'],
  [form.legalPerson, '营业执照法人不能为空'],
  [form.socialCreditCodeExpires, '营业执照到期时间不能为空'],
  [form.businessScope, '经营范围不能为空'],
  [form.checkStandImg, '收银台照片不能为空'],
  [form.merchantPhoto, '商户门头照不能为空'],
  [form.shopInner, '商铺内部照片不能为空'],
]

/**
 * The area is tested through hasBankArea and not by counting cardIds, since one code is enough for
 * a province without cities.
 */
const accountChecks = (form: EntryForm, bankAreas: CodedName[]): Check[] => [
  [hasBankArea(form, bankAreas), '请选择银行卡所在地区'],
  [form.bankPic, '请上传银行卡照片'],
  [form.bankName, '请选择开户行'],
  [form.cardNo, '请填写银行卡号'],
  [form.cardName, '请输入户主名称'],
  [form.legalMp, '请填写银行卡预留手机号'],
]

/** What the step on view still lacks. */
export function stepProblem(form: EntryForm, { bankAreas }: EntryLists): string | undefined {
  // The order of this list is the order of the steps: 0 contact, 1 merchant, 2 account. The step
  // must stay within 0 to 2; at 3 there would be no function to call. Just accountChecks uses the
  // second argument.
  const checks = [contactChecks, merchantChecks, accountChecks][form.step]!
  return firstProblem(checks(form, bankAreas))
}
