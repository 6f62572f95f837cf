/*
 * Serves the management pages of a business: its products, their shelves and recycle bin, the
 * choices in the product form and the two-level categories of a store. Rows for the shelves and
 * categories are fetched through `managedProduct` or `managedWindow` and then changed in place. A
 * product in state 0 waits for the platform's role, which moves it to 1 or 4; after approval
 * `upAndDown` switches it between 1 and 2. Deletion only sets `deletedFrom`, so each list has to
 * filter for that mark itself.
 */
import type { PlatformCategory, WindowCategory } from '@/records/businessProduct'
import { isOn, same } from '@/rules/loose'
import type { Role } from '../../backstage'
import { readFields, text } from '../../fields'
import { sentRecords, sentValues } from '../../lines'
import { area, type Call } from '../../platform'
import { refuse } from '../../table'
import { coupons } from '../../tables/loyalty/coupons'
import { viewsOf } from '../../steps/material/spread'
import { levels } from '../../tables/member/memberships'
import { acting, askedStores, managedStores } from '../../tables/member/staff'
import {
  businessRecord,
  managedProduct,
  openProduct,
  storeOfProduct,
  productRow,
  saveProduct,
  setSkus,
} from '../../steps/product/business'
import { categories } from '../../tables/product/categories'
import { freightTemplates } from '../../tables/product/freight'
import { products, type ShopProduct } from '../../tables/product/products'
import { findWindow, inOrder, isIn, windows, type KeptWindow } from '../../tables/product/windows'
import { stores } from '../../tables/store/stores'

/**
 * The mark holds the state from before the deletion. That can be 0, so the test is against
 * undefined and not for a truthy value.
 */
const isDeleted = ({ deletedFrom }: ShopProduct) => deletedFrom !== undefined
const ON_SALE = 1
const OFF_SALE = 2

/** Among what is shared. */
const PRODUCT = 1

/** Looks through what businesses want to sell. */
const reviewRole: Role = {
  title: '平台：商品审核',
  // A draft can also be in state 0, so it is left out by its own flag and comes up here only once
  // that flag is cleared.
  rows: ({ rows }) =>
    rows(products)
      .filter((product) => same(product.state, 0) && !product.isDraft && !isDeleted(product))
      .map((product) => ({
        text: `商品${product.id} ${product.title}`,
        steps: {
          // Once in state 1 the product can be moved by `upAndDown`. A refused one gets 4, which
          // that route turns away.
          通过: () => void (product.state = ON_SALE),
          拒绝: () =>
            void Object.assign(product, { state: 4, failedMsg: '图片不清晰，请重新上传' }),
        },
      })),
}

/** A category of a store that the caller manages. */
function managedWindow(call: Call): KeptWindow {
  const window = findWindow(call, call.data.id)
  // A category of another store gets the same refusal as one that doesn't exist, so the answer
  // doesn't tell the two apart.
  return window && askedStores(call, undefined).includes(window.merchantId)
    ? window
    : refuse('橱窗分类不存在')
}

/** A new category belongs to the acting store; who acts for all files it under his first. */
const namedStore = (call: Call): number => askedStores(call)[0] ?? refuse('您还没有门店')

const nameField = { name: text('请输入分类名称', 20) }

