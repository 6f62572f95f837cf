import { appState } from '@/app/state'
import type { Loader } from '@/composables/mall/mallBlocks'
import type { Activity } from '@/records/activity'
import type { Banner } from '@/records/banner'
import type { Block, GoodsItem, ProductList, Tile } from '@/records/block'
import type { Category } from '@/records/category'
import type { Coupon } from '@/records/coupon'
import type { Loose } from '@/records/loose'
import type { Material, MaterialCategory } from '@/records/material'
import type { Store } from '@/records/store'
import type { Supplier } from '@/records/supplier'
import type { Topic, TopicDetail } from '@/records/topic'
import { activities, type ActivityKind } from '@/rules/activity/activities'
import { comesAtOnce } from '@/rules/delivery'
import { isOn, readJson, same } from '@/rules/loose'
import { tilePages } from '@/rules/mall/blocks'
import { currentUser, getStorage, type Data } from '@/utils/request'

/** What the blocks of the mall pages ask the server for. Nothing comes of a question that failed. */

type Answer<Row> = Row[] | { list?: Row[] } | null

/** A list comes as it is, or in a record that holds it. */
const rowsOf = <Row>(answer: Answer<Row>): Row[] =>
  (Array.isArray(answer) ? answer : answer?.list) ?? []

const isSmallShop = ({ type }: Store) => same(type, 5)
/** A small shop's own lists name it beside the store that it sells from. */
const smallShop = ({ id, merchantDTO }: Store) => ({ merchantId: merchantDTO?.id, sid: id })

/** Blocks that point to a narrower choice say so by having any content. */
const narrowed = ({ content, contentId }: Block) => (content ? { contentId } : {})

/** The products in the block's look, those marked that are delivered within the city. */
function productList(block: Block, answer: Answer<GoodsItem> | undefined): ProductList | undefined {
  if (answer === undefined) return undefined
  return {
    displayStyle: block.theme,
    lineNumber: block.lineNumber,
    products: rowsOf(answer).map((product) => ({ ...product, isJs: comesAtOnce(product) })),
  }
}

/** The settings in the block itself; a block whose settings cannot be read stays away. */
export const settings = ({ content }: Block): object | undefined =>
  readJson<object | null>(content, null) ?? undefined

export const tiles = ({ content }: Block): Tile[][][] =>
  tilePages(readJson<{ selectDataKingLength?: unknown }>(content, {}).selectDataKingLength)

/** Only tiles; this page knows no grid of categories. */
export const tileGrid = (block: Block) => (same(block.contentId, 2) ? settings(block) : undefined)

/** Three picture addresses, joined by ",". */
export function threePictures({ contentId }: Block): Tile[][][] | undefined {
  const pictures = String(contentId ?? '').split(',')
  return pictures.length === 3 && pictures.every(Boolean)
    ? [[pictures.map((picUrl) => ({ picUrl }))]]
    : undefined
}

export const banners = ({ contentId }: Block, { ask }: Loader) =>
  ask<Banner[]>('/api/banner', { groupId: contentId })

export const firstBanner = async (block: Block, loader: Loader) =>
  (await banners(block, loader))?.[0]

const askCoupons = ({ ask }: Loader, query: Data) =>
  ask<Coupon[]>('/api/coupon/list', { page: 1, bindType: 'use', ...query })

export const coupons = (_: Block, loader: Loader) => askCoupons(loader, { limit: 6 })

/** Products of the current store; `ofStore` is not asked of a small shop. */
export const products =
  (query: Data, { path = '/api/product/list', ...ofStore }: Data & { path?: string } = {}) =>
  async (block: Block, { ask, store }: Loader) => {
    const current = await store()
    if (!current) return undefined
    const asked = { page: 1, limit: block.number, ...query, ...narrowed(block) }
    const answer = isSmallShop(current)
      ? ask<GoodsItem[]>('/api/shopProduct/list', { ...asked, type: 1, ...smallShop(current) })
      : ask<GoodsItem[]>(path, { ...asked, ...ofStore, merchantId: current.id })
    return productList(block, await answer)
  }

export const singleProducts = (block: Block, loader: Loader) =>
  products(block.content ? {} : { attr: 'Recommend' })(block, loader)

/** Recommended products with the categories that lead to more of them. */
export const recommended =
  (categories: Data, ofStore?: Parameters<typeof products>[1]) =>
  async (block: Block, loader: Loader) => {
    const list = await products({ attr: 'Recommend' }, ofStore)(block, loader)
    const query = { pid: 0, ...categories }
    return (
      list && {
        list,
        categories: (await loader.ask<Category[]>('/api/category/list', query)) ?? [],
      }
    )
  }

