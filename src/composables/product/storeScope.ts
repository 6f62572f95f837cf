import { computed } from 'vue'
import { useConfig } from '@/app/config'
import { navigateTo } from '@/kit/pages'
import type { Store } from '@/records/store'
import { isOn } from '@/rules/loose'
import { getStorage } from '@/utils/request'

/**
 * Where each store has prices and stock of its own, calls and routes name the store that they speak
 * of; the platform's default store goes without saying.
 */
export function useStoreScope(store: () => Partial<Store>) {
  const { config } = useConfig()
  const isOwn = computed(() => isOn(config.value.Is_Store_Price_Stock))
  const smallShop = () => getStorage<Store | ''>('smallShop') || undefined
  const named = () => (isOwn.value && !isOn(store().isDefault) ? store().id : undefined)
  /** Without a store nothing can be bought there. */
  const canOpen = () => !isOwn.value || !!smallShop() || !!store().id || isOn(store().isDefault)

  return {
    /** The store whose goods a list shows. */
    ofGoods: () => ({ merchantId: named() }),
    /** The store whose categories one level shows. */
    ofCategories: () => ({
      merchantId: isOwn.value ? (smallShop()?.merchantDTO?.id ?? store().id) : undefined,
    }),
    /** The same for all levels at once. */
    ofDirectory: () => ({
      merchantId: isOwn.value ? (smallShop()?.merchantDTO?.id ?? named()) : undefined,
    }),
    openProduct(id: number): void {
      const shop = isOwn.value ? smallShop() : undefined
      const keys = shop ? { merchantId: shop.merchantDTO?.id, shopId: shop.id } : {}
      if (canOpen()) navigateTo('/product/detail/detail', { id, merchantId: named(), ...keys })
    },
    openCategory({ id, title }: { id: number; title: string }): void {
      const keys = isOwn.value && smallShop() ? { smallShop: true } : { merchantId: named() }
      if (canOpen()) navigateTo('/product/list/list', { id, ...keys, title })
    },
  }
}

export type StoreScope = ReturnType<typeof useStoreScope>
