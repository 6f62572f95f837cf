/*
 * Records what visitors do to things, such as following or liking, and answers whether, how often
 * and by whom it was done; shares go to a table of their own. A deed is recognised by user,
 * behavior, type and `bindId` together, and `find` and `save` must agree on these four, or a
 * lasting deed could not be taken back. The last route works out the earnings for a product and
 * stores nothing.
 */
import { isOn, same } from '@/rules/loose'
import { people } from '../../people'
import { brief } from '../../lines'
import { area, dateText, type Call } from '../../platform'
import { refuse } from '../../table'
import { deeds, FOLLOW, lasts, shares, type Deed } from '../../tables/material/deeds'
import { products } from '../../tables/product/products'
import { promisedFor } from '../../tables/promotion/earners'

/**
 * Takes the latest match. Without a `uid` it looks for the visitor's own deeds.
 */
function find({ rows, visitor, number, text }: Call, uid = visitor?.id): Deed | undefined {
  return rows(deeds).findLast(
    (deed) =>
      deed.uid === uid &&
      deed.behavior === number('behavior') &&
      deed.type === number('type') &&
      deed.bindId === text('bindId'),
  )
}

export default area(({ get, post, once }) => {
  get('/api/v3/get', (call) => !!find(call))

  /** Following, collecting and liking end when they are done again. */
  const save = (call: Call) => {
    const { rows, number, text, data, newId, now } = call
    const behavior = number('behavior')
    // Whom somebody follows is his own affair: a visitor signs in first.
    const uid = behavior === FOLLOW ? call.user.id : (call.visitor?.id ?? 0)
    // Passes on the same `uid` that is stored below, which is 0 for a visitor who isn't signed in.
    const known = find(call, uid)
    // Only behaviors that last are switched off by a repeat; the others add a row each time. The
    // id returned here belongs to the row just removed.
    if (known && lasts(behavior)) {
      rows(deeds).splice(rows(deeds).indexOf(known), 1)
      return known.id
    }
    const { pid, parentId } = brief(data)
    const deed: Deed = {
      id: newId(),
      uid,
      behavior,
      type: number('type'),
      bindId: text('bindId'),
      pid,
      parentId,
      createDate: dateText(now),
    }
    rows(deeds).push(deed)
    return deed.id
  }
  once('/api/v3/save', save)
  once('/api/v3/behavior/save', (call) => void save(call))

  post('/api/v3/update', ({ rows, number, visitor, now }) => {
    // A deed that is unknown or belongs to somebody else is passed over without an error.
    const deed = rows(deeds).find(({ id }) => id === number('id'))
    if (deed && deed.uid === (visitor?.id ?? 0)) deed.endDate = dateText(now)
  })

  /** The people whom the signed-in user follows. */
  get('/api/v3/behavior/list', (call) => {
    const { rows, number } = call
    const followed = call
      .own(deeds)
      .filter(({ behavior, type }) => behavior === number('behavior') && type === number('type'))
    // Turned round before it is cut, so the latest follows fill the first page. `toReversed` makes
    // a copy and leaves the order of the rows alone.
    return call.page(followed.toReversed()).flatMap(({ bindId, createDate }) => {
      const person = rows(people).find(({ id }) => same(id, bindId))
      // Dropped after the cut, so a page can hold fewer people than asked for.
      if (!person) return []
      const { id: uid, avatar, nickName: userName } = person
      return { uid, avatar, userName, followDate: createDate.slice(0, 10) }
    })
  })

  // Counts the deeds of all users, not only the caller's.
  get('/api/v3/behavior/count', ({ rows, number, text }) => {
    const all = rows(deeds).filter(
      ({ behavior, type, bindId }) =>
        behavior === number('behavior') && type === number('type') && bindId === text('bindId'),
    )
    return all.length
  })

  // Both share routes write a row; the second also gives out its id, so share 57 becomes the code
  // S57.
  const share = ({ rows, newId, visitor, data }: Call): number => {
    const id = newId()
    rows(shares).push({ id, uid: visitor?.id, what: brief(data) })
    return id
  }
  once('/api/recordShare', (call) => void share(call))
  get('/api/v3/material/share/code', (call) => `S${share(call)}`)

  /** What sharing a product earns. */
  get('/api/product/calculate/kickback', ({ rows, data }) => {
    const product = rows(products).find(({ id }) => same(id, data.productId))
    if (!product) return refuse('商品不存在或已下架')
    // A product that is off sale earns 0, while an unknown one is refused.
    if (!isOn(product.state)) return 0
    return promisedFor({ rows }, product.id, data.activityProductId)
  })
})
