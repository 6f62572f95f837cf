/*
 * Takes a store's application for payments through Huifu and passes it through several
 * examinations. The create route finds the kept application or begins one, writes the sent values
 * into it, and compares the subject of every examination before and after, so that those concerned
 * start again. The role at the end lists the examinations that wait, and its steps write the
 * outcome into the application. The info and auditStatus routes read that same row, which is how
 * the merchant learns the result.
 */
import type { HuifuRecord, MerchantPicture } from '@/records/huifu'
import type { Loose } from '@/records/loose'
import { readJson, same } from '@/rules/loose'
import { mobile, readFields, readRecord, readSent, text, type Field } from '../../fields'
import { sentRecords } from '../../lines'
import { area, type Call } from '../../platform'
import { refuse } from '../../table'
import {
  huifuApplications,
  merchantIndustries,
  examineAgain,
  examinations,
  stands,
  type HuifuApplication,
} from '../../tables/store/huifu'
import { firstKept, keeps } from '../../steps/store/signing'
import { stores } from '../../tables/store/stores'

/** An application that the caller may see; that of his first store where he names none. */
function applicationOf(call: Call, id: unknown): HuifuApplication | undefined {
  const { rows, user } = call
  // Without any store this is undefined, and a call without an id then finds no application.
  const first = firstKept(call, user)?.id
  // An id that belongs to a store the caller doesn't keep finds nothing; it does not fall back on
  // his first store.
  return rows(huifuApplications).find(({ settlementId, merchantId }) =>
    id ? same(settlementId, id as string) && keeps(call, user, merchantId) : merchantId === first,
  )
}

/** A number in a table: it stays one. */
const code =
  (message = ''): Field<Loose> =>
  (value) =>
    typeof value === 'number' ? value : text(message)(value)

/**
 * These two tables list what create copies into an application.
 */
const residentFields = {
  provinceCode: text(),
  cityCode: text(),
  districtCode: text(),
  addValueList: text('', 2000),
  clsId: code(),
  merType: text(),
  modelType: code(),
  wxRequestParams: text(),
}
const settlementFields = {
  licenseCode: text('请填写营业执照编码'),
  usrPhone: text('请填写注册手机号'),
  contName: text('请填写联系人姓名'),
  contPhone: text('请填写联系人手机号码'),
  customerEmail: text('请填写电子邮箱'),
  entryMerType: code(),
  merName: text('请填写商户名称'),
  merShortName: text('请填写商户简称'),
  merStartValidDate: text(),
  merValidDate: text(),
  regAddr: text('请填写注册地址'),
  custAddr: text('请填写经营地址'),
  custTel: text('请填写商户电话'),
  legalName: text('请填写法人姓名'),
  legalIdno: text('请填写证件号码'),
  legalMp: text('请填写法人手机号'),
  legalStartCertIdExpires: text(),
  legalIdExpires: text(),
  legalType: code(),
  provCode: text(),
  areaCode: text(),
  bankAcctType: code('请选择结算账号类型'),
  bankCode: text('请选择结算银行'),
  cardIdMask: text('请输入银行卡号'),
  cardName: text('请输入卡开户姓名'),
}

