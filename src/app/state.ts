import { reactive } from 'vue'

/** What every page can reach as long as the app runs; nothing of it is stored. */
export const appState = reactive<{
  /** The tenant's colours: {} until they were asked for, null when the tenant has none. */
  mainStyle: Record<string, string> | null
  isLayerAd: boolean
  isredenvelopes: boolean
  unReadMessageNum: number
}>({
  mainStyle: {},
  isLayerAd: true,
  isredenvelopes: true,
  unReadMessageNum: 0,
})
