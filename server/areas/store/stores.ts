/*
 * Serves the stores to customers: one by one, as lists sorted by distance, and as a directory of
 * merchants. Most answers pass through `shown`, which turns a kept store into the record for the
 * app and depends on who is calling. `nearest` applies it to all stores and sorts them, and the
 * list routes filter that result. The merchant directory builds smaller records of its own in
 * `listedMerchants`.
 */
import type { ListedMerchant, StoreDetail } from '@/records/store'
import { isOn, same } from '@/rules/loose'
import { distance, type Place } from '../../earth'
import { people } from '../../people'
import { area, type Call } from '../../platform'
import { standingOf } from '../../steps/store/standing'
import { orders } from '../../tables/order/orders'
import { listed, products, sells, type ShopProduct } from '../../tables/product/products'
import { industries } from '../../tables/store/industries'
import { ownStation } from '../../tables/store/stations'
import { stores, type KeptStore } from '../../tables/store/stores'

/** Where the server takes a customer to be who sends no position: it goes by his network address. */
const CITY: Place = { lat: 30.2592, lng: 120.1303 }

export default area(({ get }) => {
  // One store must be marked as the default: `shown` takes the record apart and would throw on
  // undefined.
  get('/api/merchant/getIsdefault', (call) =>
    shown(
      call,
      call.rows(stores).find(({ isDefault }) => isOn(isDefault))!,
    ),
  )

  get('/api/merchant/detail', (call) => {
    // An applicant can open his own planned store before it is accepted; nobody else finds it,
    // since it isn't among the kept stores.
    const planned = ownStation(call)?.planned
    const store = [...call.rows(stores), ...(planned ? [planned] : [])].find(({ id }) =>
      same(id, call.data.id),
    )
    return store && shown(call, store, position(call))
  })

  /** The customer's last store. */
  get('/api/merchant/default', (call) => {
    const last = call.visitor?.merchantId
    const store = call.rows(stores).find(({ id }) => same(id, last))
    return store && shown(call, store)
  })

  get('/api/merchant/getMerchantList', (call) => {
    const { rows, data } = call
    const referrer = rows(people).find(({ id }) => same(id, data.pid))
    // Without a referrer, or with one whose list is empty, every store passes.
    const ofReferrer = (store: KeptStore) =>
      !referrer?.listMerchant?.length || referrer.listMerchant.some(({ id }) => id === store.id)
    // Stores of type 5 appear only when the call asks for that type by name.
    return nearest(call, position(call) ?? CITY).filter(
      (store) =>
        (data.type ? same(store.type, data.type) : !same(store.type, 5)) && ofReferrer(store),
    )
  })

  get('/api/merchant/page', (call) => call.page(foundStores(call)))
  /** Every store where a product can be fetched. */
  get('/api/merchant/allToProduct', (call) =>
    foundStores(call).filter(({ type, isGoods }) => !same(type, 5) && isOn(isGoods)),
  )

  get('/api/v3/morvane/merchant/page', async (call) => {
    const all = await listedMerchants(call)
    return { list: call.page(all), total: all.length }
  })

  // No position is passed on, so the distances in this list are 0 and the stores keep their stored
  // order.
  get('/api/merchant/list', (call) =>
    call.page(call.rows(stores)).map((store) => shown(call, store)),
  )

  // The area tree is loaded on the first request that needs it, not when the server starts.
  get('/area/list', async () => (await import('../../tables/areaTree')).areaTree)
})

/**
 * Both coordinates are needed; half a position counts as none, and the caller then decides whether
 * to fall back on `CITY`.
 */
function position({ data }: Call): Place | undefined {
  return data.lat && data.lng ? { lat: Number(data.lat), lng: Number(data.lng) } : undefined
}

/**
 * `range` is in kilometres and is worked out by `shown`, so sorting has to come after the mapping.
 */
const nearest = (call: Call, from: Place): StoreDetail[] =>
  call
    .rows(stores)
    .map((store) => shown(call, store, from))
    .toSorted((a, b) => Number(a.range) - Number(b.range))

