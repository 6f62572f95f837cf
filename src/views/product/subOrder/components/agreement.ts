import { ref } from 'vue'
import { hasSettings, storedConfig } from '@/app/config'
import type { Loose } from '@/records/loose'
import type { Purchase } from '@/records/purchase'
import { same } from '@/rules/loose'
import { getBehavior, getStorage, isAuth, saveBehavior, setStorage, sayWhy } from '@/utils/request'

/** Agreeing (5) to what the tenant's spokespeople sign (12). */
const deed = () => ({ behavior: 5, type: 12, bindId: isAuth() })

/** The agreement that one product of the tenant asks for before it is ordered. */
export function useAgreement(rows: () => Purchase[]) {
  const isAsked = ref(false)

  /** Whether the order may go on; otherwise the agreement opens, and the buyer orders again. */
  async function isAgreed(): Promise<boolean> {
    if (!(await hasSettings())) return false
    const { Head_agreement_produnctId: asking } = storedConfig()
    const isNeeded = asking && rows().some(({ productId }) => same(productId, asking))
    if (!isNeeded || getStorage('isAgreeXz')) return true
    const reply = await getBehavior<Loose>(deed())
    if (!reply.ok) return sayWhy(reply)
    const hasAgreed = !!reply.data && !same(reply.data, 0)
    isAsked.value = !hasAgreed
    return hasAgreed
  }

  async function agree(): Promise<void> {
    isAsked.value = false
    const reply = await saveBehavior(deed())
    if (reply.ok) setStorage('isAgreeXz', true)
    else sayWhy(reply)
  }

  return { isAsked, isAgreed, agree }
}
