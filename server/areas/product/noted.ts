import { isOn } from '@/rules/loose'
import { area, type Call } from '../../platform'
import { favourites, footprints, type Noted } from '../../tables/product/noted'
import { offered, products } from '../../tables/product/products'

/** The caller's marks on products, the newest first; of a product that is gone nothing is left. */
function noted(call: Call, marks: Noted[]) {
  const own = marks.filter(({ uid }) => uid === call.user.id).toReversed()
  return own.flatMap(({ productId, day }) => {
    const product = call.rows(products).find(({ id }) => id === productId)
    if (!product) return []
    const { id, pic, title, integral } = product
    return { id, pic, title, integral, salePrice: offered(product).salePrice, createDate: day }
  })
}

/** What was looked at several times on a day stands there once. */
const onceADay = <T extends { id: unknown; createDate?: string }>(rows: T[]) =>
  rows.filter(
    (row, index) =>
      rows.findIndex(({ id, createDate }) => id === row.id && createDate === row.createDate) ===
      index,
  )

export default area(({ get, once }) => {
  get('/api/collect/product', (call) => call.page(noted(call, call.rows(favourites))))

  once('/api/footprint', ({ rows, user, newId, number, data, platform }) => {
    if (!isOn(data.type)) return
    const seen = { uid: user.id, productId: number('bindId'), day: platform.today() }
    rows(footprints).push({ id: newId(), ...seen })
  })

  get('/api/footprint/product', (call) => call.page(onceADay(noted(call, call.rows(footprints)))))
})