/** The stores that do business, carry a product or are searched for, the nearest first. */
function foundStores(call: Call): StoreDetail[] {
  const { rows, data, text } = call
  // When no product has this id, the condition on products falls away and the stores are not
  // narrowed by it.
  const product = rows(products).find(({ id }) => same(id, data.productId))
  return nearest(call, position(call) ?? CITY).filter(
    (store) =>
      (!data.isBusiness || same(store.isBusiness, data.isBusiness)) &&
      `${store.title}${store.address}`.includes(text('title').trim()) &&
      (!product || sells(store, product)),
  )
}

/** The merchants of one kind, by where they are, their trade and what is searched for. */
async function listedMerchants(call: Call): Promise<ListedMerchant[]> {
  const { rows, data, text } = call
  // Several values come in one text joined by underscores: "a_b" gives two. Splitting an empty
  // text gives one empty entry, which `filter(Boolean)` removes, so that an empty field means no
  // restriction.
  const asked = (field: string) => text(field).split('_').filter(Boolean)
  // The call names provinces by their code, while a store has only its address, so the codes are
  // turned into labels with which the address must begin.
  const provinces = (await import('../../tables/areaTree')).areaTree.filter(({ value }) =>
    asked('provinces').includes(value),
  )
  const trades = asked('industryIds')
  const order = data.orderField as 'heat' | 'salesVolume' | undefined
  // Prepared once for the call and then applied to each store.
  const standing = standingOf(call)
  return rows(stores)
    .filter(
      (store) =>
        same(store.organizationType, data.organizationType) &&
        (!trades.length || trades.includes(String(tradeOf(store)))) &&
        (!provinces.length || provinces.some(({ label }) => store.address?.startsWith(label))) &&
        `${store.title}${store.label ?? ''}`.includes(text('search').trim()),
    )
    .map((store) => {
      // The goods are gathered once and used twice: for the merchant's standing and for the three
      // products shown with it.
      const goods = rows(products).filter((product) => isOn(product.state) && isBy(store, product))
      // A missing heat counts as 0 here so that sorting works; the answer further down still
      // carries the store's own value. Without an `orderField` the comparison gives 0 and the kept
      // order stays.
      return { store, goods, heat: Number(store.heat ?? 0), ...standing(store, goods) }
    })
    .toSorted((a, b) => (order ? b[order] - a[order] : 0))
    .map(({ store, goods, score }) => ({
      id: store.id,
      title: store.title,
      logo: store.logo,
      brief: store.briefIntroduction,
      label: store.label,
      distance: distance(position(call) ?? CITY, store),
      score,
      heat: store.heat,
      products: goods.slice(0, 3).map((product) => listed(product, call)),
    }))
}

/**
 * A product belongs to a merchant by its id or by a brand equal to the merchant's short title, so
 * one product can appear under two merchants.
 */
const isBy = ({ id, titleBrief }: KeptStore, { merchantId, brandName }: ShopProduct) =>
  merchantId === id || brandName === titleBrief

/** Directories filter by the first level of a merchant's trade. */
const tradeOf = ({ industryId }: KeptStore) =>
  industries.find(({ children }) => children?.some(({ id }) => id === industryId))?.id

/** The record as a customer gets it: a small shop with its parent, the distance when it is known. */
function shown(call: Call, { parentId, ...store }: KeptStore, from?: Place): StoreDetail {
  // The parent is shown in the same way, with its own parent in turn. The chain of `parentId` must
  // therefore end; a circle would never return.
  const parent = call.rows(stores).find(({ id }) => id === parentId)
  // Without a starting point both distances are 0, which doesn't mean that the store is near. With
  // one, 1500 metres give a `range` of 1.5.
  const metres = from ? distance(from, store) : 0
  return {
    ...store,
    merchantDTO: parent && shown(call, parent, from),
    range: metres / 1000,
    mDistance: metres,
    isUser: same(call.visitor?.merchantId, store.id) ? 1 : 0,
    isPervOrder: call
      .rows(orders)
      .some(({ uid, merchantId }) => uid === call.visitor?.id && merchantId === store.id)
      ? 1
      : 0,
  }
}