/** Taking payments through Huifu: its application and the examinations at its desks. */
export default area(({ get, post, platform }) => {
  get('/api/v3/merchant/settlement/industryList', () => merchantIndustries)

  get('/api/v3/merchant/settlement/info', (call) => {
    // Having no store is refused, while a store that hasn't applied yet simply answers undefined.
    if (!firstKept(call, call.user)) refuse('您没有管理的门店')
    return applicationOf(call, call.data.id)
  })

  get('/api/v3/merchant/settlement/auditStatus', (call) => {
    // Before the first application both values are undefined instead of the call failing.
    const { picStatus, picAuditDesc } = applicationOf(call, call.data.id)?.merchantSettlement ?? {}
    return { picStatus, picAuditDesc }
  })

  post('/api/v3/merchant/settlement/create', (call) => {
    const sent = call.data as Partial<HuifuRecord>
    const resident = readJson<Record<string, unknown>>(sent.merchantResident, {})
    const settlement = readJson<Record<string, unknown>>(sent.merchantSettlement, {})
    const pictures = sentRecords<MerchantPicture>(sent.merchantPicList)
    // An application whose answer was lost comes again without an id: a store has one.
    const known = applicationOf(call, settlement.id)
    if (settlement.id && !known) refuse('该认证信息不存在')
    // The snapshot has to be text taken now: the assignments below change the kept row in place,
    // and a mere reference would later be compared with itself.
    const former = known && JSON.stringify(known)
    const application = known ?? begun(call, settlement, pictures)

    Object.assign(application.merchantResident, readSent(resident, residentFields))
    Object.assign(application.merchantSettlement, readSent(settlement, settlementFields))
    // No pictures sent means the kept ones stay. Otherwise the list is replaced, and ids are
    // reused by position: three pictures sent over two kept take the two old ids and one new.
    if (pictures.length)
      application.merchantPicList = pictures.map(({ fileType, uri }, index) => ({
        id: application.merchantPicList[index]?.id ?? call.newId(),
        fileType: text()(fileType),
        // A small business may have no licence.
        uri: text(fileType === '01' ? '' : '请上传图片')(uri),
      }))

    const before = former && (JSON.parse(former) as HuifuRecord)
    // A new application has no former state, so all examinations start. For a known one, a change
    // in what an examination looks at restarts that one and leaves the others' results standing.
    for (const review of examinations) {
      const isChanged =
        !before ||
        JSON.stringify(review.subject(before)) !== JSON.stringify(review.subject(application))
      // Whoever sends the whole anew wants all of it looked at that was refused.
      const isAskedFor = pictures.length > 0 && stands(application, review, 'failed')
      if (isChanged || isAskedFor) examineAgain(application, review)
    }
    // Comes last, so a new application that was refused on the way never reaches the table.
    if (!known) call.rows(huifuApplications).push(application)
    // The merchant can send this back as settlement.id to change the same application.
    return application.settlementId
  })

  /** The merchant who is to be entered agrees by a code that his phone gets. */
  post('/manage/loginSend', (call) => {
    void call.staff
    readFields(call, { phone: mobile(), appCode: text('缺少产品编码') })
  })
  post('/manage/login', (call) => {
    void call.staff
    const { code } = readFields(call, { phone: mobile(), code: text('请输入验证码') })
    if (!/^\d{4,6}$/.test(code)) refuse('验证码错误')
  })

  platform.roles.push({
    title: '汇付：审核支付认证',
    // One entry per waiting examination, so an application with two of them waiting appears twice
    // and each is decided separately.
    rows: ({ rows }) =>
      rows(huifuApplications).flatMap((application) =>
        examinations
          .filter((review) => stands(application, review, 'waits'))
          .map((review) => {
            // state and reason are names of fields in the record that of picks out; passed and
            // failed are the values to write there. This lets one pair of steps serve every
            // examination.
            const { title, of, state, passed, failed, reason, says } = review
            const store = rows(stores).find(({ id }) => id === application.merchantId)
            const record = of(application)
            return {
              text: `${store?.title}的${title}`,
              steps: {
                通过: () => void (record[state] = passed),
                // Where an examination has no field for a reason, the spread adds nothing and only
                // the state is written.
                不通过: () =>
                  void Object.assign(record, {
                    [state]: failed,
                    ...(reason && { [reason]: says }),
                  }),
              },
            }
          }),
      ),
  })
})

/** A new application: it is for the first store of whoever files it. */
function begun(
  call: Call,
  settlement: Record<string, unknown>,
  pictures: Partial<MerchantPicture>[],
): HuifuApplication {
  // Returns the row without storing it; create fills it and pushes it once all is read.
  const store = firstKept(call, call.user) ?? refuse('您没有管理的门店')
  // The values read are dropped here: the call is made for its checks, before a number is taken.
  // create copies the values in afterwards.
  readRecord(settlement, settlementFields)
  if (!pictures.length) refuse('请上传图片')
  // The same number goes into both places, because applicationOf looks for settlementId while the
  // sender names settlement.id.
  const settlementId = call.newId()
  return {
    settlementId,
    merchantId: store.id,
    merchantPicList: [],
    merchantResident: {},
    merchantSettlement: { id: settlementId },
  }
}
