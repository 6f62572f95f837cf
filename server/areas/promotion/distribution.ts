/*
 * Runs the promoters' programme: applications and grades, earnings from customers' orders, what
 * can be withdrawn, and the customers with their notes. An application is accepted at once or
 * waits for the backstage role, depending on the programme's settings. Earnings are derived
 * through `earningsOf` on request, narrowed by type, state or period, and then summed or paged.
 * Amounts are added up in cents and turned into text by `yuan` on the way out.
 */
import { same } from '@/rules/loose'
import { getUserFrom } from '@/rules/member/codes'
import { cents, yuan } from '@/rules/money'
import { daysOf, isWithin, type Period } from '@/rules/periods'
import { readFields, text } from '../../fields'
import { people, personOf } from '../../people'
import { area, type Call } from '../../platform'
import { behaviourRecord, latestDeeds } from '../../steps/member/visitors'
import { gradeOf, openApplication } from '../../steps/promotion/applications'
import {
  customersOf,
  earningsOf,
  keptPieces,
  pending,
  salesOf,
  settled,
  soldFor,
  sumOf,
  type Earning,
} from '../../steps/promotion/books'
import { taken, withdrawable, withdrawableParts } from '../../steps/promotion/withdrawals'
import { refuse } from '../../table'
import { arrivals } from '../../tables/account/accounts'
import { applications, customerNotes, distribution } from '../../tables/promotion/distribution'
import { inviterOf, isPromoter } from '../../tables/promotion/earners'
import { choiceOf } from '../../lines'

/**
 * The kind of deed from which a customer's last visit is taken.
 */
const VISIT = 4

/** By what the pages call them. */
const periods: Record<string, Period> = {
  0: 'today',
  '-1': 'yesterday',
  '-7': 'last7',
  '-30': 'last30',
  1: 'month',
}

