/*
 * Serves merchants who want to join: lookups for their form, the application itself, and answers
 * to custom forms. The reading and the sending route both find the caller's application by user id
 * in the occupations table. Sending sets state 0, which puts the row in the review role's list;
 * from there it is approved, or rejected with state 2 and a message. A rejected merchant sends
 * again into the same row, while state 1 ends resubmission.
 */
import { readJson, same } from '@/rules/loose'
import type { Role } from '../../backstage'
import { listOf, readFields, readRecord, text } from '../../fields'
import { brief, sentValues } from '../../lines'
import { area, dateText, type Call } from '../../platform'
import { refuse } from '../../table'
import { applicationRecord, approve } from '../../steps/store/entry'
import { formAnswers } from '../../tables/store/formAnswers'
import { industries } from '../../tables/store/industries'
import { occupations, type KeptApplication } from '../../tables/store/occupations'

/** Companies as the business registry names them. */
const registry = [
  '杭州青屿茶业有限公司',
  '杭州青屿供应链管理有限公司',
  '杭州半夏健康管理有限公司',
  '上海云朵礼造文化创意有限公司',
  '南京山禾田农业科技有限公司',
  '宁波晨屿家居用品有限公司',
  '宁波晨屿印务有限公司',
  '东莞禾木包装制造有限公司',
  '深圳微芯智能标签有限公司',
  '苏州纸上山川包装有限公司',
  '晴川文化有限公司',
]

/**
 * The last row wins where a user has several.
 */
const ownApplication = ({ rows, visitor }: Call): KeptApplication | undefined =>
  rows(occupations).findLast(({ uid }) => uid === visitor?.id)

/** What the merchant says of himself; the rest is the platform's to know. */
const MISSING = '请上传LOGO并填写品牌/店铺名称'
const fields = {
  logo: text(MISSING),
  title: text(MISSING, 60),
  fullName: text('', 100),
  name: text('', 30),
  phone: text('', 30),
  parentCode: text('', 60),
  parentUid: text('', 30),
}
const place = {
  areaDetail: text('', 100),
  province: text('', 20),
  city: text('', 20),
  district: text('', 20),
  address: text('', 200),
}
const id = (value: unknown) => sentValues(brief([value]))[0]
const answer = {
  // An absent or non-numeric id becomes 0: '12' gives 12, 'x' gives NaN and so 0.
  fieldId: (value: unknown) => Number(value) || 0,
  fieldName: text(),
  fieldValue: text('', 5000),
}

/** Merchants who want to join. */
export default area(({ get, once, platform }) => {
  get('/manage/company/industry', () => industries)

  get('/api/v3/enterprise/business/information/list', ({ text }) => {
    // A blank query has to answer an empty list, because every title includes the empty string and
    // the whole registry would come back.
    const words = text('query').trim()
    return words
      ? registry.filter((title) => title.includes(words)).map((title) => ({ title }))
      : []
  })

  get('/api/v3/morvane/merchant/occupation', (call) => {
    const application = ownApplication(call)
    return application && applicationRecord(application)
  })

  once('/api/v3/morvane/merchant/occupation', (call) => {
    const { user, rows, data, newId } = call
    const known = ownApplication(call)
    // A sent id must be that of the caller's own application; without an id the known one is used,
    // or a new one begun.
    if (data.id && !same(known?.id, data.id)) refuse('入驻申请不存在')
    if (same(known?.state, 1)) refuse('您的入驻申请已通过，无需重复提交')
    const sent = readFields(call, fields)
    const address = readJson<Record<string, unknown>>(data.address, {})
    const { lat, lng } = readJson<Record<string, unknown>>(address.location, {})
    const application = known ?? { id: newId(), uid: user.id }
    // Writes into the kept row, so its id and uid survive a resubmission. The location is kept
    // when both parts are non-zero numbers: '30.2' and '120.1' pass, a missing lng is NaN and
    // drops the pair. Clearing errMsg removes the reason of an earlier rejection.
    Object.assign(application, sent, {
      industryId: call.number('industryId') || undefined,
      address: {
        ...readRecord(address, place),
        location: Number(lat) && Number(lng) ? { lat: Number(lat), lng: Number(lng) } : undefined,
      },
      state: 0,
      errMsg: undefined,
    })
    if (!known) rows(occupations).push(application)
  })

  once('/api/v3/custom/form/submit', (call) => {
    const { rows, newId, visitor, now } = call
    const sent = readFields(call, {
      formId: text('请填写表单'),
      valueList: listOf(answer, '请填写表单'),
      libraryId: id,
      belongUid: id,
    })
    rows(formAnswers).push({ id: newId(), uid: visitor?.id, ...sent, createDate: dateText(now) })
  })

  // reviewRole is a const declared below, so this callback must not run before the module has been
  // evaluated.
  platform.roles.push(reviewRole)
})

const reviewRole: Role = {
  title: '平台：审核商家入驻',
  rows: (platform) =>
    platform
      .rows(occupations)
      .filter(({ state }) => same(state, 0))
      .map((application) => ({
        text: `${application.title}，${application.name || '未留联系人'} ${application.phone ?? ''}`,
        steps: {
          通过: () => approve(platform, application),
          // The message goes to the same row that the merchant's next submission clears.
          驳回: () =>
            void Object.assign(application, {
              state: 2,
              errMsg: '填写的信息与工商登记不一致，请核对后重新提交',
            }),
        },
      })),
}
