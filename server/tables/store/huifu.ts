/*
 * Keeps the stores' applications at Huifu and describes the examinations that they pass through.
 * Each examination names the part of the application it judges, the field its verdict stands in
 * and the values that field takes, so `stands`, `examineAgain` and `outcomeOf` work for all of
 * them without knowing any by name, except that `outcomeOf` leaves Alipay out. Verdicts lie among
 * the merchant's own data, and the lists of field names keep the two apart.
 */
import type { HuifuRecord, MerchantIndustry } from '@/records/huifu'
import { same } from '@/rules/loose'
import { OUTSIDE, table } from '../../table'

/** A store's application at Huifu, and the channel that comes of it. */
export interface HuifuApplication extends HuifuRecord {
  settlementId: number
  merchantId: number
}

const trades: Record<string, Record<string, string[]>> = {
  线下零售: {
    食品生鲜: ['茶叶', '粮油副食', '水果生鲜'],
    日用百货: ['便利店', '超市', '礼品文创'],
    家居家装: ['家居用品', '包装材料'],
  },
  餐饮美食: { 餐饮: ['正餐', '快餐', '茶馆'], 烘焙: ['面包糕点'] },
  生活服务: { 个人护理: ['养生理疗', '美容美发'], 教育培训: ['职业培训', '兴趣培训'] },
  生产制造: { 包装印刷: ['纸品包装', '智能标签'] },
}
/**
 * Ids are given in the order of writing: the first trade gets 15101 and the fifth 15105, which the
 * application below uses. A trade inserted earlier shifts all later ids, so add new ones at the
 * end.
 */
let lastTrade = 15100
export const merchantIndustries: MerchantIndustry[] = Object.entries(trades).map(
  ([title, groups]) => ({
    title,
    children: Object.entries(groups).map(([title, names]) => ({
      title,
      children: names.map((title) => ({ title, clsId: ++lastTrade })),
    })),
  }),
)

const licence = (name: string) => `${OUTSIDE}/static/licence/${name}.png`
/**
 * The pictures are those of store 11: '' gives 11.png and '_2' gives 11_2.png.
 */
const shop = (view: string) => `${OUTSIDE}/static/store/11${view}.png`

/** That of 周启明: all is well but for its pictures. */
export const huifuApplications = table<HuifuApplication>('huifuApplications', () => [
  {
    settlementId: 8501,
    merchantId: 11,
    merchantPicList: [
      { fileType: '01', uri: licence('Morvane云平台科技有限公司') },
      { fileType: '02', uri: licence('身份证人像面') },
      { fileType: '03', uri: licence('身份证国徽面') },
      { fileType: '04', uri: shop('') },
      { fileType: '04', uri: shop('_2') },
      { fileType: '04', uri: shop('_3') },
      { fileType: '05', uri: licence('银行卡') },
    ].map((picture, index) => ({ id: 85011 + index, ...picture })),
    merchantResident: {
      provinceCode: '330000',
      cityCode: '330100',
      districtCode: '330108',
      addValueList: JSON.stringify({
        wx_lite: { appid: 'wx7c1e5a09b2d84f63' },
        wx_scan: '',
        alipay_qr: '',
      }),
      clsId: 15105,
      merType: '3',
      modelType: 1,
      wxRequestParams: '',
      wxStat: 'S',
      alipayStat: 'S',
    },
    merchantSettlement: {
      id: 8501,
      licenseCode: '91330108MA2H0011X1',
      usrPhone: '13800000002',
      contName: '周启明',
      contPhone: '13800000002',
      customerEmail: 'shop11@morvane.test',
      entryMerType: 1,
      merName: 'Morvane云平台科技有限公司',
      merShortName: '旗舰店',
      merStartValidDate: '20200105',
      merValidDate: '20991231',
      regAddr: '浙江省杭州市滨江区江南大道 1088 号',
      custAddr: '浙江省杭州市滨江区江南大道 1088 号',
      custTel: '13800000002',
      legalName: '周启明',
      legalIdno: '330106198511230016',
      legalMp: '13800000002',
      legalStartCertIdExpires: '20180612',
      legalIdExpires: '20380612',
      legalType: 0,
      provCode: '0033',
      areaCode: '3301',
      bankAcctType: 2,
      bankCode: '03080000',
      cardIdMask: '6225880066668888',
      cardName: '周启明',
      settleStatus: '1',
      picStatus: 'R',
      picAuditDesc: '门头照片看不清店名，请重新拍摄',
      accountStatus: '1',
    },
  },
])

/** One of the examinations that an application goes through, each at its own desk. */
export interface Examination {
  title: string
  /**
   * Gives the part of the application itself, not a copy: `examineAgain` writes through it.
   */
  of: (application: HuifuRecord) => Record<string, unknown>
  /**
   * The name of the field that holds the verdict; the next three are the values it can have.
   */
  state: string
  waits: string
  passed: string
  failed: string
  /** Where the reason of a refusal stands, and what it is here. */
  reason?: string
  says: string
  /** What is looked at: once it changes it is looked at again. */
  subject: (application: HuifuRecord) => unknown
}