export default area(({ get, post, platform }) => {
  /** With how far the asking customer is from the threshold. */
  post('/api/distribution/config', ({ rows, visitor }) => ({
    ...rows(distribution)[0],
    userValue: visitor ? customersOf({ rows }, visitor.id).length : 0,
  }))

  get('/api/v3/distribution/commission/data', (call) => {
    // Without a signed-in visitor the figures come out as zero instead of the request being
    // refused.
    const own = call.visitor ? earningsOf(call, call.visitor.id) : []
    return {
      estimate: yuan(sumOf(own)),
      settled: yuan(sumOf(pending(own))),
      withdrawal: yuan(call.visitor ? withdrawable(call, call.visitor.id) : 0),
    }
  })

  /** A promoter as others see him; nobody else has such a record. */
  get('/api/distribution/getLevel', (call) => {
    const { visitor } = call
    // The grade is the index: 1 gives 金牌推广员, 2 gives 城市合伙人. Grade 0 gives undefined, which turns
    // the answer into null.
    const title = [undefined, '金牌推广员', '城市合伙人'][gradeOf(call, visitor?.id)]
    return title
      ? { avatar: visitor?.avatar, nickName: visitor?.nickName, distriLevel: { title } }
      : null
  })
  /** State 1 while he waits for the next grade. */
  get('/api/distribution/level', (call) => ({
    level: gradeOf(call, call.visitor?.id),
    state: call.visitor && openApplication(call, call.visitor.id) ? 1 : 2,
  }))

  // Applications

  const apply = (call: Call) => {
    const { user, rows } = call
    // Any level other than 2 is taken as 1.
    const level = call.number('level') === 2 ? 2 : 1
    // A repeated request ends quietly. Someone of grade 1 may ask for 2 but not for 1 again, and
    // nobody gets a second application while one is open.
    if (openApplication(call, user.id) || gradeOf(call, user.id) >= level) return
    // Only the setting 1 makes an application wait; with any other value it is accepted as it is
    // filed.
    const isAccepted = !same(rows(distribution)[0]!.distributionIsExamine, 1)
    // The fields are read before the row is added, so a refusal at this point leaves no
    // application behind.
    const told = readFields(call, { title: text(), phone: text(), address: text() })
    rows(applications).push({ uid: user.id, level, isAccepted, ...told })
    // Who is a promoter stays one while he waits for the next grade.
    if (isAccepted) user.isDistriUser = 2
    else if (!isPromoter(call, user.id)) user.isDistriUser = 1
  }
  post('/api/distribution/apply', apply)
  /** Without a form, where the programme takes everybody. */
  post('/api/distribution/applymap', (call) => {
    // Only the setting 0 opens this way in. `apply` still runs all its own checks afterwards.
    if (!same(call.rows(distribution)[0]!.distributionApply, 0)) refuse('请先填写申请信息')
    apply(call)
  })

  platform.roles.push({
    title: '审核推广员申请',
    rows: ({ rows }) =>
      rows(applications)
        .filter(({ isAccepted }) => !isAccepted)
        .map((application) => {
          const person = rows(people).find(({ id }) => id === application.uid)
          // Builds the step without running it; the decision is carried out when the returned
          // function is called. Acceptance keeps the row, and its flag takes it off this list,
          // while refusal removes the row from the table.
          const decide = (isAccepted: boolean) => () => {
            if (isAccepted) application.isAccepted = true
            else rows(applications).splice(rows(applications).indexOf(application), 1)
            // A person who already has 2 keeps it either way, so being refused the next grade
            // doesn't cost a promoter his present one. A first-time applicant goes from 1 to 2 or
            // back to 0.
            if (person && !same(person.isDistriUser, 2)) person.isDistriUser = isAccepted ? 2 : 0
          }
          return {
            text: `${person?.nickName} 申请成为${application.level === 2 ? '合伙人' : '推广员'}`,
            steps: { 通过: decide(true), 不通过: decide(false) },
          }
        }),
  })

  // What was earned

  get('/api/distribution/info', (call) => {
    const { user } = call
    const own = earningsOf(call, user.id)
    // Compares year and month as text: 2031-05-20 and 2031-05-01 both give 2031-05.
    const isOfMonth = ({ order }: Earning) =>
      order.createDate.slice(0, 7) === call.daysAgo(0).slice(0, 7)
    // `total` covers all earnings, while `orderCount` and `monthTotal` take only settled ones.
    // `cumulative` leaves out rows that carry a store id, even if the uid is the user's.
    return {
      avatar: user.avatar,
      nickName: user.nickName,
      state: user.isDistriUser,
      total: yuan(sumOf(own)),
      wjMoney: yuan(sumOf(pending(own))),
      balance: yuan(withdrawable(call, user.id)),
      cumulative: yuan(taken(call, (row) => row.uid === user.id && !row.storeId, true)),
      salesVolume: yuan(salesOf(call, own)),
      orderCount: settled(own).length,
      monthTotal: yuan(sumOf(settled(own).filter(isOfMonth))),
    }
  })
  get('/api/distribution/partner/count', (call) => ({
    total: customersOf(call, call.user.id).length,
  }))

  get('/api/distribution/achievementCount', (call) => {
    const own = earningsOf(call, call.user.id)
    const total = own.reduce((sum, { order }) => sum + cents(order.money), 0)
    // The refund is not looked up but is what remains: orders of 15000 cents with 12000 cents of
    // actual sales give 30 yuan refunded.
    const actual = salesOf(call, own)
    return {
      totalMoney: yuan(total),
      refundMoney: yuan(total - actual),
      actualMoney: yuan(actual),
    }
  })

  // Buyer and goods go out under two sets of keys. `productList` is an array with `title`, whereas
  // `products` is JSON text with `productName`, so the two can't stand in for each other.
  const shown = (call: Call, { order, money, state }: Earning) => {
    const buyer = personOf(call, order.uid)
    return {
      orderId: order.id,
      orderMoney: order.money,
      orderCreateDate: order.createDate,
      updateDate: order.createDate,
      money: yuan(money),
      state,
      avatar: buyer.avatar,
      createAvatar: buyer.avatar,
      createName: buyer.nickName,
      nickName: buyer.nickName,
      productList: order.products.map(({ title }) => ({ title })),
      products: JSON.stringify(order.products.map(({ title }) => ({ productName: title }))),
    }
  }
  // Type or state 0 means no filter on it. A `timeType` without a period leaves both bounds
  // undefined. Passing undefined for `all` brings in the default, the caller's full earnings,
  // which `income` makes use of.
  const asked = (call: Call, all: Earning[] = earningsOf(call, call.user.id)) => {
    const [type, state] = [call.number('type'), call.number('state')]
    const period = choiceOf(periods, call.text('timeType'))
    const [first, last] = period ? daysOf(period, call.now) : []
    return all.filter(
      (each) =>
        (!type || each.type === type) &&
        (!state || each.state === state) &&
        isWithin(each.order.createDate, first, last),
    )
  }
  for (const path of ['distributionOrderList', 'income'])
    get(`/api/distribution/${path}`, (call) =>
      call.page(asked(call)).map((each) => shown(call, each)),
    )

  /** Settled earnings are asked for as the month's income, or else as what can be taken out. */
  const income = (call: Call) => {
    // State 2 alone asks for what can be taken out; together with `timeType` 1 it means the
    // month's income. The filters in `asked` are applied in both cases.
    const isWithdrawable = call.number('state') === 2 && call.text('timeType') !== '1'
    return asked(call, isWithdrawable ? withdrawableParts(call, call.user.id) : undefined)
  }
  // Withdrawable rows may carry `part`, which then replaces the full amount: money 500 with part
  // 200 is shown as 200 cents. Without a part the 500 stands.
  get('/api/distribution/incomeV2', (call) =>
    call
      .page(income(call))
      .map(({ part, ...each }) => shown(call, { ...each, money: part ?? each.money })),
  )
  // The default in the pattern follows the same rule as the list above, so the sum agrees with the
  // rows shown there.
  get('/api/distribution/incomeCountMoney', (call) =>
    yuan(income(call).reduce((sum, { money, part = money }) => sum + part, 0)),
  )

  /** What was sold through the promoter, by product. */
  get('/api/distribution/getDistributionProduct', (call) => {
    const days = call.number('timeType')
    // Today counts as one of the days: 7 starts six days ago. With 0 the start is an empty text,
    // which sorts before every date, so nothing is cut off.
    const from = days ? call.daysAgo(days - 1).slice(0, 10) : ''
    // Keyed by product id across all orders. Title, picture and specs come from the first order
    // met; later ones add only to the quantity and the money.
    const sold = new Map<unknown, { quantity: number; payMoney: number; row: object }>()
    for (const { order } of earningsOf(call, call.user.id)) {
      if (order.createDate < from) continue
      // The position in the list of pieces is also the position in `order.products`, so the two
      // must stay in step. An order for which nothing is returned is passed over, as is a product
      // with 0 pieces.
      for (const [place, quantity] of (keptPieces(call, order) ?? []).entries()) {
        const { id, title, pic, propertiesList, salePrice } = order.products[place]!
        if (!quantity || !title.includes(call.text('title').trim())) continue
        const row = { id, title, pic, specs: propertiesList, productNumber: `MV${id}` }
        const known = sold.get(id) ?? { quantity: 0, payMoney: 0, row }
        known.quantity += quantity
        // Multiplies in whole cents: 2 pieces and later 1 more at 12.50 give 2500 + 1250 = 3750,
        // sent as 37.50 yuan.
        known.payMoney += cents(salePrice) * quantity
        sold.set(id, known)
      }
    }
    return call
      .page([...sold.values()])
      .map(({ row, quantity, payMoney }) => ({ ...row, quantity, payMoney: yuan(payMoney) }))
  })

  /** A small shop gets three hundredths of what its parent store sells to the promoter's customers. */
  get('/api/shopServiceFee/list', (call) => {
    // Only the first small shop counts. Without one the filter lets nothing through and the list
    // is empty.
    const shop = call.user.listShopBase?.[0]
    const fees = earningsOf(call, call.user.id).filter(
      ({ order, type }) => shop && type === 1 && order.merchantId === shop.merchant_id,
    )
    // The fee is rounded for each order, not on a sum: 12345 cents sold give 370.35, so 370 cents.
    const list = call.page(fees).map((each) => ({
      ...shown(call, each),
      serviceShopMoney: yuan(Math.round(soldFor(call, each.order) * 0.03)),
      createDate: each.order.createDate,
    }))
    return { list, total: fees.length }
  })

  /** The promoter's customers, the latest first, with what he has noted about them. */
  get('/api/v3/assistant/customer', (call) => {
    const { rows, user, text: read } = call
    const words = read('search').trim()
    // Customers without a row among the people drop out through the empty array. Name and mobile
    // are searched as one text, and an empty search matches everybody.
    const own = customersOf(call, user.id)
      .flatMap((uid) => rows(people).find(({ id }) => id === uid) ?? [])
      .filter(({ nickName, mobile }) => `${nickName} ${mobile}`.includes(words))
      .toReversed()
    // Fetched once for the whole list and then read by person id. A customer without a visit gets
    // neither `lastTime` nor `lastBrowse`.
    const visits = latestDeeds(call, own, VISIT)
    const list = call.page(own).map((person) => {
      const visit = visits.get(person.id)
      const arrival = rows(arrivals).find(({ uid }) => uid === person.id)
      return {
        id: person.id,
        avatar: person.avatar,
        nickName: person.nickName,
        mobile: person.mobile,
        isTurn: isPromoter(call, person.id) ? 1 : 0,
        createDate: person.registerTime,
        source: getUserFrom(arrival?.portType ?? '') || undefined,
        lastTime: visit?.createDate,
        lastBrowse: visit && behaviourRecord(call, visit).content,
        tagList: rows(customerNotes)
          .filter(({ by, uid }) => by === user.id && uid === person.id)
          .map(({ text }) => text),
      }
    })
    return { list, total: own.length }
  })
  post('/api/v3/user/addTag', (call) => {
    const { rows, user, data } = call
    const uid = Number(data.uid)
    // Checked before anything is written, so a promoter can put notes only on people he invited.
    if (inviterOf(call, uid) !== user.id) refuse('只能备注自己的客户')
    // Accepts a single tag or a list, and takes the first of a list: both a and [a, b] give a.
    const [note] = [data.tag].flat()
    const notes = rows(customerNotes)
    const place = notes.findIndex((row) => row.by === user.id && row.uid === uid)
    // Removing the old note first leaves one for each promoter and customer. The new text is cut
    // to 100 characters, and a missing tag is kept as an empty note.
    if (place >= 0) notes.splice(place, 1)
    notes.push({ by: user.id, uid, text: String(note ?? '').slice(0, 100) })
  })
})
