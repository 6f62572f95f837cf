import { isOn, same } from '@/rules/loose'
import { listOf, oneOf, readFields, readRecord, text } from '../../fields'
import { area, dateText, type Call } from '../../platform'
import { refuse } from '../../table'
import { findMaterial, isSuperAdmin, listed, mayEdit } from '../../steps/material/library'
import { materialCategories, materials } from '../../tables/material/materials'
import { spreadOf } from '../../steps/material/spread'
import { MATERIAL } from '../../steps/material/subjects'
import { isStaff } from '../../tables/member/staff'

/** What is written in the app; the other kinds come from the tenant's office. */
const WRITTEN = ['native_content', 'hair_circle', 'marketing_script', 'brochure'] as const

const readMaterial = (call: Call) => {
  const sent = readFields(call, {
    rootCode: oneOf(WRITTEN, '暂不支持发布该类型的素材'),
    title: text('', 100),
    pic: text('', 1000),
    brief: text('', 20_000),
    text: text('', 200_000),
  })
  const isPost = sent.rootCode === 'hair_circle'
  if (!isPost && !sent.title) refuse('请输入标题')
  if (!sent.brief && !sent.text) refuse('请输入内容')
  const params = readRecord(call.data.params ?? {}, {
    source: text(),
    shareText: text(),
    imageList: listOf({ url: text('请上传图片', 1000) }),
  })
  return { ...sent, params }
}

/** Of the fields that were read, those that were sent. */
const among = (sent: object | undefined, fields: object) =>
  Object.fromEntries(Object.entries(fields).filter(([name]) => name in (sent ?? {})))

/** The library of those who share: they see every kind, write some, and see what came of it. */
export default area(({ get, post, once, createOnce }) => {
  get('/manage/v3/material/category', ({ rows, text: sent }) =>
    rows(materialCategories).filter(
      ({ rootCode }) => !sent('rootCode') || rootCode === sent('rootCode'),
    ),
  )

  get('/manage/v3/material/page', (call) => call.staff && listed(call))

  const own = (call: Call) => {
    const material = findMaterial(call)
    return mayEdit(call, material) ? material : refuse('只能修改自己发布的素材')
  }

  createOnce('/api/v3/material/save', (call) => {
    const { user, rows, data, now, newId } = call
    if (!isStaff(call)) refuse('您没有发布素材的权限')
    const { params, ...sent } = readMaterial(call)
    if (data.code) {
      const material = own(call)
      // What its writer doesn't send, a title or a linked product, stays.
      return void Object.assign(material, among(data, sent), {
        params: { ...material.params, ...among(data.params, params) },
      })
    }
    const id = newId()
    rows(materials).push({
      ...sent,
      params,
      id,
      libraryId: id,
      code: `sc${id}`,
      uid: user.id,
      categoryId: rows(materialCategories).find(({ rootCode }) => rootCode === sent.rootCode)!
        .id as number,
      createDate: dateText(now),
    })
  })

  once('/api/v3/material/topping', (call) => {
    if (!isSuperAdmin(call)) refuse('您没有置顶素材的权限')
    const material = findMaterial(call)
    material.isTopping = isOn(material.isTopping) ? 0 : 1
  })

  once('/api/v3/material/delete', (call) => {
    const material = own(call)
    const all = call.rows(materials)
    all.splice(all.indexOf(material), 1)
  })

  /** The caller's last forward of a material: what he sends now goes on from there. */
  get('/manage/v3/material/statics/valid/share', (call) => {
    const { id } = call.staff
    const { forwards } = spreadOf(call, { type: MATERIAL, bindId: call.text('bindId') })
    return forwards.findLast(({ uid }) => same(uid, id))?.code
  })

  /** A link that opens the app from anywhere, with values for its page. */
  post('/api/v3/getAppletUrl', (call) => {
    const { request } = call
    const { sysParameterVos: sent } = readFields(call, {
      sysParameterVos: listOf({ param: text(), value: text() }),
    })
    const values = new URLSearchParams(
      sent.filter(({ value }) => value).map(({ param, value }) => [param, value]),
    )
    const query = call.text('query') || String(values)
    const origin = new URL(request.url).origin
    return `${origin}/#/${call.text('path')}${query && `?${query}`}`
  })
})
