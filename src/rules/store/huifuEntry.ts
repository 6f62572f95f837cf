import type { HuifuRecord, MerchantDates, MerchantTexts } from '@/records/huifu'
import type { CodedName } from '@/records/lakala'
import type { Loose } from '@/records/loose'
import { firstProblem, type Check } from '../checks'
import { same } from '../loose'
import { isEmail, isMobile } from '../person'
import { paperDate, taken, withoutBlanks } from './papers'
import { sceneKinds, sceneProblem, scenesIn, sceneText } from './payScenes'

export const COMPANY = 1
export const SMALL = 2
/** Of an account: a company's, or somebody's own. */
export const PRIVATE = 2

export const merchantKinds = Object.entries({
  1: '政府机构',
  2: '国营企业',
  3: '私营企业',
  4: '外资企业',
  5: '个体工商户',
  7: '事业单位',
  8: '小微',
}).map(([value, label]) => ({ value, label }))

/** The form offers these; the others are chosen on a page of their own. */
export const offeredScenes = sceneKinds.slice(0, 3)

const texts: MerchantTexts = {
  licenseCode: '',
  usrPhone: '',
  contName: '',
  contPhone: '',
  customerEmail: '',
  merName: '',
  merShortName: '',
  regAddr: '',
  custAddr: '',
  custTel: '',
  legalName: '',
  legalIdno: '',
  legalMp: '',
  cardName: '',
}
const dates: MerchantDates = {
  merStartValidDate: '',
  merValidDate: '',
  legalStartCertIdExpires: '',
  legalIdExpires: '',
}

/** The kind of each picture, in the order in which they are filed. */
const pictureKinds = {
  licensePic: '01',
  legalPersonidPositivePic: '02',
  legalPersonidOppositePic: '03',
  merPic: '04',
  merPic2: '04',
  merPic3: '04',
  bankUrl: '05',
}
export type PictureSlot = keyof typeof pictureKinds
const slots = Object.keys(pictureKinds) as PictureSlot[]

/** The application as it is filled in. Codes stay as they came until the merchant chooses others. */
export const emptyForm = () => ({
  ...texts,
  ...dates,
  pictures: Object.fromEntries(slots.map((slot) => [slot, ''])) as Record<PictureSlot, string>,
  entryMerType: COMPANY,
  bankAcctType: 1,
  cardIdMask: '',
  bankCode: '',
  /** Province and city of the account. */
  bankArea: [] as string[],
  /** Province, city and district of the business. */
  area: [] as string[],
  clsId: '' as Loose,
  merType: '' as Loose,
  scenes: scenesIn('', offeredScenes),
})
export type HuifuForm = ReturnType<typeof emptyForm>

/** The fields as the form calls them. */
export const entryNames = {
  usrPhone: '注册手机号',
  contName: '联系人姓名',
  contPhone: '联系人手机号码',
  customerEmail: '电子邮箱',
  merShortName: '商户简称',
  licenseCode: '营业执照编码',
  merName: '商户名称',
  custTel: '商户电话',
  merStartValidDate: '商户有效日期(始)',
  merValidDate: '商户有效日期(至)',
  regAddr: '注册地址',
  custAddr: '经营地址',
  legalName: '法人姓名',
  legalIdno: '证件号码',
  legalMp: '法人手机号',
  legalStartCertIdExpires: '证件有效期(始)',
  legalIdExpires: '证件有效期(至)',
  licensePic: '营业执照',
  legalPersonidPositivePic: '身份证人像面',
  legalPersonidOppositePic: '身份证国徽面',
  merPic: '门店照片',
  merPic2: '门店照片',
  merPic3: '门店照片',
  bankUrl: '银行卡',
  entryMerType: '商户类型',
  bankAcctType: '结算账号类型',
  cardIdMask: '银行卡号',
  cardName: '持卡人',
  bankCode: '结算银行',
  bankArea: '开户城市',
  area: '地区',
  clsId: '行业分类',
  merType: '商户种类',
  scenes: '支付渠道配置',
}
/** What is chosen by its code says nothing to people. */
const CODED = ['entryMerType', 'bankAcctType', 'bankCode', 'bankArea', 'area', 'clsId', 'merType']
export const entryText = (_: unknown, field: string): string | undefined =>
  CODED.includes(field) ? '' : undefined

/** What the codes of an application are taken from. */
export interface HuifuLists {
  areas: CodedName[]
  bankAreas: CodedName[]
  industries: CodedName[]
}

/** The codes of a tree's first entries, from the top down. */
const firstCodes = ([first]: CodedName[]): string[] =>
  first ? [first.code, ...firstCodes(first.children ?? [])] : []

/** The codes that lead to an entry of the lowest level. */
export function codesTo(tree: CodedName[], leaf: Loose): string[] {
  for (const { code, children } of tree) {
    if (!children?.length && same(code, leaf)) return [code]
    const below = codesTo(children ?? [], leaf)
    if (below.length) return [code, ...below]
  }
  return []
}

/** The picture that is filed for a slot: the shop has three of one kind. */
function filedPicture(slot: PictureSlot, record?: HuifuRecord) {
  const kind = pictureKinds[slot]
  const place = slots.filter((one) => pictureKinds[one] === kind).indexOf(slot)
  return record?.merchantPicList.filter(({ fileType }) => fileType === kind)[place]
}

