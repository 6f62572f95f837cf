import type { Loose } from './loose'
import type { Supplier } from './supplier'

/** A product of the mall. Lists carry the first part; the rest comes with the detail. */
export interface Product {
  id: number
  title: string
  brief?: string
  brandName?: string
  pic: string
  salePrice: Loose
  /** What this customer pays: the member price for members, else the sale price. */
  actualPrice?: Loose
  membersPrice?: Loose
  marketPrice?: Loose
  minSalePrice?: Loose
  maxSalePrice?: Loose
  stock: Loose
  /** Pieces sold so far. */
  sellStock?: Loose
  /** What a promoter earns with one sold piece. */
  commission?: Loose
  /** 1 prescription drug, 5 cross-border. */
  isOtc?: Loose
  /** JSON text: the list of delivery-way codes. */
  deliverWay?: string | null
  /** Tags joined by ",". */
  label?: string
  /** Set on presale products only. */
  estimatedDeliveryTimeStr?: string
  /** The merchant who sells and ships it; missing when every store does. */
  merchantId?: Loose
  /** Marked by the app: delivered within the city. */
  isJs?: boolean

  images?: string[]
  /** Rich text. */
  detail?: string
  /** 1 on sale. */
  state?: Loose
  /** 1 physical goods, 2 service used at a store, 3 online activation. */
  productForm?: Loose
  isTimely?: Loose
  /** The stores where a service can be used; all when empty. */
  merchantIds?: Loose[]
  propertiesList?: { value: string }[]
  /** The chosen specification values, joined for show. */
  properties?: string
  skuId?: Loose
  /** Pieces of the stock that are paid and not yet taken off it. */
  payQuantity?: Loose
  maxBuy?: Loose
  /** 2: priced in points and money. */
  mode?: Loose
  integral?: Loose
  prepaymentConfigure?: Prepayment
  isVipProduct?: Loose
  /** 1: only members of the levels in `vipLevelId` may buy. */
  isLimitVip?: Loose
  vipLevelId?: string
  supplierModel?: Pick<Supplier, 'id' | 'name' | 'businessScope'>
  /** 1: the customer was brought by a promoter himself and earns the second of the commissions. */
  isMeCommission?: Loose
  oneCommission?: Loose
  twoCommission?: Loose
  /** What the customer's own small shop earns with a sold piece. */
  serviceShopRate?: Loose
  /** His small shop offers it. */
  isJoinShop?: Loose | boolean
  /** The activity's offer that it is bought through. */
  actId?: Loose
  /** Pieces in the customer's cart, of whatever product. */
  count?: Loose
  isCollect?: Loose | boolean
}

export interface Prepayment {
  /** "fq": paid in instalments. */
  payMethod: Loose
  stagesNumber?: Loose
  isSupportPrepayment?: Loose
  prepayment?: Loose
}

/** Products sold together, at one of several prices. */
export interface Bundle extends Product {
  /** How many bundles there are. */
  quantity: Loose
  priceList?: PriceTier[]
  nodeList?: BundleItem[]
  /** Bundles sold so far. */
  sellQuantity?: Loose
  /** The pictures of its page. */
  imageList?: string[]
  /** Its description, rich text. */
  text?: string
}

/** So many pieces of one SKU in each bundle. */
export interface BundleItem {
  productId: number
  product: Pick<Product, 'id' | 'pic' | 'title' | 'productForm' | 'deliverWay'>
  productSku: Pick<Sku, 'properties' | 'salePrice'>
  /** What one piece costs inside the bundle. */
  price: Loose
  quantity: number
  /** Stores where a service can be used. */
  merchantCount?: number
}

/** `title` says what the price is for. */
export interface PriceTier {
  id: number
  title: string
  salePrice: Loose
}

/** One buyable choice of a product, with a price and stock of its own. */
export interface Sku {
  skuId: number
  /** JSON text of `SkuProperty[]`; -1 or "DEFAULT_SKU" on a product without choices. */
  properties: string | -1
  skuPic?: string
  stock: Loose
  salePrice: Loose
  actualPrice: Loose
  membersPrice?: Loose
  marketPrice?: Loose
  /** The activity product, when the SKUs were asked for an activity. */
  apId?: number
}

/** `id` names the parameter group, `value` the chosen text of it. */
export interface SkuProperty {
  id: Loose
  value: string
}

/** A group of choices: "颜色" with its values. */
export interface SkuParam {
  id: number
  paramName: string
  params: string[]
}

/** A line of the product's data sheet. */
export interface Parameter {
  name: string
  value: string
}
