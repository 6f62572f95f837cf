import { computed, ref, shallowRef, watch } from 'vue'
import { useConfig } from '@/app/config'
import { useRequest } from '@/composables/request'
import { useOwnReading } from '@/composables/signedIn'
import { showToast } from '@/kit/dialogs'
import type { Loose } from '@/records/loose'
import type { Product, Sku, SkuParam } from '@/records/product'
import type { Store } from '@/records/store'
import { isOn, same } from '@/rules/loose'
import { paidPrice } from '@/rules/product/price'
import {
  choiceOf,
  choiceText,
  findSku,
  firstInstalment,
  isBelowMinimum,
  shortage,
  type Choice,
} from '@/rules/product/sku'
import { storeIds } from '@/utils/merchant'
import type { Data } from '@/utils/request'

interface Offered {
  /** The host's own record. */
  product: Product
  merchantId?: Loose
  merchant?: Store
  /** The campaign that the product is bought in. */
  actId?: Loose
  /** The offer of that campaign, where the SKUs don't name theirs. */
  activityId?: Loose
  /** Pieces that are left of it, however many the SKU has. */
  left?: number
}

/**
 * The choice of one SKU among those of a product. What is chosen is written into the host's product
 * record, so that the host's own price and line of choices follow.
 */
export function useSkuChoice(
  offered: Offered,
  { chosen, close }: { chosen: (product: Product) => void; close: () => void },
) {
  const { getRequest, postRequest } = useRequest()
  const { config, fetchConfig } = useConfig()
  const isShowPop = ref(false)
  const skuList = shallowRef<Sku[]>([])
  const skuParam = shallowRef<SkuParam[]>([])
  const choice = ref<Choice>({})
  const sku = shallowRef<Sku>()

  const stock = computed(() =>
    Math.min(
      Number((skuList.value.length ? sku.value?.stock : offered.product.stock) ?? 0),
      offered.left ?? Infinity,
    ),
  )
  const activityId = computed(() =>
    skuList.value.length ? (sku.value?.apId ?? skuList.value[0]!.apId) : offered.activityId,
  )

  const load = useOwnReading(async () => {
    const { product, merchantId, actId } = offered
    const query = { id: product.id, merchantId, actId }
    const [skus, params] = await Promise.all([
      getRequest<Sku[] | null>('/api/product/sku', query, true),
      getRequest<SkuParam[] | null>('/api/product/skuParam', query, true),
    ])
    if (!skus.ok || !params.ok) return close()
    skuList.value = skus.data ?? []
    skuParam.value = params.data ?? []
    sku.value = skuList.value.find(({ skuId }) => same(skuId, product.skuId))
    if (skuList.value.length) product.marketPrice = skuList.value[0]!.marketPrice
    // Who has signed in to buy finds what he had chosen, at his own prices.
    const former = findSku(skuList.value, choice.value)
    const first = [former, ...skuList.value].find((row) => Number(row?.stock) > 0)
    if (skuParam.value.length && first) {
      choice.value = choiceOf(first)
      take(first)
    }
    isShowPop.value = true
  })
  void load()
  // The host has read its record anew: it says nothing of the choice yet.
  watch(
    () => offered.product,
    () => sku.value && stock.value > 0 && take(sku.value),
  )
  void fetchConfig()

  function chooseSku(group: SkuParam, value: string) {
    choice.value = { ...choice.value, [group.id]: value }
    sku.value = findSku(skuList.value, choice.value)
    if (sku.value && stock.value > 0) take(sku.value)
    else showToast('库存不足')
  }

  function take(row: Sku) {
    sku.value = row
    const { product } = offered
    const { skuId, marketPrice, actualPrice, salePrice, membersPrice = product.membersPrice } = row
    const prices = { marketPrice, actualPrice, membersPrice }
    Object.assign(product, { skuId, ...prices, properties: choiceText(row) })
    // An activity keeps its own price.
    if (activityId.value) product.actId = activityId.value
    else product.salePrice = salePrice
    const plan = product.prepaymentConfigure
    if (same(plan?.payMethod, 'fq')) plan!.prepayment = firstInstalment(row, plan!, config.value)
    chosen(product)
  }

  const groups = computed(() =>
    skuParam.value.map((group) => ({
      name: group.paramName,
      values: group.params,
      chosen: group.params.indexOf(choice.value[group.id] ?? ''),
      onChoose: (index: number) => chooseSku(group, group.params[index]!),
    })),
  )

  /** The host's store sells it; a small shop of that store earns by it. */
  function store() {
    const { merchantId, merchant } = offered
    const current = storeIds(merchant)
    return !merchantId || same(current.merchantId, merchantId) ? current : { merchantId }
  }

  /** So many pieces of the choice as they are sent, or nothing when they cannot be bought. */
  function lineOf(quantity: number) {
    const { product } = offered
    if (!quantity) return showToast('请输入商品数量')
    if (!stock.value) return showToast('库存不足')
    const refusal = shortage(product, stock.value, quantity)
    if (refusal) return showToast(refusal)
    return {
      ...store(),
      skuId: product.skuId,
      productId: product.id,
      quantity,
      activityId: activityId.value,
    }
  }

  /** What was refused can be tried again in the open sheet, also by whoever has to sign in first. */
  async function buy<T>(path: string, line: Data, bought: (answer: T) => void): Promise<void> {
    const reply = await postRequest<T>(path, line, true)
    if (!reply.ok) return
    bought(reply.data)
    close()
  }

  /** Whether so many make an order that the tenant takes. */
  function reachesMinimum(quantity: number): boolean {
    const { Min_Order_Money: minimum, show_membership_price } = config.value
    const { product } = offered
    const isForMembers = isOn(show_membership_price) && !activityId.value
    const price = isForMembers ? paidPrice(product) : product.salePrice
    return !isBelowMinimum(minimum, price, quantity) || showToast(`最小下单金额为${minimum}元`)
  }

  return { isShowPop, groups, sku, stock, activityId, lineOf, reachesMinimum, buy }
}
