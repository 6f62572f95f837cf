import { same } from '@/rules/loose'
import { area, dateText, type Call } from '../../platform'
import { refuse } from '../../table'
import { behaviours, recorded } from '../../tables/material/behaviour'
import {
  authorOf,
  materialCategories,
  materials,
  type FiledMaterial,
} from '../../tables/material/materials'
import { spreadOf } from '../../tables/material/spread'
import { formAnswers } from '../../tables/store/formAnswers'

const MATERIAL = 8
const COLLECT = 2
const LIKE = 3

/** Whoever isn't signed in likes something as the one whose token he sends. */
const likerOf = ({ visitor, request }: Call) => ({
  uid: visitor?.id ?? '',
  code: visitor ? '' : `guest-${request.headers.get('authorityToken')}`,
})

function likesOf(call: Call, behaviorType: number, bindId: string) {
  const all = recorded(call).filter(
    (record) =>
      same(record.behaviorType, behaviorType) &&
      same(record.type, MATERIAL) &&
      same(record.bindId, bindId),
  )
  const { uid, code } = likerOf(call)
  return { all, own: all.find((like) => (uid ? same(like.uid, uid) : like.code === code)) }
}

/** A material with what became of it, by the same records that its report counts. */
function counted(call: Call, material: FiledMaterial) {
  const { visits, forwards } = spreadOf(call, { type: MATERIAL, bindId: material.code })
  const likes = likesOf(call, LIKE, material.code)
  const collects = likesOf(call, COLLECT, material.code)
  return {
    ...material,
    cateName: call.rows(materialCategories).find(({ id }) => same(id, material.categoryId))?.name,
    user: authorOf(call, material),
    browseCount: visits.length,
    shareCount: forwards.length,
    thumbsCount: likes.all.length,
    isThumbs: !!likes.own,
    collectCount: collects.all.length,
    isCollect: !!collects.own,
    submitCount: call
      .rows(formAnswers)
      .filter(({ libraryId }) => same(libraryId, material.libraryId)).length,
  }
}

/** What the mall shows where no kind is asked for. */
const PUBLIC = ['native_content', 'poster']

/** What the tenant has to share with its customers. */
export default area(({ get, post }) => {
  get('/api/v3/material/category', ({ rows, data }) =>
    rows(materialCategories).filter(({ rootCode }) => rootCode === data.rootCode),
  )

  get('/api/v3/material/library', (call) => {
    const { rows, data, page, text } = call
    const codes = text('codes').split(',').filter(Boolean)
    const isNamed = codes.length || data.categoryId
    const kinds = data.rootCode ? [data.rootCode] : text('rootCodes').split(',').filter(Boolean)
    const isOfKind = (kind: string) =>
      kinds.length ? kinds.includes(kind) : isNamed || 'rootCodes' in data || PUBLIC.includes(kind)
    const found = rows(materials).filter(
      ({ code, categoryId, rootCode, title }) =>
        (!codes.length || codes.includes(code)) &&
        (!data.categoryId || same(categoryId, data.categoryId)) &&
        isOfKind(rootCode) &&
        title.includes(text('search').trim()),
    )
    const list = page(found).map((material) => {
      const { text: _, ...row } = counted(call, material)
      return row
    })
    return { list, total: found.length }
  })

  const find = ({ rows, data }: Call) =>
    rows(materials).find(({ code }) => code === data.code) ?? refuse('内容不存在或已下架')

  get('/api/v3/material/library/detail', (call) => counted(call, find(call)))

  /** Done again, it is taken back. */
  post('/api/v3/material/thumbs', (call) => {
    const { code: bindId } = find(call)
    const { own } = likesOf(call, LIKE, bindId)
    const kept = call.rows(behaviours)
    if (own && kept.includes(own)) return void kept.splice(kept.indexOf(own), 1)
    const like = { behaviorType: LIKE, type: MATERIAL, bindId, parentCode: '', ...likerOf(call) }
    kept.push({ ...like, id: call.newId(), createDate: dateText(call.now) })
  })
})