/**
 * The cast only loosens the type, so that fields can be reached by name; it is still the same
 * object.
 */
const settlementOf = ({ merchantSettlement }: HuifuRecord) =>
  merchantSettlement as Record<string, unknown>
const residentOf = ({ merchantResident }: HuifuRecord) =>
  merchantResident as Record<string, unknown>

/**
 * These fields belong to the examination of the account and are left out of that of the merchant,
 * so a new card number concerns the former alone.
 */
const account = ['bankAcctType', 'bankCode', 'cardIdMask', 'cardName', 'provCode', 'areaCode']
/**
 * Verdicts must stay out of what is looked at, or writing one would itself count as a change. A
 * new verdict field has to be added here, or to `entryVerdicts` if it stands in the resident part.
 */
const verdicts = ['settleStatus', 'picStatus', 'picAuditDesc', 'accountStatus', 'errorMsg']
const entryVerdicts = ['wxStat', 'wxMessage', 'alipayStat']

/** What a record says in the fields that are meant; 1 and "1" are the same. */
const told = (record: Record<string, unknown>, isMeant: (name: string) => boolean) =>
  Object.entries(record)
    .filter(([name, value]) => isMeant(name) && value !== '' && value != null)
    .map(([name, value]) => `${name} ${String(value)}`)
    .toSorted()
/**
 * Both entries, WeChat and Alipay, look at the same data. A `clsId` of 15105 reads "clsId 15105",
 * while an empty `wxRequestParams` is skipped, so blank and missing are alike; sorting makes the
 * order of the fields irrelevant.
 */
const entered = (application: HuifuRecord) =>
  told(residentOf(application), (name) => !entryVerdicts.includes(name))

export const examinations: Examination[] = [
  {
    title: '商户信息',
    of: settlementOf,
    state: 'settleStatus',
    waits: '0',
    passed: '1',
    failed: '2',
    reason: 'errorMsg',
    says: '商户名称与营业执照不一致',
    // Takes whatever the two lists do not name, so a field that is new to the settlement part
    // falls under this examination by itself.
    subject: (application) =>
      told(settlementOf(application), (name) => ![...account, ...verdicts].includes(name)),
  },
  {
    title: '图片',
    of: settlementOf,
    state: 'picStatus',
    waits: 'I',
    passed: 'P',
    failed: 'R',
    reason: 'picAuditDesc',
    says: '门头照片看不清店名，请重新拍摄',
    // The id is left out: a picture saved under another id with the same type and address reads as
    // unchanged.
    subject: ({ merchantPicList }) => merchantPicList.map(({ fileType, uri }) => [fileType, uri]),
  },
  {
    title: '结算账户',
    of: settlementOf,
    state: 'accountStatus',
    waits: '0',
    passed: '1',
    failed: '2',
    reason: 'errorMsg',
    says: '持卡人与银行卡号不一致',
    subject: (application) => told(settlementOf(application), (name) => account.includes(name)),
  },
  {
    title: '微信入驻',
    of: residentOf,
    state: 'wxStat',
    waits: 'I',
    passed: 'S',
    failed: 'F',
    reason: 'wxMessage',
    says: '微信小程序appid与商户主体不一致',
    subject: entered,
  },
  {
    title: '支付宝入驻',
    of: residentOf,
    state: 'alipayStat',
    waits: 'I',
    passed: 'S',
    failed: 'F',
    says: '',
    subject: entered,
  },
]

/**
 * Compared with `same`, as a verdict may be kept as a number while the values here are text.
 */
export const stands = (
  application: HuifuRecord,
  review: Examination,
  at: 'waits' | 'passed' | 'failed',
) => same(review.of(application)[review.state] as string, review[at])

/**
 * Puts one examination back to waiting, in the application itself; the verdicts of the others
 * stay.
 */
export function examineAgain(application: HuifuRecord, review: Examination): void {
  const record = review.of(application)
  record[review.state] = review.waits
  // Alipay's examination names no field for a reason, so there is nothing to remove.
  if (review.reason) delete record[review.reason]
}

/** How the whole stands: 1 passed, 2 refused, else under review. Alipay holds nobody up. */
export function outcomeOf(application: HuifuRecord): { state: 0 | 1 | 2; reason?: string } {
  const needed = examinations.filter(({ state }) => state !== 'alipayStat')
  const failed = needed.filter((review) => stands(application, review, 'failed'))
  // An examination without a reason field looks up '' and finds nothing; such gaps are filtered
  // out below.
  const reasons = failed.map(({ of, reason = '' }) => of(application)[reason])
  // One refusal decides, even while others still wait. Merchant and account share `errorMsg`, so
  // when both fail the Set keeps its text from appearing twice. The application above comes out as
  // 2 with the reason of its pictures.
  if (failed.length) return { state: 2, reason: [...new Set(reasons)].filter(Boolean).join('；') }
  return { state: needed.every((review) => stands(application, review, 'passed')) ? 1 : 0 }
}
