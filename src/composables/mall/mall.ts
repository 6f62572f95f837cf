import { computed } from 'vue'
import { useConfig } from '@/app/config'
import { appState } from '@/app/state'
import { onShare, onShareTimeline, onShow } from '@/kit/page'
import type { Store } from '@/records/store'
import { seesPrices } from '@/rules/member/member'
import { currentTenant, currentUser, excludeSpecial, getStorage, isAuth } from '@/utils/request'
import { convertUrlObj } from '@/utils/util'
import { senderKeys } from '../material/landing'
import { useMallBlocks, type BlockKind, type Mall, type SHOW_PAGE } from './mallBlocks'

/** The fields of a mall page that its blocks and other pages know. */
export const mallFields = () => ({
  /** The next loading of the blocks is a full one; the store finder asks for it. */
  freshen: true,
  showPage: false,
  merchant: undefined as Store | undefined,
  /** While it is on no pop-up shows. */
  first: true,
  /** The question which store to buy from still waits. */
  storeShow: true,
})

/** What the two mall pages have in common: their blocks, the pop-ups above them, the card they share. */
export function useMall(
  kinds: (BlockKind | typeof SHOW_PAGE)[],
  data: ReturnType<typeof mallFields>,
  /** The page's store, as soon as it is decided. */
  store: () => Promise<Store | undefined>,
  /** The route that a shared card opens. */
  sharedRoute: string,
) {
  const { config } = useConfig()
  const blocks = useMallBlocks(kinds, data, store)

  const switchStoreShow = computed(() => !!Number(config.value.Index_Store_Confirm))
  const isEnvelopeDue = computed(() =>
    blocks.sections.value.some(({ block, content }) => block.module === 'red_envelopes' && content),
  )
  const mall = computed<Mall>(() => ({
    about: config.value,
    merchant: data.merchant,
    url: '',
    web: '',
    showsPrices: seesPrices(config.value, { isMember: false, isCertified: false }),
    first: data.first,
    storeShow: switchStoreShow.value && data.storeShow,
    iscouponAd: appState.isredenvelopes && isEnvelopeDue.value,
  }))

  onShow(() => void (data.first = getStorage('first') !== false))

  let audience = ''
  /** Whether another tenant or person than last time looks at the page; then everything loads anew. */
  function isNewAudience(): boolean {
    const now = `${currentTenant()} ${isAuth()}`
    if (now === audience) return false
    audience = now
    return (data.freshen = true)
  }

  const title = () => {
    const store = data.merchant?.title
    const name = store && store !== '默认门店' ? store : config.value.CONFIG_PROJECT_TITLE
    return `${excludeSpecial(currentUser()?.nickName) ?? ''}为你推荐${name ?? ''}`
  }
  const query = () => convertUrlObj({ isShare: true, ...senderKeys() })
  onShare(() => ({ title: title(), path: `${sharedRoute}?${query()}` }))
  onShareTimeline(() => ({ title: title(), query: query() }))

  return { ...blocks, mall, isNewAudience }
}
