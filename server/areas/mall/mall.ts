/*
 * Answers the mall's pages from several tables: the template, a small shop's goods, bundles,
 * topics, suppliers and the latest purchases. The lists are filtered and ordered first and cut to
 * a page after that, and products and bundles get their shown form only once they are on the page.
 * Only the shop list and the bundles look at what was picked by hand, the one for its order, the
 * other for its content.
 */
import { activityBy } from '@/rules/activity/activities'
import { readDate } from '@/rules/dates'
import { isOn, same } from '@/rules/loose'
import { ago } from '../../days'
import { personOf } from '../../people'
import { area } from '../../platform'
import { foundActivities } from '../../steps/activity/foundActivities'
import { foundProducts } from '../../steps/product/foundProducts'
import { soldIn } from '../../steps/promotion/sales'
import { refuse } from '../../table'
import { topics } from '../../tables/course/topics'
import { picks, template } from '../../tables/mall/template'
import { bundled, bundles } from '../../tables/product/bundles'
import { listed, products } from '../../tables/product/products'
import { suppliers } from '../../tables/product/suppliers'
import { shopGoods } from '../../tables/promotion/shopGoods'

/** What the mall pages are made of, besides products and activities of ordinary stores. */
export default area(({ get }) => {
  get('/api/template/getTemplate', ({ rows, data }) =>
    data.page === 'index' ? rows(template) : [],
  )

  /** A small shop sells what its parent store sells; what its owner has put into it comes first, the latest on top. */
  get('/api/shopProduct/list', (call) => {
    const { page, data, rows } = call
    // Without a `type` the goods of type 1 count. The ids keep the order of the table, which
    // `chosenFirst` relies on.
    const chosen = rows(shopGoods).flatMap(({ shopId, type, productId }) =>
      same(shopId, data.shopId || data.sid) && same(type, data.type || 1) ? productId : [],
    )
    // With chosen ids [5, 8, 5] product 5 has the last index 2, product 8 has 1 and the others -1,
    // so 5 leads, then 8. The sort is stable, so the others keep the order they were found in. A
    // sort that the caller asks for wins over all this.
    const chosenFirst = <Row extends { id: number }>(found: Row[]): Row[] =>
      data.sort
        ? found
        : found.toSorted((a, b) => chosen.lastIndexOf(b.id) - chosen.lastIndexOf(a.id))
    const kind = activityBy('shopProductType', data.type)
    if (!kind) return page(chosenFirst(foundProducts(call))).map((product) => listed(product, call))
    const all = chosenFirst(foundActivities(call, kind.type)).map((offer) => ({
      ...offer,
      title: offer.productName,
    }))
    // The total counts the whole list, not the page.
    return { list: page(all), total: all.length }
  })

  get('/api/v3/merge/list', (call) => {
    const { rows, data, page } = call
    const picked = rows(picks).find(({ id }) => same(id, data.contentId))
    // An unknown `contentId` leaves `picked` undefined and lets every bundle through to the title
    // check, which an empty search text passes too.
    const found = rows(bundles).filter(
      ({ id, title }) =>
        (!picked || picked.ids.includes(id)) && title.includes(call.text('searchTitle').trim()),
    )
    return page(found).map((bundle) => bundled(bundle, call))
  })

  get('/api/special/list', ({ rows, page }) =>
    page(rows(topics)).map(({ productIds, ...topic }) => topic),
  )

  get('/api/special/detail', (call) => {
    const { rows, data, page } = call
    const topic = rows(topics).find(({ id }) => same(id, data.id)) ?? refuse('专题不存在或已下架')
    const { productIds, ...row } = topic
    // Products come in the order of their table, not of `productIds`, and those switched off are
    // left out.
    const found = rows(products).filter(({ id, state }) => isOn(state) && productIds.includes(id))
    return { ...row, products: page(found).map((product) => listed(product, call)) }
  })

  get('/api/supplier/recommend', ({ rows }) => {
    // A product without a supplier puts undefined into the set, which matches no supplier that has
    // an id.
    const selling = new Set(rows(products).map(({ supplierModel }) => supplierModel?.id))
    return suppliers.filter(({ id }) => selling.has(id)).slice(0, 4)
  })

  /** What was bought last, the buyers without their names; whose medicine it is stays between him and the store. */
  get('/api/product/buyDynamic', (call) =>
    soldIn(call)
      .filter(({ products: lines }) => lines.length && !lines.some(({ isOtc }) => isOn(isOtc)))
      .toSorted((a, b) => b.payTime!.localeCompare(a.payTime!))
      .slice(0, 8)
      .map(({ uid, payTime, products: [line] }) => ({
        avatar: personOf(call, uid).avatar,
        time: ago(readDate(payTime!).getTime(), call.now),
        productName: line!.title,
      })),
  )
})