export const supplierProducts = async (block: Block, { ask, store }: Loader) => {
  const merchantId = (await store())?.id
  const query = { page: 1, limit: block.number, supplier: block.contentId, merchantId }
  return productList(block, await ask<GoodsItem[]>('/api/product/list', query))
}

/** The products of one category, with the coupons that fit them. */
export const categoryProducts = (ofSmallShop?: string) => async (block: Block, loader: Loader) => {
  const current = await loader.store()
  const isSmall = !!current && isSmallShop(current)
  if (!current || (isSmall && !ofSmallShop)) return undefined
  const { number: limit, contentId: categoryId } = block
  const merchantId = isSmall ? current.merchantDTO?.id : current.id
  const path = (isSmall && ofSmallShop) || '/api/product/list'
  const answer = await loader.ask<GoodsItem[]>(path, { limit, categoryId, merchantId })
  const list = productList(block, answer)
  return list && { list, coupons: (await askCoupons(loader, { limit: 2, categoryId })) ?? [] }
}

export const bundles = async (block: Block, { ask }: Loader) => {
  const query = { page: 1, limit: block.number, ...narrowed(block) }
  return productList(block, await ask<GoodsItem[]>('/api/v3/merge/list', query))
}

/** Without their products, as the second mall page lists them. */
export const topics = ({ number: limit }: Block, { ask }: Loader) =>
  ask<Topic[]>('/api/special/list', { page: 1, limit })

export const topicsWithProducts = async (block: Block, loader: Loader) => {
  const found = []
  for (const topic of (await topics(block, loader)) ?? []) {
    const query = { id: topic.id, page: 1, limit: 6 }
    const productList = await loader.ask<TopicDetail>('/api/special/detail', query)
    found.push({ ...topic, productList })
  }
  return found
}

export const suppliers = (_: Block, { ask }: Loader) => ask<Supplier[]>('/api/supplier/recommend')

export const materials = async (block: Block, { ask }: Loader) => {
  const chosen = readJson<{ materialType?: Loose; content?: unknown } | null>(block.content, null)
  if (!chosen) return undefined
  const entries = Array.isArray(chosen.content) ? chosen.content : []
  if (isOn(chosen.materialType)) return { categories: entries as MaterialCategory[], materials: [] }
  const codes = entries.map((entry: Material) => entry?.code).join(',')
  const query = { page: 1, limit: block.number, codes }
  const answer = await ask<Answer<Material>>('/api/v3/material/library', query)
  return answer && { categories: [], materials: rowsOf(answer) }
}

/** The stores that the block names, as often as it names them. */
export const chosenStores = async ({ content }: Block, { ask }: Loader) => {
  const ids = readJson<Loose[]>(content, [])
  const place = getStorage<{ location?: { lng: Loose; lat: Loose } } | ''>('loctionAddressMap')
  const { lng, lat } = (place && place.location) || {}
  const query = { page: 1, limit: 100, isBusiness: 1, lng, lat }
  const stores = await ask<Store[]>('/api/merchant/page', query)
  return stores?.flatMap((store) => ids.filter((id) => same(id, store.id)).map(() => store))
}

/** Whether a red envelope is due: to visitors always, to a customer until he has had it. */
export const redEnvelope = async ({ contentId }: Block, { ask }: Loader) => {
  if (!appState.isredenvelopes) return undefined
  return !currentUser() || isOn(await ask<Loose>('/api/coupon/checkCoupon', { id: contentId }))
}

/** The activities of one kind that the current store offers. */
export async function askActivities(
  kind: ActivityKind,
  { ask, store }: Loader,
  query: Data,
): Promise<Activity[] | undefined> {
  const current = await store()
  if (!current) return undefined
  const isSmall = isSmallShop(current)
  const [path, of] = isSmall
    ? ['/api/shopProduct/list', { type: kind.shopProductType, ...smallShop(current) }]
    : [kind.path, { type: kind.type, tag: 'home', merchantId: current.id }]
  const answer = await ask<Answer<Activity>>(path, { page: 1, ...query, ...of })
  if (answer === undefined) return undefined
  const rows = rowsOf(answer)
  if (kind === activities.seckill && !isSmall)
    rows.sort((a, b) => String(a.startTime).localeCompare(String(b.startTime)))
  // A store's community group-buys stay on view when they have ended.
  const keepsEnded = kind === activities.community && !isSmall
  return keepsEnded ? rows : rows.filter(({ end }) => !isOn(end))
}

export const activityStrip =
  (kind: ActivityKind, query: Data = {}) =>
  async (block: Block, loader: Loader) => {
    const rows = await askActivities(kind, loader, { limit: block.number, ...query })
    return productList(
      block,
      rows?.map((activity) => ({ ...activity, isRemind: !!activity.remindId })),
    )
  }
