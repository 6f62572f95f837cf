/*
 * Lets a page recommend the brand through a friend share, a timeline share and a poster sheet,
 * each carrying the user's id and the tenant. Sharing with a friend or opening the poster first
 * tries to enrol the user as an officer. The outcome lands in the page's own `data.isOfficer`,
 * which keeps a later share from enrolling again.
 */
import { computed } from 'vue'
import { useBehaviour } from '@/action_sdk/pageHooks'
import { useConfig } from '@/app/config'
import { useShareSheet } from '@/composables/material/shareSheet'
import { useRequest } from '@/composables/request'
import { onShare, onShareTimeline } from '@/kit/page'
import { currentTenant, currentUser, isLogins, public as settings } from '@/utils/request'

/** Every way to recommend the brand. Whoever does so for the first time becomes an officer by it. */
export function useRecommending(data: { isOfficer: boolean }) {
  const { config } = useConfig()
  const { postRequest } = useRequest()
  const behaviour = useBehaviour()

  // Visitors and officers are passed over. A refused reply leaves `isOfficer` false, so the next
  // share tries again.
  async function enrol(): Promise<void> {
    if (!currentUser()?.id || data.isOfficer) return
    const reply = await postRequest('/api/v3/brand/recommend/officer/add')
    data.isOfficer = reply.ok
  }

  const picture = computed(() =>
    String(
      config.value.brand_recommend_poster ||
        `${settings.picUrls}vellmoor/brand_recommend_poster.png`,
    ),
  )
  // User 12 at tenant `a` gives `userId=12&appId=a`; for a visitor the first part is dropped, not
  // sent empty.
  const card = () => {
    const { id, nickName = '' } = currentUser() ?? {}
    return {
      title: `${nickName}给你分享了${config.value.CONFIG_PROJECT_TITLE ?? ''}`,
      imageUrl: picture.value,
      query: [id && `userId=${id}`, `appId=${currentTenant()}`].filter(Boolean).join('&'),
    }
  }
  onShare(() => {
    // Not awaited, because the handler has to return its card at once.
    void enrol()
    behaviour.SEND_SHARE_FN()
    const { query, ...rest } = card()
    return { ...rest, path: `/pages/tabBar/index?${query}` }
  })
  onShareTimeline(card)

  const { shared, openShare } = useShareSheet(
    () => JSON.stringify({ userId: currentUser()?.id, appId: currentTenant() || undefined }),
    'pages/tabBar/index',
  )
  async function openPoster(): Promise<void> {
    await enrol()
    if (isLogins()) behaviour.SEND_SHARE_FN()
    await openShare()
  }

  return { shared, picture, openPoster }
}
