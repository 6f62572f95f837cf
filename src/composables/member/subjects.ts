import { navigateTo } from '@/kit/pages'
import type { BehaviourRecord } from '@/records/member'

/** Opens what a customer's behaviour was about; activities and materials have no page for staff. */
export function openSubject({ type, bindId = '', behaviorAppParams }: BehaviourRecord): void {
  const about = behaviorAppParams?.[0]
  const id = String(bindId)
  switch (Number(type)) {
    case 1:
      return void navigateTo('/product/detail/detail', { id: about?.bindId || id })
    case 3:
      return void navigateTo('/topic/content/content', { id })
    case 7:
      return void navigateTo('/card/index/index', { cardId: id })
    case 9:
      return void navigateTo('/topic/detail/detail', { id })
    case 10:
      if (about) navigateTo('/merchant/show', { id })
  }
}
