import { showToast } from '@/kit/dialogs'
import { onShow } from '@/kit/page'
import { navigateTo } from '@/kit/pages'
import type { Coupon } from '@/records/coupon'
import { isTaken, isUsedUp } from '@/rules/loyalty/coupons'
import { fetchProfile } from '@/utils/profile'
import { currentUser, isLogins } from '@/utils/request'
import { useAction } from '../action'
import { useRequest } from '../request'

interface Receiving {
  /** What becomes of a tap on a coupon that the customer has already. */
  taken: (coupon: Coupon) => void
  received?: (coupon: Coupon) => void
}

/** Receives coupons: they go to customers with a phone, as often as each coupon allows. */
export function useCoupons({ taken, received }: Receiving) {
  const { postRequest } = useRequest()
  onShow(() => void (isLogins() && fetchProfile()))

  return useAction(async (coupon: Coupon) => {
    if (isTaken(coupon)) return taken(coupon)
    if (!isLogins(true)) return
    if (!currentUser()?.mobile) return void navigateTo('/login/authorize/authorize?bindmobile=1')
    if (isUsedUp(coupon)) return showToast('超出优惠券领取限制，无法领取')
    const reply = await postRequest('/api/coupon/receive', { id: coupon.id })
    if (!reply.ok) return
    showToast('领取成功')
    received?.(coupon)
  })
}