/** The goods of a business: what it sells, how it is filed, and what is kept back. */
export default area(({ get, post, createOnce, platform }) => {
  platform.roles.push(reviewRole)

  createOnce('/manage/v3/product', (call) => saveProduct(call).id)
  get('/manage/v3/product/detail', (call) => businessRecord(call, openProduct(call)))
  post('/manage/v3/product/sku', (call) => setSkus(call, openProduct(call), call.data.skuList))

  // Lists

  const managed = (call: Call, named?: unknown): ShopProduct[] => {
    const asked = askedStores(call, named)
    // Ownership is worked out by `storeOfProduct` for each product and compared with the stores
    // asked for. Drafts and deleted products are still included; callers sort those out.
    return call.rows(products).filter((product) => asked.includes(storeOfProduct(call, product)))
  }
  // `total` counts everything found, before `call.page` cuts out the part that is sent.
  const page = (call: Call, found: ShopProduct[]) => ({
    list: call.page(found).map(productRow),
    total: found.length,
  })

  /** Without the key of a store all goods on sale, for whoever recommends them. */
  get('/manage/v3/product/page', (call) => {
    const { merchantId, categoryId, merchantCategoryId } = call.data
    acting(call)
    const search = call.text('search').trim()
    const window = findWindow(call, merchantCategoryId)
    // Holds the category and its direct children. With categoryId 3 and rows 3 (pid 0), 7 (pid 3)
    // and 9 (pid 7), the branch is 3 and 7.
    const branch = call
      .rows(categories)
      .filter(({ id, pid }) => same(id, categoryId) || same(pid, categoryId))
      .map(({ id }) => id)
    // Only the absence of `merchantId` opens the goods of all stores, and then just those on sale.
    // With it, the list keeps to managed stores but takes products in every state.
    const all =
      merchantId === undefined
        ? call.rows(products).filter(({ state }) => isOn(state))
        : managed(call, merchantId)
    // A filter whose key was not sent lets everything through. A `merchantCategoryId` that finds
    // no category gives an empty list, because the missing window fails the test instead of
    // switching it off.
    const found = all
      .filter((product) => !isDeleted(product) && !product.isDraft)
      .filter(({ title, label }) => `${title} ${label ?? ''}`.includes(search))
      .filter((product) => !merchantCategoryId || (!!window && isIn(call, product, window)))
      .filter((product) => !categoryId || branch.includes(product.categoryId))
    const { list, total } = page(call, found)
    // Views are looked up after paging, so the work is done only for the rows that are sent.
    return { list: list.map((row) => ({ ...row, browse: viewsOf(call, PRODUCT, row.id) })), total }
  })
  get('/manage/v3/product/draft', (call) =>
    page(
      call,
      managed(call).filter((product) => product.isDraft && !isDeleted(product)),
    ),
  )
  get('/manage/v3/product/recycle', (call) => page(call, managed(call).filter(isDeleted)))

  // Shelves

  post('/manage/v3/product/upAndDown', (call) => {
    const product = managedProduct(call)
    const state = call.number('state')
    const isShelved = [ON_SALE, OFF_SALE].some((each) => same(product.state, each))
    // Both the present and the wanted state have to be 1 or 2. That keeps a product in 0 or 4 from
    // going on sale without the platform's approval. A deleted product has state 2 as well, so it
    // has to be caught by its mark.
    if (isDeleted(product) || !isShelved || ![ON_SALE, OFF_SALE].includes(state))
      refuse('商品状态已变化，请刷新后再试')
    product.state = state
  })

  // All ids are resolved before the loops below change anything, so an id refused here leaves the
  // whole selection as it was.
  const named = (call: Call) => sentValues(call.data.ids).map((id) => managedProduct(call, id))

  // A product on sale goes from state 1 to state 2 with `deletedFrom` 1. Products already deleted
  // are skipped, as a second pass would overwrite that 1 with 2 and restoring would no longer put
  // it back on sale.
  post('/manage/v3/product/delete', (call) => {
    for (const product of named(call))
      if (!isDeleted(product))
        Object.assign(product, { deletedFrom: product.state ?? 0, state: OFF_SALE })
  })
  // The former state comes back as it was: a product deleted while in state 0 returns to the
  // platform's waiting list. Clearing the mark to undefined is what `isDeleted` looks for.
  post('/manage/v3/product/restore', (call) => {
    for (const product of named(call))
      if (isDeleted(product))
        Object.assign(product, { state: product.deletedFrom, deletedFrom: undefined })
  })

  // What the form offers to choose from

  get('/manage/v3/freight/list', (call) =>
    call.rows(freightTemplates).map(({ id, title }) => ({ id, title })),
  )
  get('/manage/v3/merchant/list', (call) =>
    managedStores(call).map(({ id, title }) => ({ id, title })),
  )
  get('/manage/v3/coupon/list', (call) =>
    call.rows(coupons).map(({ id, couponTitle }) => ({ id, couponTitle })),
  )
  get('/manage/v3/user/level/list', (call) =>
    call.rows(levels).map(({ id, title }) => ({ id, title })),
  )

  get('/manage/v3/product/category/list', ({ rows, data }): PlatformCategory[] => {
    // The code is applied before the tree is built, so a child whose code differs from the one
    // asked for drops out even if its parent stays.
    const filed = rows(categories).filter(({ code }) => !data.code || code === data.code)
    // Works down from one parent id and ends at categories that no row names as `pid`. A category
    // whose parent was filtered out is not reached.
    const below = (pid: number): PlatformCategory[] =>
      filed
        .filter((category) => category.pid === pid)
        .map(({ id, title }) => ({ id, name: title, children: below(id) }))
    // With a code the tree hangs under a single root with id 0, named after the code. Without one
    // the first level is returned directly.
    return data.code ? [{ id: 0, name: data.code, children: below(0) }] : below(0)
  })
  // The empty array makes categories without an icon vanish in `flatMap`, and the set keeps each
  // icon once.
  get('/manage/v3/product/category/icon', ({ rows }) => [
    ...new Set(rows(categories).flatMap(({ icon }) => icon ?? [])),
  ])

  // Categories of a store's own

  get('/manage/v3/merchant/product/category/list', (call): WindowCategory[] => {
    const asked = askedStores(call)
    const own = call.rows(windows).filter(({ merchantId }) => asked.includes(merchantId))
    const titleOf = (store: number) => call.rows(stores).find(({ id }) => id === store)?.title
    // The store's name is added only when several stores are listed together, where equal category
    // names could not be told apart.
    return inOrder(own.filter(({ pid }) => !pid)).map(({ id, name, icon, isTop, merchantId }) => ({
      id,
      name,
      storeName: asked.length > 1 ? titleOf(merchantId) : undefined,
      icon,
      isTop,
      children: own
        .filter(({ pid }) => pid === id)
        .map((child) => ({ id: child.id, name: child.name })),
    }))
  })

  post('/manage/v3/merchant/product/category/create', (call) => {
    const { name } = readFields(call, nameField)
    const merchantId = namedStore(call)
    const isThere = (each: KeptWindow) => each.merchantId === merchantId && each.name === name
    // A first-level name that the store already has ends the request without an error, so sending
    // the form twice leaves one category.
    if (call.rows(windows).some((each) => !each.pid && isThere(each))) return
    call.rows(windows).push({ id: call.newId(), pid: 0, merchantId, name, isTop: 0 })
  })

  post('/manage/v3/merchant/product/category/update', (call) => {
    const window = managedWindow(call)
    const { name } = readFields(call, nameField)
    Object.assign(window, { name, icon: call.text('icon'), isTop: isOn(call.data.isTop) ? 1 : 0 })
  })

  /** The whole second level of a category; what is left out goes. */
  post('/manage/v3/merchant/product/category/child', (call) => {
    const { id: pid, merchantId } = managedWindow(call)
    // A child whose name comes out empty is dropped from `wanted`, so an existing one is then
    // treated as left out and removed.
    const wanted = sentRecords<{ id: number; name: string }>(call.data.children)
      .map(({ id, name }) => ({ id, name: text('', 20)(name) }))
      .filter(({ name }) => name)
    const rows = call.rows(windows)
    // This is a separate array, so cutting rows out of the table inside the loop doesn't make the
    // loop skip any. With former children 11 and 12, and sent 11 with a new name plus one without
    // an id, 11 is renamed, 12 goes and the last gets a fresh id.
    const former = rows.filter((window) => window.pid === pid)
    for (const child of former) {
      const kept = wanted.find(({ id }) => same(id, child.id))
      if (kept) child.name = kept.name
      else rows.splice(rows.indexOf(child), 1)
    }
    // Only entries without an id are added. An id that is not among the former children adds
    // nothing and touches no other category.
    for (const { id, name } of wanted)
      if (!id) rows.push({ id: call.newId(), pid, merchantId, name })
  })

  post('/manage/v3/merchant/product/category/deleteAndNext', (call) => {
    const { id } = managedWindow(call)
    const rows = call.rows(windows)
    const left = rows.filter((window) => window.id !== id && window.pid !== id)
    // Replaces the contents of the table's own array; assigning a new array to `rows` would change
    // only the local name. The category and its direct children go together.
    rows.splice(0, rows.length, ...left)
  })
})