const eachDate = (from: Partial<MerchantDates>, change: (date: string) => string) =>
  Object.fromEntries(
    Object.entries(taken(dates, from)).map(([name, date]) => [name, change(date)]),
  ) as unknown as MerchantDates

/** A new application, or one that was filed. */
export function huifuForm(
  record: HuifuRecord | undefined,
  { areas, bankAreas, industries }: HuifuLists,
): HuifuForm {
  const { merchantSettlement: filed = {}, merchantResident: resident = {} } = record ?? {}
  const { provinceCode, cityCode, districtCode = '' } = resident
  return {
    ...taken(texts, filed),
    ...eachDate(filed, (date) => paperDate(date, '')),
    pictures: Object.fromEntries(
      slots.map((slot) => [slot, filedPicture(slot, record)?.uri ?? '']),
    ) as HuifuForm['pictures'],
    entryMerType: same(filed.entryMerType, SMALL) ? SMALL : COMPANY,
    bankAcctType: same(filed.bankAcctType, PRIVATE) ? PRIVATE : 1,
    cardIdMask: filed.cardIdMask ?? '',
    bankCode: filed.bankCode ?? '',
    bankArea: filed.provCode ? [filed.provCode, filed.areaCode ?? ''] : firstCodes(bankAreas),
    area: provinceCode && cityCode ? [provinceCode, cityCode, districtCode] : firstCodes(areas),
    clsId: resident.clsId || (firstCodes(industries).at(-1) ?? ''),
    merType: resident.merType ?? '',
    scenes: scenesIn(resident.addValueList, offeredScenes),
  }
}

/** The application as it is filed; what is known already keeps its ids. */
export function huifuRecord(form: HuifuForm, known?: HuifuRecord): HuifuRecord {
  const [provinceCode, cityCode, districtCode = ''] = form.area
  const [provCode, areaCode] = form.bankArea
  const id = known?.merchantSettlement.id
  return {
    merchantPicList: slots.map((slot) => ({
      fileType: pictureKinds[slot],
      uri: form.pictures[slot],
      id: filedPicture(slot, known)?.id ?? null,
    })),
    merchantResident: {
      provinceCode,
      cityCode,
      districtCode,
      addValueList: sceneText(form.scenes, known?.merchantResident.addValueList),
      clsId: form.clsId,
      merType: form.merType,
      modelType: 1,
      wxRequestParams: '',
    },
    merchantSettlement: {
      ...(id && { id }),
      ...taken(texts, form),
      ...eachDate(form, (date) => date.replaceAll('-', '')),
      entryMerType: form.entryMerType,
      legalType: 0,
      provCode,
      areaCode,
      bankAcctType: form.bankAcctType,
      bankCode: form.bankCode,
      cardIdMask: withoutBlanks(form.cardIdMask),
    },
  }
}

const NO_MOBILE = '请输入正确的手机号码'

const merchantChecks = (form: HuifuForm): Check[] => [
  [form.entryMerType === SMALL || form.pictures.licensePic, '请上传营业执照'],
  [form.usrPhone, '请填写注册手机号'],
  [isMobile(form.usrPhone), NO_MOBILE],
  [form.contName, '请填写联系人姓名'],
  [form.contPhone, '请填写联系人手机号码'],
  [isMobile(form.contPhone), NO_MOBILE],
  [form.customerEmail, '请填写电子邮箱'],
  [isEmail(form.customerEmail), '请输入正确的电子邮箱'],
  [form.merName, '请填写商户名称'],
  [form.merShortName, '请填写商户简称'],
  [form.licenseCode, '请填写营业执照编码'],
  [form.regAddr, '请填写注册地址'],
  [form.custAddr, '请填写经营地址'],
  [form.custTel, '请填写商户电话'],
  [isMobile(form.custTel), NO_MOBILE],
  [form.merStartValidDate, '请选择商户有效日期 (始)'],
  [form.merValidDate, '请选择商户有效日期(至)'],
  [form.pictures.merPic && form.pictures.merPic2 && form.pictures.merPic3, '请上传门店照片'],
]

const personChecks = (form: HuifuForm): Check[] => [
  [form.pictures.legalPersonidPositivePic, '请上传身份证人像面'],
  [form.pictures.legalPersonidOppositePic, '请上传身份证国徽面'],
  [form.legalName, '请填写法人姓名'],
  [form.legalIdno, '请填写证件号码'],
  [form.legalMp, '请填写法人手机号'],
  [isMobile(form.legalMp), NO_MOBILE],
  [form.legalStartCertIdExpires, '请选择证件有效期(始)'],
  [form.legalIdExpires, '请选择证件有效期(至)'],
]

const accountChecks = (form: HuifuForm): Check[] => [
  [form.pictures.bankUrl, '请上传银行卡'],
  [form.cardIdMask, '请输入银行卡号'],
  [form.bankAcctType, '请选择结算账号类型'],
  [form.cardName, '请输入卡开户姓名'],
  [form.bankCode, '请选择结算银行'],
]

const checks = [merchantChecks, personChecks, accountChecks]

/** What a step still lacks; the last one is checked when all is sent. */
export function stepProblem(form: HuifuForm, step: number): string | undefined {
  if (step === checks.length) return form.merType ? sceneProblem(form.scenes) : '请选择商户种类'
  return firstProblem(checks[step]!(form))
}
