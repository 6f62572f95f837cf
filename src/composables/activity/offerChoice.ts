import { ref } from 'vue'
import type { Activity } from '@/records/activity'
import type { Loose } from '@/records/loose'
import type { Product } from '@/records/product'

/** What a page knows of the offer that it is about. */
export const offerFields = () => ({
  act: undefined as Activity | undefined,
  /** The product with price, limit and pieces of the activity; `own` keeps its own price. */
  pro: undefined as Product | undefined,
  own: undefined as Pick<Product, 'salePrice' | 'actualPrice'> | undefined,
})

/** What the chooser is open for. */
interface Choice {
  product: Product
  /** At the activity's price, not at the product's own. */
  isOffer: boolean
  isShowCart: boolean
}

/** Which SKU of an offer is bought, and how many: at the activity's price or at the product's own. */
export function useOfferChoice(data: ReturnType<typeof offerFields>, isOnlyLooking: () => boolean) {
  const choice = ref<Choice>()

  /** Opens the chooser at the activity's price. */
  function choose(isShowCart: boolean): void {
    if (isOnlyLooking()) return
    const product = { ...data.pro!, prepaymentConfigure: undefined }
    choice.value = { product, isShowCart, isOffer: true }
  }

  /** Opens it at this price of the product's own: an ordinary purchase. */
  function chooseAlone(salePrice: Loose | undefined): void {
    if (isOnlyLooking()) return
    const product = { ...data.pro!, salePrice: salePrice ?? data.own!.salePrice }
    choice.value = { product, isShowCart: false, isOffer: false }
  }

  /** The page's own line of choices follows; each SKU can be an offer of its own. */
  function chosen({ properties, skuId, actId }: Product): void {
    Object.assign(data.pro!, { properties, skuId })
    if (actId && choice.value?.isOffer) data.act!.id = Number(actId)
  }

  function added({ quantity }: { quantity: number }): void {
    data.pro!.count = Number(data.pro!.count ?? 0) + quantity
  }

  return { choice, choose, chooseAlone, chosen, added }
}
