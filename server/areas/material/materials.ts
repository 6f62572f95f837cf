/*
 * Shows customers the materials and lets them like one. The library route only decides which
 * materials qualify and leaves the rest to `listed`. A like is stored as a behaviour row that
 * names the material by its code, not its id.
 */
import { area, dateText } from '../../platform'
import { behaviours } from '../../tables/material/behaviour'
import { withCoupons } from '../../steps/material/brochures'
import { counted, findMaterial, likerOf, likesOf, listed } from '../../steps/material/library'
import { LIKE } from '../../tables/material/deeds'
import { materialCategories } from '../../tables/material/materials'
import { MATERIAL } from '../../steps/material/subjects'

/** What the mall shows where no kind is asked for. */
const PUBLIC = ['native_content', 'poster']

/** What the tenant has to share with its customers. */
export default area(({ get, once }) => {
  get('/api/v3/material/category', ({ rows, data }) =>
    rows(materialCategories).filter(({ rootCode }) => rootCode === data.rootCode),
  )

  get('/api/v3/material/library', (call) => {
    // Splitting an empty text gives one empty entry, which would otherwise count as a code.
    const codes = call.text('codes').split(',').filter(Boolean)
    const isNamed = codes.length || call.data.categoryId || 'rootCodes' in call.data
    // Codes decide alone when there are any. Otherwise a category or root code lifts the limit to
    // `PUBLIC`, and `rootCodes` does so even when it is empty.
    return listed(call, ({ code, rootCode }) =>
      codes.length
        ? codes.includes(code)
        : !!(isNamed || call.data.rootCode) || PUBLIC.includes(rootCode),
    )
  })

  get('/api/v3/material/library/detail', (call) =>
    withCoupons(call, counted(call, findMaterial(call))),
  )

  /** Done again, it is taken back. */
  once('/api/v3/material/thumbs', (call) => {
    const { code: bindId } = findMaterial(call)
    const { own } = likesOf(call, LIKE, bindId)
    const kept = call.rows(behaviours)
    // Only a like that is a row of this table can be taken out; in any other case a new one is
    // added.
    if (own && kept.includes(own)) return void kept.splice(kept.indexOf(own), 1)
    const like = { behaviorType: LIKE, type: MATERIAL, bindId, parentCode: '', ...likerOf(call) }
    kept.push({ ...like, id: call.newId(), createDate: dateText(call.now) })
  })
})
