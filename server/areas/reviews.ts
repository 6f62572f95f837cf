/*
 * Records who opened a product and serves its reviews as a list and as statistics. List and counts
 * share `grade`, so a filter by type finds as many reviews as the statistics show for that type.
 */
import { isOn } from '@/rules/loose'
import { area } from '../platform'
import { footprints } from '../tables/favourites'
import { reviews, type KeptReview } from '../tables/reviews'

/** What an answer counts as, by the code that lists ask for: 1 bad, 2 medium, 3 good. */
const grade = ({ productRating }: KeptReview) =>
  productRating >= 4 ? 3 : productRating === 3 ? 2 : 1

/** Who looked at a product, and what its buyers say. */
export default area(({ get, post }) => {
  post('/api/footprint', ({ rows, user, newId, number, data }) => {
    if (isOn(data.type))
      rows(footprints).push({ id: newId(), uid: user.id, productId: number('bindId') })
  })

  get('/api/sysScore/getList', ({ rows, page, number }) => {
    // A type of 0 means no filter by grade.
    const type = number('type')
    const found = rows(reviews).filter(
      (review) => review.productId === number('bindId') && (!type || grade(review) === type),
    )
    // Dates are compared as text, which gives the order in time as long as they are written year
    // first with padded numbers.
    const newestFirst = found.toSorted((a, b) => b.createDate.localeCompare(a.createDate))
    return { list: page(newestFirst), total: found.length }
  })

  get('/api/sysScore/statisticsScore', ({ rows, number }) => {
    const found = rows(reviews).filter(({ productId }) => productId === number('productId'))
    // Without reviews the divisor becomes 1, so the average is 0.0 and not NaN; ratings of 5 and 4
    // give 9 / 2 = 4.5.
    const average = (field: 'serviceAttitude' | 'productRating') =>
      found.reduce((sum, review) => sum + review[field], 0) / (found.length || 1)
    const count = (code: number) => found.filter((review) => grade(review) === code).length
    return {
      serviceAttitude: average('serviceAttitude').toFixed(1),
      productRating: average('productRating').toFixed(1),
      ratingAll: found.length,
      ratingGood: count(3),
      ratingMedium: count(2),
      ratingBad: count(1),
    }
  })
})
