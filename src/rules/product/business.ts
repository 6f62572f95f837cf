/*
 * Holds the codes and labels that a product form offers, and carries a product between the
 * server's record and that form. productInfoOf fills a ProductInfo from a record, with newProduct
 * supplying the fallbacks, and productRecord turns it back into what is sent. productProblem names
 * the first thing that is lacking; productRecord checks nothing itself, so it has to be asked
 * separately. The small functions at the end build texts for display.
 */
import type {
  BusinessProduct,
  BusinessSku,
  CardRule,
  Named,
  Opened,
  SentProduct,
  WindowCategory,
} from '@/records/businessProduct'
import type { Loose } from '@/records/loose'
import { CITY, COURIER, MAIL, PICKUP } from '../delivery'
import { readJson, same } from '../loose'
import {
  plainSku,
  skuColumns,
  skuLabel,
  skuProblem,
  withKnownIds,
  withTypedStock,
} from './specification'

/** A business's own products: what can be chosen, and how the form and the server speak of them. */

export const GOODS = 1
export const SERVICE = 2
export const ONLINE = 3

export const productForms = [
  {
    value: GOODS,
    label: '实物产品',
    note: '支持快递、自提、同城配送、商家配送',
  },
  { value: SERVICE, label: '线下服务', note: '支持线下扫码核销' },
  { value: ONLINE, label: '虚拟产品', note: '支持激活码、API激活' },
]
/**
 * The code of a class is its place in this list, so 常规类 is 0 and 食品类 is 4. Inserting or reordering
 * names changes what saved codes mean; new ones belong at the end.
 */
export const goodsClasses = ['常规类', '处方药', '非处方药', '医疗器械', '食品类', '海外代购'].map(
  (label, value) => ({ value, label }),
)
/**
 * The order here is also the order in which productRecord sends the chosen ways, and a way that is
 * missing here is dropped there.
 */
export const deliveryWays = [
  { value: MAIL, label: '邮寄' },
  { value: PICKUP, label: '自提' },
  { value: CITY, label: '同城配送' },
  { value: COURIER, label: '自主配送' },
]
export const cardRules = [
  { value: 1, label: '不生成' },
  { value: 2, label: '自动生成' },
  { value: 3, label: '手动生成' },
]
export const BY_API = 2
export const BY_ITSELF = 3
export const openModes = [
  { value: 1, label: '激活码' },
  { value: BY_API, label: 'API' },
  { value: BY_ITSELF, label: '自动完成' },
]
export const COUPON = 1
export const MEMBERSHIP = 2
export const openTypes = [
  { value: COUPON, label: '优惠券' },
  { value: MEMBERSHIP, label: '会员' },
]

/** The states of a product; 0 reads otherwise among the deleted ones. */
export const productStates: Record<string, string> = {
  0: '待审核',
  1: '已上架',
  2: '已下架',
  4: '审核失败',
}

/** The product that lies in the form; its sub-pages write into it. */
export interface ProductInfo {
  productForm: Loose
  isOtc: Loose
  title: string
  pic: string
  imageList: string[]
  describe: string
  detail: string
  moreSpecification: BusinessSku[]
  label: string
  productNumber: string
  categoryList: Named[]
  merchantCategoryList: Named[]
  isTimely: Loose
  /**
   * Plain numbers, since productRecord looks the codes up with includes, which doesn't match "1"
   * with 1.
   */
  deliverWay: number[]
  freightId?: Loose
  /** A service is for some stores only. */
  isLimited: Loose
  limitStoreList: { id: Loose; title: string }[]
  secondaryCard: CardRule
  fictitiousRule: { openMode: Loose; params: Opened }
}

/**
 * Each call builds new arrays and objects, so two forms never write into the same lists. There is
 * one plain SKU from the start, which productProblem checks as the only one.
 */
