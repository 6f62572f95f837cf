/*
 * Turns stored products into the records and rows that a business sees, and turns a submitted form
 * back into a stored product. Reads go through managedProduct, which limits them to the caller's
 * stores, and changes through openProduct, which also turns away deleted products. saveProduct
 * checks the form, settles the owner, lets setSkus rebuild the SKUs and the choices, and then
 * writes the other fields onto the same object. Prices are compared and computed in cents and
 * stored as yuan.
 */
import type {
  BusinessProduct,
  BusinessSku,
  Opened,
  ProductFields,
  ProductRow,
  SentProduct,
  SentSku,
} from '@/records/businessProduct'
import type { Loose } from '@/records/loose'
import type { SkuParam, SkuProperty } from '@/records/product'
import { isOn, readJson, same } from '@/rules/loose'
import { cents, yuan } from '@/rules/money'
import { valuesOf, withKnownIds } from '@/rules/product/specification'
import { count, money, readFields, readRecord, text, type Field } from '../../fields'
import { sentRecords, sentValues } from '../../lines'
import type { Call, Platform } from '../../platform'
import { refuse } from '../../table'
import { askedStores } from '../../tables/member/staff'
import { stores } from '../../tables/store/stores'
import { categories } from '../../tables/product/categories'
import {
  cardOf,
  pieces,
  products,
  type ShopProduct,
  type StockedSku,
} from '../../tables/product/products'
import { findWindow, windowsOf } from '../../tables/product/windows'

/** Products as the business that sells them keeps them. */

/** What belongs to no merchant is the platform's own. */
export const storeOfProduct = (
  { rows }: Pick<Platform, 'rows'>,
  { merchantId }: ShopProduct,
): number => Number(merchantId ?? rows(stores).find(({ isDefault }) => isOn(isDefault))!.id)

/** A product of a store that the caller manages. */
export function managedProduct(call: Call, id: unknown = call.data.id): ShopProduct {
  const stores = askedStores(call, undefined)
  const product = call.rows(products).find((each) => same(each.id, id as Loose))
  // A product of a store outside the caller's gets the same refusal as one that does not exist.
  return product && stores.includes(storeOfProduct(call, product)) ? product : refuse('商品不存在')
}

/** One that is still to be sold; what lies among the deleted ones is restored before it is changed. */
export function openProduct(call: Call, id?: unknown): ShopProduct {
  // An undefined id makes managedProduct fall back to the id in the call's data, because its
  // default parameter applies.
  const product = managedProduct(call, id)
  // Compared with undefined and not by truth, since deletedFrom holds a state and that may be 0.
  return product.deletedFrom === undefined ? product : refuse('商品已被删除')
}

/** Customers know the values of a kind by its id alone; its name stands beside them. */
function namedValues({ skuParams }: ShopProduct, { properties }: StockedSku): string {
  const values = readJson<SkuProperty[]>(properties, [])
  if (!values.length) return 'DEFAULT_SKU'
  // A kind is looked up among the product's skuParams; one that is not found there gets an empty
  // name and keeps its value and id.
  const nameOf = (kind: unknown) =>
    skuParams.find(({ id }) => same(id, kind as Loose))?.paramName ?? ''
  return JSON.stringify(values.map(({ id, value }) => ({ name: nameOf(id), value, id })))
}

/**
 * Without a cost price, 60% of the sale price stands in, rounded to whole cents: 19.99 is 1999
 * cents, 1199.4 rounds to 1199, which gives 11.99. A missing market price shows the sale price. An
 * empty string from a draft is left as it is, because ?? replaces only null and undefined. setSkus
 * also reads this list to recognise SKUs that are sent again.
 */
export const skusOf = (product: ShopProduct): BusinessSku[] =>
  product.skus.map((sku) => ({
    id: sku.skuId,
    stock: sku.stock,
    salePrice: sku.salePrice,
    costPrice: sku.costPrice ?? yuan(Math.round(cents(sku.salePrice) * 0.6)),
    marketPrice: sku.marketPrice ?? sku.salePrice,
    properties: namedValues(product, sku),
    skuPic: sku.skuPic ?? '',
    state: 1,
    isDefault: 1,
  }))

