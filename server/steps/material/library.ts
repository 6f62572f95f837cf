/*
 * Lists library materials for a caller and adds to each its counts, author and what the caller
 * himself may do or has done. listed filters, sorts and cuts out a page, then passes only that
 * page through counted, which reads the spread, likes and answers anew for each material. Likes
 * and collects share likesOf and differ only by behaviour type; guests are told apart by a code
 * built from their token.
 */
import { isOn, same } from '@/rules/loose'
import { isWithin } from '@/rules/periods'
import { listedDays } from '../../days'
import type { Call } from '../../platform'
import { refuse } from '../../table'
import { staff } from '../../tables/member/staff'
import { formAnswers } from '../../tables/store/formAnswers'
import { recorded } from '../../tables/material/behaviour'
import {
  authorOf,
  materialCategories,
  materials,
  type FiledMaterial,
} from '../../tables/material/materials'
import { COLLECT, LIKE } from '../../tables/material/deeds'
import { spreadOf } from './spread'
import { MATERIAL } from './subjects'

/** Whoever isn't signed in likes something as the one whose token he sends. */
export const likerOf = ({ visitor, request }: Call) => ({
  uid: visitor?.id ?? '',
  code: visitor ? '' : `guest-${request.headers.get('authorityToken')}`,
})

/**
 * Gives all matching records and the caller's own one, if there is one, so that number and flag
 * come from the same list.
 */
export function likesOf(call: Call, behaviorType: number, bindId: string) {
  const all = recorded(call).filter(
    (record) =>
      same(record.behaviorType, behaviorType) &&
      same(record.type, MATERIAL) &&
      same(record.bindId, bindId),
  )
  const { uid, code } = likerOf(call)
  // A guest's uid is empty, so he is matched by code; a signed-in caller is matched by uid alone.
  return { all, own: all.find((like) => (uid ? same(like.uid, uid) : like.code === code)) }
}

/** A material with what became of it, by the same records that its report counts. */
export function counted(call: Call, material: FiledMaterial) {
  const { visits, forwards } = spreadOf(call, { type: MATERIAL, bindId: material.code })
  const likes = likesOf(call, LIKE, material.code)
  const collects = likesOf(call, COLLECT, material.code)
  return {
    ...material,
    cateName: call.rows(materialCategories).find(({ id }) => same(id, material.categoryId))?.name,
    user: authorOf(call, material),
    isEdit: mayEdit(call, material),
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

/** Who sees to the whole business. */
export const isSuperAdmin = ({ rows, visitor }: Call): boolean =>
  isOn(rows(staff).find(({ id }) => id === visitor?.id)?.superAdmin)

/**
 * The uid must be set: otherwise a material without an author would match a caller who isn't
 * signed in, both being undefined.
 */
export const mayEdit = (call: Call, { uid }: FiledMaterial): boolean =>
  (!!uid && uid === call.visitor?.id) || isSuperAdmin(call)

/**
 * The code must match exactly; if none does, the call is refused, so callers always get a
 * material.
 */
export const findMaterial = ({ rows, data }: Call): FiledMaterial =>
  rows(materials).find(({ code }) => code === data.code) ?? refuse('内容不存在或已下架')

/** A page of the library as the call narrows it down: what was put on top first, then the newest. */
export function listed(call: Call, isMeant: (material: FiledMaterial) => boolean = () => true) {
  const { rows, data, text, page } = call
  // Empty pieces are dropped, so a call that names no kind gets an empty list, which lets every
  // kind through.
  const kinds = (text('rootCode') || text('rootCodes')).split(',').filter(Boolean)
  const [first, last] = listedDays(call)
  const search = text('search').trim()
  const found = rows(materials)
    .filter(
      (material) =>
        isMeant(material) &&
        (!kinds.length || kinds.includes(material.rootCode)) &&
        (!data.categoryId || same(material.categoryId, data.categoryId)) &&
        (material.title || material.brief || '').includes(search) &&
        (!first || isWithin(material.createDate ?? '', first, last)),
    )
    .toSorted((a, b) => (b.createDate ?? '').localeCompare(a.createDate ?? '') || b.id - a.id)
  // Oldest first. Reversing in place touches only the copy that toSorted made, not the table.
  if (same(data.sort, 2)) found.reverse()
  // Sorting is stable, so topped ones move to the front in either direction and keep their date
  // order among themselves.
  const list = page(found.toSorted((a, b) => Number(isOn(b.isTopping)) - Number(isOn(a.isTopping))))
  // The total counts all matches, not the page, and the body text is left out of lists.
  return {
    list: list.map((material) => ({ ...counted(call, material), text: undefined })),
    total: found.length,
  }
}