export const newProduct = (productForm: Loose = GOODS): ProductInfo => ({
  productForm,
  isOtc: 0,
  title: '',
  pic: '',
  imageList: [],
  describe: '',
  detail: '',
  moreSpecification: [plainSku()],
  label: '',
  productNumber: '',
  categoryList: [],
  merchantCategoryList: [],
  isTimely: 0,
  deliverWay: [MAIL],
  freightId: undefined,
  isLimited: 0,
  limitStoreList: [],
  secondaryCard: { cardRule: 1, cardExpire: '' },
  fictitiousRule: { openMode: 1, params: { openId: '', openType: COUPON } },
})

/** The form's fields, as their keeper knows them. */
export const fieldNames = {
  productForm: '商品类型',
  isOtc: '商品分类',
  title: '商品标题',
  pic: '封面图',
  describe: '商品描述',
  detail: '商品详情',
  ...skuColumns,
  skuPic: '规格图片',
  productNumber: '商品货号',
  label: '商品标签',
  freightId: '运费模板',
  isLimited: '适用门店',
  cardRule: '生成次卡',
  cardExpire: '次卡有效期(天)',
  fictitiousRule: '激活方式',
}

/** What stands in one of them, where it is a code or a SKU. */
export function fieldText(value: unknown, field: string): string | undefined {
  const choices: Record<string, { value: Loose; label: string }[]> = {
    productForm: productForms,
    isOtc: goodsClasses,
    cardRule: cardRules,
    fictitiousRule: openModes,
  }
  // This field has no list of choices, so it is answered first; whatever isn't 1 reads as all
  // stores.
  if (field === 'isLimited') return same(value as Loose, 1) ? '部分门店' : '全部'
  // The shape of the value decides: properties mark a SKU, and openMode marks an activation rule.
  // The fallback to an empty object lets null and undefined be taken apart.
  const { properties, openMode } = (value ?? {}) as Partial<BusinessSku & { openMode: Loose }>
  if (properties) return skuLabel({ properties })
  // For { openMode: 2 } under fictitiousRule the code is 2 and the text "API". A plain value is
  // its own code, and a field without choices gives undefined.
  const code = openMode ?? (value as Loose)
  return choices[field]?.find((choice) => same(choice.value, code))?.label
}

/**
 * Only the fields listed here reach the form; whatever else the server's SKU carries is dropped.
 * The id stays with it, and isDefault becomes 1 whatever it was.
 */
const inForm = ({ id, stock, salePrice, costPrice, marketPrice, ...sku }: BusinessSku) => ({
  id,
  stock,
  salePrice,
  costPrice,
  marketPrice,
  properties: sku.properties,
  skuPic: sku.skuPic,
  state: sku.state,
  isDefault: 1,
})

/** A product of the server, laid into the form. */
export function productInfoOf(record: BusinessProduct): ProductInfo {
  const fresh = newProduct(record.productForm)
  // The ways arrive as JSON text and may hold strings: '["1","2"]' becomes [1, 2]. An empty list
  // falls back to the way of a new product below.
  const ways = readJson<Loose[]>(record.deliverWay, []).map(Number)
  const { secondaryCard, fictitiousRule, skuList } = record
  return {
    productForm: fresh.productForm,
    isOtc: record.isOtc,
    title: record.title,
    pic: record.pic,
    imageList: record.imgList ?? [],
    describe: record.brief ?? '',
    detail: record.text ?? '',
    moreSpecification: skuList?.length ? skuList.map(inForm) : fresh.moreSpecification,
    label: record.label ?? '',
    productNumber: record.productNumber ?? '',
    categoryList: record.categoryList ?? [],
    merchantCategoryList: record.merchantCategoryList ?? [],
    isTimely: record.isTimely,
    deliverWay: ways.length ? ways : fresh.deliverWay,
    freightId: record.freightId,
    isLimited: record.limitStoreList?.length ? 1 : 0,
    limitStoreList: record.limitStoreList ?? [],
    secondaryCard: secondaryCard ?? fresh.secondaryCard,
    fictitiousRule: fictitiousRule
      ? { openMode: fictitiousRule.openMode, params: openedBy(fictitiousRule.params) }
      : fresh.fictitiousRule,
  }
}

