/*
 * Takes the scores that a customer gives to a completed order, and shows them by product as a list
 * and as averages. Saving checks the whole form before it adds a row, so a refused form leaves
 * nothing behind. The list and the figures sort ratings into the same three grades, so their
 * counts agree.
 */
import { same } from '@/rules/loose'
import { allowedSteps } from '@/rules/order/order'
import { listOf, readFields, text } from '../../fields'
import { personOf } from '../../people'
import { area, dateText } from '../../platform'
import { ownOrder } from '../../steps/order/askedOrders'
import { orderRecord } from '../../steps/order/orderRecord'
import { refuse } from '../../table'
import { reviews, type KeptReview } from '../../tables/order/reviews'

/** What an answer counts as, by the code that lists ask for: 1 bad, 2 medium, 3 good. */
const grade = ({ productRating }: KeptReview) =>
  productRating >= 4 ? 3 : productRating === 3 ? 2 : 1

/**
 * Scores stay text until the checks in the save route have passed, and become numbers only when a
 * row is kept.
 */
const score = {
  bindType: text(),
  bindId: text(),
  score: text(),
  evaluateText: text(),
  buyShow: text('', 5000),
}

/** What the buyers of a product say. */
export default area(({ get, once }) => {
  /** What a customer says of a completed order: of each product, and of the service. */
  once('/api/sysScore/save', (call) => {
    const { rows, user, newId, now } = call
    const order = ownOrder(call, 'orderId')
    if (!allowedSteps(orderRecord(order, call)).rate) refuse('该订单已评价或还未完成')
    const { scoreList: scores } = readFields(call, { scoreList: listOf(score) })
    // Type 5 is the score for the service and type 1 that for a product; entries of other types
    // are ignored.
    const service = scores.find(({ bindType }) => same(bindType, 5))
    const bought = scores.filter(({ bindType }) => same(bindType, 1))
    // One for each line of the order; two lines can be the same product.
    const lines = order.products.map(({ id }) => id)
    for (const { bindId } of bought) {
      const line = lines.findIndex((id) => same(id, bindId))
      if (line < 0) refuse('每件商品只能评价一次')
      lines.splice(line, 1)
    }
    // Only whole scores from 1 to 5 pass; a missing entry becomes NaN and fails.
    const isScore = (each?: { score: string }) => [1, 2, 3, 4, 5].includes(Number(each?.score))
    if (!isScore(service)) refuse('请对服务态度进行评分')
    // The length is tested too, since every is true for an empty list.
    if (!bought.length || !bought.every(isScore)) refuse('请对商品进行评分')
    // The one service score is repeated on every product's row.
    for (const { bindId, score, evaluateText, buyShow } of bought)
      rows(reviews).push({
        id: newId(),
        productId: Number(bindId),
        uid: user.id,
        orderId: order.id,
        productRating: Number(score),
        serviceAttitude: Number(service!.score),
        createDate: dateText(now),
        evaluateText: evaluateText.slice(0, 200),
        buyShow,
      })
    order.isEvaluate = 1
  })

  get('/api/sysScore/getList', (call) => {
    const { rows, page, number } = call
    const type = number('type')
    const found = rows(reviews).filter(
      (review) => review.productId === number('bindId') && (!type || grade(review) === type),
    )
    // Dates are compared as text, and sorting a copy leaves the table in its order.
    const newestFirst = found.toSorted((a, b) => b.createDate.localeCompare(a.createDate))
    // Names are looked up for this page only; a review without a uid brings its own.
    const list = page(newestFirst).map((review) => {
      const { nickName, avatar } = review.uid ? personOf(call, review.uid) : review
      return { ...review, nickName, avatar }
    })
    return { list, total: found.length }
  })

  get('/api/sysScore/statisticsScore', ({ rows, number }) => {
    const found = rows(reviews).filter(({ productId }) => productId === number('productId'))
    // Without reviews the sum 0 is divided by 1, which gives 0.0 and not NaN. Ratings 5, 4 and 4
    // give 4.3.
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
