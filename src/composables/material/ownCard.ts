import { computed } from 'vue'
import { navigateTo } from '@/kit/pages'
import type { Card } from '@/records/card'
import { currentUser, public as settings, sayWhy } from '@/utils/request'
import { useRecord } from '../record'

/** The user's own business card, for pages that show it or send it on. */
export function useOwnCard() {
  const card = useRecord<Card>('/api/v3/visiting/card/userInfo')

  /** Answers his card, fresh; whoever has none yet is led to where he makes one. */
  async function checkSettingCard(): Promise<Card | undefined> {
    const own = await card.load()
    if (card.isMissing) navigateTo('/card/not/not')
    else sayWhy(card.failure)
    return own
  }

  /** As others see it; what he has not written on it yet is taken from his account. */
  const shownCard = computed(() => {
    const { realName, nickName, mobile, avatar } = currentUser() ?? {}
    const own = card.value
    return {
      ...own,
      realName: own?.realName || realName || nickName,
      phone: own?.phone || mobile,
      imageMap: own?.imageMap || avatar,
      qrCode: own?.qrCode || `${settings.picUrls}vellmoor/wechat.png`,
    }
  })
  return { card, shownCard, checkSettingCard }
}
