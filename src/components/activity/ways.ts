import type { Way } from '@/components/product/detail/detail-bar.vue'
import type { ActivityDetail } from '@/composables/activity/activityDetail'
import { navigateTo } from '@/kit/pages'

/** The way from an activity's bar into the cart. */
export const toCart = ({ data }: ActivityDetail): Way => ({
  icon: 'cart',
  text: '购物车',
  badge: data.pro?.count,
  open: () => void navigateTo('/product/cart/cart'),
})
