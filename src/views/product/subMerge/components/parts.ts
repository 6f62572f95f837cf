import { computed, reactive } from 'vue'
import { useKept } from '@/composables/kept'
import { useRequest } from '@/composables/request'
import { useAppEvent } from '@/kit/appEvents'
import { showModal } from '@/kit/dialogs'
import { navigateTo } from '@/kit/pages'
import type { BundleItem } from '@/records/product'
import type { Store } from '@/records/store'
import { MAIL, PICKUP } from '@/rules/delivery'
import { same } from '@/rules/loose'
import { bundleWays, wayOfPart, type BundleWay } from '@/rules/order/bundle'

export interface Part extends BundleItem {
  way?: BundleWay
  /** The stores where it can be fetched, and the chosen one. */
  nearbyList?: Store[]
  merchant?: Store
}

/** The products of a bundle, by the way each of them reaches its buyer; some he fetches at stores. */
export function useParts(data: { parts: Part[] }) {
  const { getRequest } = useRequest()
  /** The stores that the buyer has chosen himself, by the product that he fetches there. */
  const own = reactive({
    stores: {} as Record<number, Store>,
    /** The product whose store is being changed. */
    changing: undefined as number | undefined,
  })
  useKept(own)

  const by = (way: BundleWay) => data.parts.filter((part) => part.way === way)
  const groups = computed(() =>
    (Object.keys(bundleWays) as BundleWay[])
      .map((way) => ({ way, name: bundleWays[way], parts: by(way) }))
      .filter(({ parts }) => parts.length),
  )
  const mailed = computed(() => by('mail'))
  const fetched = computed(() => by('pickup'))

  function take(items: BundleItem[]): void {
    data.parts = items.map((item) => ({ ...item, way: wayOfPart(item) }))
    void askStores()
  }

  /** Asks for the stores of those that have none yet. */
  const askStores = () =>
    Promise.all(fetched.value.map((part) => part.merchant || loadStores(part)))

  async function loadStores(part: Part): Promise<void> {
    const { productId } = part
    const asked = { productId, isBusiness: 1 }
    const reply = await getRequest<Store[] | null>('/api/merchant/allToProduct', asked)
    if (!reply.ok) return
    part.nearbyList = reply.data ?? []
    part.merchant ??= own.stores[part.productId] ?? part.nearbyList[0]
  }

  function choose(part: Part, store: Store): void {
    own.stores[part.productId] = part.merchant = store
  }

  function changeStore(part: Part): void {
    const { productId } = part
    own.changing = productId
    navigateTo('/merchant/nearby/nearby', { productId, productChoose: true })
  }

  useAppEvent('productChooseMerchant', async (store: Store) => {
    const { changing } = own
    if (!changing) return
    own.changing = undefined
    // After a reload the parts may still be on their way, and take it up when they come.
    own.stores[changing] = store
    for (const part of fetched.value) if (part.productId === changing) part.merchant = store
    const isHere = ({ id }: Store) => same(id, store.id)
    const others = fetched.value.filter(
      ({ merchant, nearbyList }) => nearbyList?.some(isHere) && !(merchant && isHere(merchant)),
    )
    if (!others.length) return
    const content = '有其他产品可在该门店一同下单，是否切换至该门店？'
    if ((await showModal({ content })).confirm) others.forEach((part) => choose(part, store))
  })

  /** How each of them is delivered, as the order says it. */
  const deliveries = () => [
    ...fetched.value.map(({ product, merchant }) => ({
      productId: product.id,
      mode: PICKUP,
      merchantId: merchant?.id,
    })),
    ...mailed.value.map(({ product }) => ({ productId: product.id, mode: MAIL, merchantId: null })),
  ]

  return { groups, mailed, fetched, take, askStores, changeStore, deliveries }
}
