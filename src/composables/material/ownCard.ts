import { navigateTo } from '@/kit/pages'
import type { Card } from '@/records/card'
import { useRecord } from '../record'

/** The user's own business card, for pages that show it or send it on. */
export function useOwnCard() {
  const card = useRecord<Card>('/api/v3/visiting/card/userInfo')

  /** Answers his card, fresh; whoever has none yet is led to where he makes one. */
  async function checkSettingCard(): Promise<Card | undefined> {
    const own = await card.load()
    if (card.isMissing) navigateTo('/card/not/not')
    return own
  }
  return { card, checkSettingCard }
}
