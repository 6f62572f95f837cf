/*
 * Keeps one company record per user and takes it through review. Submitting sets the status to 1,
 * and the first role pushed below turns that into 2 or 3. Special certificates run beside this:
 * saving them notes which kinds are new or changed, and the second role clears these notes or
 * drops the certificates. Both roles read the same rows that the routes write.
 */
import type { Certificate } from '@/records/company'
import { isOn, same } from '@/rules/loose'
import { listOf, readFields, text } from '../../fields'
import { area, type Call } from '../../platform'
import { refuse } from '../../table'
import { acting } from '../../tables/member/staff'
import { companies, enterpriseTypes, type KeptCompany } from '../../tables/account/companies'

const REVIEW = 1
const FIELDS = [
  'title',
  'licenseNumber',
  'license',
  'drugLicense',
  'foodLicense',
  'enterpriseType',
  'areaCode',
  'address',
  'nickName',
  'phone',
] as const

/** The caller's own company; the papers of others open by no id. */
function ownCompany({ rows, visitor, data }: Call): KeptCompany | undefined {
  // A guess at another company's id finds nothing, since the id is looked for among the caller's
  // rows alone.
  const own = rows(companies).filter(({ uid }) => uid === visitor?.id)
  return data.companyId ? own.find(({ id }) => same(id, data.companyId)) : own[0]
}

function submit(call: Call): void {
  const { text, user, newId, rows } = call
  const known = rows(companies).find(({ uid }) => uid === user.id)
  // Just a pending record is locked. One that was approved or refused may be sent again, which
  // puts it back under review.
  if (known?.status === REVIEW) refuse('正在审核中，请耐心等待')
  if (!text('title') || !text('license')) refuse('请填写完整的企业信息')
  const company = known ?? { id: newId(), uid: user.id, title: '', status: REVIEW }
  // Written only after the checks above, so a refused request leaves the stored record as it was.
  for (const field of FIELDS) company[field] = text(field)
  company.status = REVIEW
  if (!known) rows(companies).push(company)
}

export default area(({ get, post, once, platform }) => {
  get('/api/dict/list', ({ rows, data }) =>
    data.dictType === 'ENTERPRISE_TYPE' ? rows(enterpriseTypes) : [],
  )
  get('/api/morvaneCompany/info', (call) => {
    // The empty record lets a caller without a company be destructured; uid is then undefined and
    // the answer is null.
    const { uid, ...company } = ownCompany(call) ?? {}
    return uid ? company : null
  })
  once('/api/morvaneCompany/submit', submit)
  once('/api/morvaneCompany', submit)

  /** Only who sees to the whole business introduces it. */
  post('/manage/company/update', (call) => {
    const company = call.own(companies).find(({ id }) => same(id, call.data.id))
    if (!isOn(acting(call).superAdmin) || !company) return refuse('您没有修改公司简介的权限')
    company.brief = call.text('brief').slice(0, 2000)
  })

  get('/manage/company/info', (call) => {
    const { id, storageList } = ownCompany(call) ?? {}
    return id ? { id, storageList } : null
  })
  /** Certificates are kept by their kind: what the page doesn't send stays. */
  post('/manage/v3/company/special/qualifications', (call) => {
    const company = call.rows(companies).find(({ uid }) => uid === call.staff.id)
    if (!company) refuse('请先完成企业认证')
    const former = company!.storageList ?? []
    const certificate = { imgType: text('请选择资质类型'), imgUri: text('请上传资质图片') }
    const { storageList: sent } = readFields(call, { storageList: listOf(certificate) })
    // A certificate counts as known when both kind and picture match, so sending an unchanged one
    // again asks for no new review.
    const isKnown = ({ imgType, imgUri }: Certificate) =>
      former.some((one) => one.imgType === imgType && one.imgUri === imgUri)
    const isSent = (type: string) => sent.some(({ imgType }) => imgType === type)
    // Kinds that were sent replace the stored ones: with A and B stored, sending B and C leaves
    // the old A and the new B and C. This builds a new array, so former still holds the old state
    // for isKnown below.
    company!.storageList = [...former.filter(({ imgType }) => !isSent(imgType)), ...sent]
    const anew = sent.filter((one) => !isKnown(one)).map(({ imgType }) => imgType)
    // Holds kinds, not certificates. The set keeps a kind that is already waiting from being
    // listed twice.
    company!.unreviewed = [...new Set([...(company!.unreviewed ?? []), ...anew])]
  })

  platform.roles.push({
    title: '企业认证审核',
    rows: ({ rows }) =>
      rows(companies)
        .filter(({ status }) => status === REVIEW)
        .map((company) => ({
          text: `企业认证：${company.title}`,
          steps: {
            通过: () => void (company.status = 2),
            拒绝: () => void (company.status = 3),
          },
        })),
  })

  platform.roles.push({
    title: '平台：审核特殊资质',
    rows: ({ rows }) =>
      rows(companies)
        .filter(({ unreviewed }) => unreviewed?.length)
        .map((company) => ({
          text: `${company.title}的${company.unreviewed!.length}份资质`,
          steps: {
            通过: () => void (company.unreviewed = []),
            // What was refused is asked for again.
            不通过: () => {
              // Taken out before the list is emptied below, as the filter needs the refused kinds.
              // Certificates of other kinds stay.
              const { storageList, unreviewed = [] } = company
              company.storageList = storageList?.filter(
                ({ imgType }) => !unreviewed.includes(imgType),
              )
              company.unreviewed = []
            },
          },
        })),
  })
})
