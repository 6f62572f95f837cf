/*
 * Generates past sales for merchants who were recruited and approved, drawing on the applications,
 * people and products already in the tables. Sellers, goods and buyers are chosen by arithmetic on
 * positions rather than at random, so the same rows give the same orders apart from their dates.
 * Amounts are reckoned in whole cents and turned into yuan only when they are stored.
 */
import type { ProviderOrder } from '@/records/provider'
import { cents, yuan } from '@/rules/money'
import { people } from '../../people'
import { dateText } from '../../platform'
import { table } from '../../table'
import { products } from '../product/products'
import { occupations } from './occupations'

export interface KeptProviderOrder extends ProviderOrder {
  /** The application of the merchant who sold it. */
  sellerId: number
  money: string
}

/** What a recruiter gets of the sales. */
export const SHARE = 0.03

const DAY = 86_400_000

/** What the merchants who came by an invitation had sold before the demo began, newest first. */
export const providerOrders = table<KeptProviderOrder>(
  'providerOrders',
  ({ rows, now }) => {
    // State may be a number or text, hence the conversion; with the seeded applications eight
    // sellers remain.
    const sellers = rows(occupations).filter(
      ({ parentCode, state }) => parentCode && Number(state) === 1,
    )
    const buyers = rows(people)
    const goods = rows(products).filter(({ orgType }) => orgType === 6)
    // The first seller gets 14 orders, the next 13, and so on down.
    return sellers.flatMap(({ id: sellerId }, seller) =>
      Array.from({ length: 14 - seller }, (_, place): KeptProviderOrder => {
        // Needs at least one product with orgType 6, and a first sku on each. Seller 1 at place 2
        // picks index 11, wrapped round the number of goods.
        const product = goods[(seller * 5 + place * 3) % goods.length]!
        const quantity = (place % 3) + 1
        // Multiplying whole cents keeps the sum exact; only the share needs rounding, so 6990
        // cents give 209.7 and then 210.
        const money = cents(product.skus[0]!.salePrice) * quantity
        const { avatar, nickName } = buyers[(seller + place) % buyers.length]!
        // Application 911 numbers its orders from 971100. Fewer than a hundred per seller keeps
        // these ranges apart. Each further place is two and a half days older, and each seller
        // lies an hour behind the one before.
        return {
          sellerId,
          orderId: 880_000 + sellerId * 100 + place,
          money: yuan(money),
          profit: yuan(Math.round(money * SHARE)),
          products: [
            {
              pic: product.pic,
              title: product.title,
              money: yuan(money),
              quantity,
              refundStock: place % 7 === 5 ? 1 : 0,
            },
          ],
          user: { avatar, nickName },
          createDate: dateText(now() - place * 2.5 * DAY - seller * 3_600_000),
        }
      }),
    )
  },
  { daily: true },
)