/** What a purchase opens by itself. A product that went by codes begins with the choice of a new one. */
function openedBy(params: string | undefined): Opened {
  // The saved choice counts only with an openType. Without one the whole object is replaced, its
  // openId included, so the form starts on COUPON.
  const none = newProduct().fictitiousRule.params
  const opened = readJson(params, none)
  return opened.openType ? opened : none
}

const idsOf = (rows: { id: Loose }[]) => rows.map(({ id }) => id)

/** What the form holds, as the server takes it; the last is the product that is edited. */
export function productRecord(
  info: ProductInfo,
  draft: 0 | 1,
  { id, skuList }: Partial<BusinessProduct> = {},
): SentProduct & { state: 1 } {
  const { productForm, moreSpecification, secondaryCard, fictitiousRule } = info
  const isService = same(productForm, SERVICE)
  const { openMode, params } = fictitiousRule
  // Filtering the known ways, not the form's own, gives a fixed order without duplicates, however
  // the user ticked them.
  const ways = deliveryWays.map(({ value }) => value).filter((way) => info.deliverWay.includes(way))
  // What doesn't fit the kind of product is left out or overridden: a service goes out with PICKUP
  // alone whatever the form holds, and only a service sends its card rule. The SKUs of an edited
  // product pass through withKnownIds first, and withTypedStock works on that result; a new
  // product's go out as they are.
  return {
    ...(id && { id }),
    title: info.title,
    brief: info.describe,
    text: info.detail,
    pic: info.pic,
    imgList: info.imageList,
    productForm,
    isOtc: info.isOtc,
    label: info.label,
    productNumber: info.productNumber,
    skuList: skuList
      ? withTypedStock(withKnownIds(moreSpecification, skuList), skuList)
      : moreSpecification,
    categoryList: idsOf(info.categoryList),
    merchantCategoryList: idsOf(info.merchantCategoryList),
    isTimely: info.isTimely,
    deliverWay: JSON.stringify(isService ? [PICKUP] : ways),
    freightId: info.freightId,
    limitStoreList: isService && same(info.isLimited, 1) ? idsOf(info.limitStoreList) : [],
    ...(isService && { secondaryCard }),
    ...(same(productForm, ONLINE) && {
      fictitiousRule: {
        openMode,
        params: same(openMode, 1) ? { openId: '', openType: '' } : params,
      },
    }),
    state: 1,
    isExamine: 1,
    draft,
  }
}

/** What a product lacks to be kept as a draft, or to be published. */
export function productProblem(info: ProductInfo, draft: 0 | 1): string | undefined {
  // The second SKU is taken only to see whether there is one: skuProblem is asked just for a
  // product with a single SKU, and not for a draft.
  const [sku, second] = info.moreSpecification
  const isLimited = same(info.productForm, SERVICE) && same(info.isLimited, 1)
  // The order is the order in which problems are reported. A draft skips the carousel pictures and
  // the SKU, but still needs its title, cover, both categories and, for a limited service, a
  // store.
  const checks: [isMissing: boolean, message: string | undefined][] = [
    [!info.title.trim(), draft ? '草稿请先填写标题' : '请填写商品标题'],
    [!info.pic, '请上传商品封面图'],
    [!draft && !info.imageList.length, '请上传商品轮播图'],
    [!draft && !!sku && !second, sku && skuProblem(sku)],
    [!info.categoryList.length, '请选择商品分类'],
    [!info.merchantCategoryList.length, '请选择橱窗分类'],
    [isLimited && !info.limitStoreList.length, '请选择门店'],
  ]
  // A check counts only with a message, so a single SKU without a problem, whose message is
  // undefined, lets the search go on to the categories.
  return checks.find(([isMissing, message]) => isMissing && message)?.[1]
}

/** Where those of several stores stand together, each says whose it is. */
export const windowLabel = ({ name, storeName }: WindowCategory): string =>
  name && storeName ? `${name}（${storeName}）` : name || storeName || ''

/** "￥12", or "￥12~20" where the choices differ. */
export function priceRange(least: Loose | undefined, most: Loose | undefined): string {
  // A missing or zero upper price leaves just the lower one, and a missing lower price reads as 0.
  const end = most && !same(least, most) ? `~${most}` : ''
  return `￥${least ?? 0}${end}`
}
