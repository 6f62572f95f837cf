/*
 * Turns a stored certification of a person or a company into a flat form, checks that form, and
 * builds the record to send from it. certificationForm fills the fields from what is known,
 * certificationProblem picks the checks by type, and certificationRecord nests the fields again.
 * The last one needs the known record a second time, since the form carries no ids. Nothing is
 * kept between calls.
 */
import type { Certification } from '@/records/contract'
import { firstProblem, type Check } from '../checks'
import { isMobile } from '../person'
import { paperDate } from './papers'

/** The last day of what never ends. */
export const FOREVER = '2099-12-31'
/**
 * Compared strictly with the form's type, which therefore has to be a number; certificationForm
 * sees to that.
 */
export const PERSON = 1
export const COMPANY = 2

/** The day that a document names; what is no date never ends. What wasn't read stays as it was. */
export const validDay = (text: string | undefined, former: string): string =>
  text === undefined ? former : paperDate(text, FOREVER) || FOREVER

/** A record as far as it is known. */
type Known = Omit<Certification, 'user'> & { user?: Partial<NonNullable<Certification['user']>> }

/**
 * Both types share these fields: the identity card is the person's own, or the legal
 * representative's when a company is certified.
 */
export interface CertificationForm {
  type: number
  frontImg: string
  reverseImg: string
  realName: string
  idNumber: string
  start: string
  end: string
  licenseImg: string
  contacts: string
  contactNumber: string
  cName: string
  cCode: string
  companyAddress: string
  companyStart: string
  companyEnd: string
  business: string
}

/**
 * The satisfies clause makes a field that is added to the form without a name here fail to
 * compile.
 */
export const certificationNames = {
  type: '认证类型',
  frontImg: '身份证人像面',
  reverseImg: '身份证国徽面',
  realName: '真实姓名',
  idNumber: '证件号码',
  start: '证件有效期(始)',
  end: '证件有效期(至)',
  licenseImg: '营业执照',
  contacts: '联系人',
  contactNumber: '联系电话',
  cName: '企业名称',
  cCode: '营业执照注册号',
  companyAddress: '注册地址',
  companyStart: '营业执照开始日期',
  companyEnd: '营业执照结束日期',
  business: '经营范围',
} satisfies Record<keyof CertificationForm, string>

/** What is filled in already; whoever has no record certifies a company. */
export function certificationForm({
  type,
  user = {},
  company = {},
}: Known = {}): CertificationForm {
  // A type of '1' becomes 1, while a missing one becomes NaN and so ends as 2, a company. Null and
  // undefined fields turn into empty text.
  return {
    type: Number(type) === PERSON ? PERSON : COMPANY,
    frontImg: user.frontUri ?? '',
    reverseImg: user.backUri ?? '',
    realName: user.name ?? '',
    idNumber: user.idNumber ?? '',
    start: user.start ?? '',
    end: user.end ?? '',
    licenseImg: company.license ?? '',
    contacts: company.contacts ?? '',
    contactNumber: company.contactNumber ?? '',
    cName: company.title ?? '',
    cCode: company.creditCode ?? '',
    companyAddress: company.address?.address ?? '',
    companyStart: company.start ?? '',
    companyEnd: company.end ?? '',
    business: company.business ?? '',
  }
}

const personChecks = (form: CertificationForm): Check[] => [
  [form.frontImg, '请上传身份证人像面'],
  [form.reverseImg, '请上传身份证国徽面'],
  [form.realName, '请填写真实姓名'],
  [form.start, '请选择证件有效日期'],
  [form.end, '请选择证件失效日期'],
]

/**
 * The contact number stands twice, so that an empty one and a malformed one get different
 * messages. Start and end of the licence share one check: either being empty fails it.
 */
const companyChecks = (form: CertificationForm): Check[] => [
  [form.licenseImg, '请上传营业执照图片'],
  [form.contacts, '请填写企业联系人'],
  [form.contactNumber, '请填写企业联系电话'],
  [isMobile(form.contactNumber), '请填写正确的联系电话'],
  [form.cName, '请填写企业名称'],
  [form.cCode, '请填写统一社会信用代码'],
  [form.companyAddress, '请填写企业注册地址'],
  [form.companyStart && form.companyEnd, '请填写营业执照有效日期'],
  [form.business, '请填写企业经营范围'],
  [form.frontImg, '请上传法人身份证人像面'],
  [form.reverseImg, '请上传法人身份证国徽面'],
  [form.realName, '请填写法人真实姓名'],
  [form.start, '请选择法人证件有效日期'],
  [form.end, '请选择法人证件失效日期'],
]

export const certificationProblem = (form: CertificationForm): string | undefined =>
  firstProblem(form.type === PERSON ? personChecks(form) : companyChecks(form))

/** The record as it is sent; parts that the server has keep their ids. */
export function certificationRecord(form: CertificationForm, known: Known = {}): Certification {
  // Both parts are built whatever the type, so a person's record also carries the company fields
  // as the form holds them, blank or not. Without a known record the ids are undefined.
  return {
    id: known.id,
    type: form.type,
    title: form.type === PERSON ? form.realName : form.cName,
    user: {
      id: known.user?.id,
      frontUri: form.frontImg,
      backUri: form.reverseImg,
      idNumber: form.idNumber,
      idType: 1,
      start: form.start,
      end: form.end,
      name: form.realName,
    },
    company: {
      id: known.company?.id,
      title: form.cName,
      license: form.licenseImg,
      creditCode: form.cCode,
      address: { address: form.companyAddress, location: { lat: 0, lng: 0 } },
      start: form.companyStart,
      end: form.companyEnd,
      business: form.business,
      contacts: form.contacts,
      contactNumber: form.contactNumber,
    },
  } as Certification
}