export function businessRecord(call: Call, product: ShopProduct): BusinessProduct {
  const { rows } = call
  // A product without a list of categories counts as filed under its single categoryId.
  const filed = product.categoryIds ?? [product.categoryId]
  const limited = product.merchantIds ?? []
  return {
    id: product.id,
    title: product.title,
    brief: product.brief ?? '',
    text: product.detail ?? '',
    pic: product.pic,
    imgList: product.images ?? [],
    productForm: product.productForm ?? 1,
    isOtc: product.isOtc ?? 0,
    label: product.label ?? '',
    productNumber: product.productNumber ?? '',
    skuList: skusOf(product),
    categoryList: rows(categories)
      .filter(({ id }) => filed.includes(id))
      .map(({ id, title }) => ({ id, name: title })),
    merchantCategoryList: windowsOf(call, product, storeOfProduct(call, product)).map(
      ({ id, name }) => ({
        id,
        name,
      }),
    ),
    isTimely: product.isTimely ?? 0,
    deliverWay: product.deliverWay ?? '[]',
    freightId: product.freightId,
    secondaryCard: cardOf(product),
    fictitiousRule: product.fictitiousRule,
    limitStoreList: rows(stores)
      .filter(({ id }) => limited.some((each) => same(each, id)))
      .map(({ id, title }) => ({ id, title })),
    state: product.state ?? 0,
    draft: product.isDraft ? 1 : 0,
  }
}

export function productRow(product: ShopProduct): ProductRow {
  const range = (amounts: (Loose | undefined)[]) => {
    // Missing and zero amounts drop out before the range is taken, so 0, 12.00 and 8.50 give 8.50
    // to 12.00. Without this a single unpriced SKU would pull the minimum down to nothing.
    const known = amounts.filter((amount) => cents(amount)).map(cents)
    return known.length ? [yuan(Math.min(...known)), yuan(Math.max(...known))] : []
  }
  // With no priced SKU the range is empty: the minimum becomes '0.00' and the maximum stays
  // undefined.
  const [minSalePrice = '0.00', maxSalePrice] = range(product.skus.map((sku) => sku.salePrice))
  const [minMarketPrice, maxMarketPrice] = range(product.skus.map((sku) => sku.marketPrice))
  // For a deleted product deletedFrom takes precedence over state in the row.
  return {
    id: product.id,
    pic: product.pic,
    title: product.title,
    brief: product.brief,
    state: product.deletedFrom ?? product.state ?? 0,
    failedMsg: product.failedMsg,
    stock: pieces(product),
    minSalePrice,
    maxSalePrice,
    minMarketPrice,
    maxMarketPrice,
    minCommission: product.commission,
    maxCommission: product.commission,
  }
}

/** What it says of its specification becomes names and values, whatever was sent. */
function asSku(sent: Partial<SentSku>): SentSku {
  const values = sentRecords<SkuProperty & { name: string }>(sent.properties).map((each) => ({
    name: text()(each.name),
    value: text()(each.value),
    id: sentValues([each.id])[0],
  }))
  // DEFAULT_SKU marks a SKU without any specification; namedValues writes the same word when it
  // finds no values.
  const properties = values.length ? JSON.stringify(values) : 'DEFAULT_SKU'
  return { ...(sent as SentSku), properties }
}

/** A draft may lack what a product needs to be sold: what is empty stays so. */
function readSku(row: SentSku, former: StockedSku | undefined, isDraft: boolean): StockedSku {
  // A row that leaves out its stock keeps the former figure; an empty string counts as sent and
  // does not fall back.
  const sent: Record<string, unknown> = { ...row, stock: row.stock ?? former?.stock }
  // Wraps a field's check: in a draft an empty value passes as '' without being checked, and in
  // every other case the check runs as usual.
  const given =
    <T>(field: Field<T>): Field<T | ''> =>
    (value) =>
      isDraft && !text()(value) ? '' : field(value)
  const amount = (message: string) => given((value) => yuan(money(message, 0)(value)))
  const read = readRecord(sent, {
    stock: given(count('库存不能为空', 0)),
    salePrice: amount('销售价不能为空'),
    costPrice: amount('成本价不能为空'),
    marketPrice: amount('划线价不能为空'),
    skuPic: text('', 1000),
  })
  // This skuId is provisional, and NaN for a row without an id; setSkus replaces it with the known
  // id or a new one.
  return {
    ...read,
    skuId: Number(row.id),
    properties: row.properties,
  }
}

/** What customers choose from, in the order in which it turns up. */
function choicesOf(rows: SentSku[]): SkuParam[] {
  // Keyed by name, so rows of red/S and red/M yield one kind with red and another with S and M. A
  // Map keeps the place of a key that is set again, which preserves the order of first appearance.
  const kinds = new Map<string, SkuParam>()
  for (const { name, value, id } of rows.flatMap(valuesOf)) {
    // A kind without a usable id takes the number of kinds found before it: 0 for the first, 1 for
    // the second.
    const kind = kinds.get(name) ?? { id: Number(id) || kinds.size, paramName: name, params: [] }
    if (!kind.params.includes(value)) kind.params.push(value)
    kinds.set(name, kind)
  }
  return [...kinds.values()]
}

