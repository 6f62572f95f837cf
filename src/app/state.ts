import { reactive } from 'vue'
import type { RememberedRow } from '@/rules/order/cart'

/** What every page can reach as long as the app runs; nothing of it is stored. */
export const appState = reactive<{
  /** The tenant's colours: {} until they were asked for, null when the tenant has none. */
  mainStyle: Record<string, string> | null
  isLayerAd: boolean
  isredenvelopes: boolean
  unReadMessageNum: number
  /** What a customer has chosen in his cart, and what staff have chosen for theirs. */
  cart: { rows: RememberedRow[] }
  staffCart: { rows: RememberedRow[] }
}>({
  mainStyle: {},
  isLayerAd: true,
  isredenvelopes: true,
  unReadMessageNum: 0,
  cart: { rows: [] },
  staffCart: { rows: [] },
})
