/*
 * Fills the reviews table from the products table. How many reviews a product gets, and who wrote
 * what, is worked out from its id and a running index, so the same products give the same reviews;
 * only the dates move with the platform's day.
 */
import type { Review } from '@/records/review'
import { OUTSIDE, table } from '../../table'
import { products } from '../product/products'

export interface KeptReview extends Review {
  productId: number
  uid?: number
  orderId?: number
  /** Out of 5. */
  productRating: number
  serviceAttitude: number
}

const buyers = ['江南旧雨', '小周爱喝茶', '阿May', '山里人家', 'K', '一只鹿', '夏末的风', '老徐']
const words: [rating: number, text: string][] = [
  [5, '包装很用心，收到完好无损，家里老人很喜欢，已经推荐给同事。'],
  [5, '第三次回购了，品质一直稳定。'],
  [4, '东西不错，就是快递慢了一天。'],
  [5, ''],
  [5, '送礼很体面，扫标签能看到产地，放心。'],
  [3, '和图片有一点色差，能接受。'],
  [4, '性价比可以，下次活动再囤一些。'],
  [5, '客服很耐心，帮我改了两次地址，赞！'],
  [2, '外盒压坏了一角，联系客服后补发了。'],
]

/** Every fifth product has none yet, the others up to three pages. */
export const reviews = table<KeptReview>(
  'reviews',
  (platform) =>
    platform.rows(products).flatMap(({ id: productId, pic }) =>
      Array.from({ length: productId % 5 ? 3 + ((productId * 7) % 24) : 0 }, (_, index) => {
        // Product 2001 gets 18 reviews, as 2001 * 7 % 24 is 15; its first takes words[3], five
        // stars without a text.
        const [productRating, evaluateText] = words[(index + productId) % words.length]!
        // A product has at most 26 reviews, so the index fits in the two digits that the id leaves
        // for it.
        return {
          id: productId * 100 + index,
          productId,
          productRating,
          serviceAttitude: Math.max(productRating, 4),
          nickName: buyers[(index * 3 + productId) % buyers.length],
          avatar: `${OUTSIDE}/static/avatar/buyer-${(index * 3 + productId) % buyers.length}.png`,
          createDate: platform.daysAgo(index * 2.3 + 0.4),
          evaluateText,
          buyShow: index % 4 ? '' : [pic, pic.replace('.png', '_2.png')].join(','),
        }
      }),
    ),
  { stays: true },
)