/** Takes over the SKUs of a product; a known one keeps its id and what else is known of it. */
export function setSkus(call: Call, product: ShopProduct, sent: unknown, isDraft = false): void {
  const rows = sentRecords(sent).map(asSku)
  // Holds for drafts too: they may leave prices empty, but not the whole list.
  if (!rows.length) refuse('请至少保留一个规格')
  const skus = withKnownIds(rows, skusOf(product)).map((row) => {
    const former = product.skus.find(({ skuId }) => same(skuId, row.id ?? ''))
    const sku = readSku(row, former, isDraft)
    // A members' price survives only while it is below the new sale price. With 8.00 for members,
    // a sale price of 10.00 keeps it, and one of 8.00 drops it.
    const isCheaper = cents(former?.membersPrice) < cents(sku.salePrice)
    return {
      ...sku,
      skuId: former?.skuId ?? call.newId(),
      membersPrice: isCheaper ? former?.membersPrice : undefined,
    }
  })
  // Both are written together because the choices must describe the same rows as the SKUs, and
  // only after every row has been read.
  Object.assign(product, { skus, skuParams: choicesOf(rows) })
}

/**
 * Ids that fail the check are dropped silently; the rest come back as numbers, in the order sent.
 */
const known = (ids: unknown, isKnown: (id: Loose) => boolean): number[] =>
  sentValues(ids).filter(isKnown).map(Number)

/** What a product keeps under the names that the form has for it. */
type KeptFields = Record<
  Exclude<keyof ProductFields, 'id' | 'text' | 'imgList' | 'skuList'>,
  unknown
>

/** Creates a product, or changes one; either waits for the platform, or among the drafts. */
export function saveProduct(call: Call): ShopProduct {
  const { rows, data, newId } = call
  const sent = data as SentProduct
  const isDraft = isOn(sent.draft)
  const managed = askedStores(call, undefined)
  const fields = readFields(call, {
    title: text('请填写商品标题', 60),
    brief: text('', 100),
    pic: text('请上传商品封面图', 1000),
    label: text('', 200),
    productNumber: text('', 60),
  })
  const categoryIds = known(sent.categoryList, (id) =>
    rows(categories).some((each) => same(each.id, id)),
  )
  const shown = known(sent.merchantCategoryList, (id) =>
    managed.includes(findWindow(call, id)?.merchantId ?? 0),
  )
  // Unknown ids are already gone, so a form that names only unknown categories is refused like one
  // that names none.
  if (!categoryIds.length) refuse('请选择商品分类')
  if (!shown.length) refuse('请选择橱窗分类')
  // The first window decides which store owns the product, so this has to follow the check that
  // shown is not empty.
  const owner = rows(stores).find(({ id }) => id === findWindow(call, shown[0])!.merchantId)!
  const limits = known(sent.limitStoreList, (id) => rows(stores).some((each) => same(each.id, id)))
  const isService = same(sent.productForm, 2)

  const former = sent.id ? openProduct(call, sent.id) : undefined
  // For a known product this is the row in the table itself, so what follows changes it in place.
  const product: ShopProduct = former ?? {
    id: newId(),
    title: '',
    pic: '',
    categoryId: 0,
    orgType: Number(owner.organizationType) || 6,
    attrs: [],
    traits: {},
    skus: [],
    skuParams: [],
    parameters: [],
    sellStock: 0,
    maxBuy: 0,
    mode: 1,
  }
  // The explicit refusals lie before this call or inside it, so a refused form leaves none of the
  // fields below half written.
  setSkus(call, product, sent.skuList, isDraft)
  const { fictitiousRule } = sent
  // Each save sets state back to 0 and clears failedMsg. The default store's products keep no
  // merchantId, which storeOfProduct resolves again on reading. Store limits last only for a
  // service, whereas another product keeps the card it had.
  const kept = {
    ...fields,
    detail: String(sent.text ?? ''),
    images: sentValues(sent.imgList).map(String),
    brandName: product.brandName ?? owner.titleBrief ?? owner.title,
    productForm: Number(sent.productForm) || 1,
    isOtc: Number(sent.isOtc) || 0,
    isTimely: Number(sent.isTimely) || 0,
    deliverWay: String(sent.deliverWay || '[]'),
    freightId: Number(sent.freightId) || undefined,
    secondaryCard: isService ? sent.secondaryCard : product.secondaryCard,
    fictitiousRule: fictitiousRule
      ? {
          openMode: fictitiousRule.openMode,
          params: JSON.stringify(fictitiousRule.params satisfies Opened),
        }
      : product.fictitiousRule,
    merchantIds: isService && limits.length ? limits : undefined,
    merchantId: isOn(owner.isDefault) ? undefined : owner.id,
    categoryId: categoryIds[0],
    categoryIds,
    windowIds: shown,
    state: 0,
    failedMsg: undefined,
    isDraft,
  } satisfies KeptFields & Record<string, unknown>
  // Keys that are undefined are copied as well, and this is what clears an old failedMsg,
  // freightId or merchantIds.
  Object.assign(product, kept)
  // A new product enters the table only now, at the front; a known one is already there.
  if (!former) rows(products).unshift(product)
  return product
}
