/*
 * Serves the working side of a business: finding customers, switching to a business token, the
 * caller's own record, rights and menu, his stores, what waits at the counter, and messages. Most
 * routes start from acting, which gives the staff record that the answer is drawn from. The census
 * chooses a store, takes its counter orders, works out their standing and counts them. Messages
 * follow the signed-in user rather than the staff record.
 */
import type { Loose } from '@/records/loose'
import type { BusinessStore } from '@/records/staff'
import { isOn, same } from '@/rules/loose'
import { orderStates as S } from '@/rules/order/order'
import { people, tokens } from '../../people'
import { area, type Call } from '../../platform'
import { activeMembers, cameToday } from '../../steps/member/customers'
import { orderRecord, standingOf } from '../../steps/order/orderRecord'
import { isWaitingFor, ordersAtCounter, requestsToReview } from '../../steps/order/storeDesk'
import { funnelOf } from '../../steps/promotion/reach'
import { goodsOf, receiptsOf } from '../../steps/store/receipts'
import { refuse } from '../../table'
import { messagesOf } from '../../tables/member/messages'
import {
  acting,
  askedStores,
  isStaff,
  managedStores,
  menuOf,
  rightsOf,
  runStores,
} from '../../tables/member/staff'

/** The orders that a store has been paid last. */
const latestOf = (call: Call, storeIds: number[]) =>
  receiptsOf(call, storeIds)
    .filter(({ order }) => order?.products.length)
    .slice(0, 3)
    .map((receipt) => {
      // The filter above has kept only receipts whose order has products, which is why order can
      // be taken as present. The receipt's id comes first, so an orderId in the order record would
      // take its place.
      const { orderId, mode, stateName } = {
        orderId: receipt.id,
        ...orderRecord(receipt.order!, call),
      }
      // The buyer may be missing from the people; his fields are then undefined and the order
      // still shows.
      const buyer = call.rows(people).find(({ id }) => id === receipt.uid)
      const user = {
        avatar: buyer?.avatar,
        realName: buyer?.realName,
        nickName: buyer?.nickName,
      }
      return { orderId, mode, stateName, productList: goodsOf(receipt), user }
    })

export default area(({ get, post }) => {
  /** The platform's customers, by a part of their name or phone; also those who came today. */
  get('/manage/index/userList', (call) => {
    const { id: own } = acting(call)
    // With timeType 1 the search is ignored and those who came today are answered at once.
    if (same(call.data.timeType, 1)) return activeMembers(call, cameToday(call))
    const search = call.text('search').trim()
    // Name, nickname and phone are joined into one text, so a match in any of them is enough and
    // an empty search finds everybody except the caller. Only five fields of a person go out.
    const found = call
      .rows(people)
      .filter(
        ({ id, realName, nickName, mobile }) =>
          id !== own && [realName, nickName, mobile].join(' ').includes(search),
      )
      .map(({ id, mobile, realName, nickName, avatar }) => ({
        id,
        mobile,
        realName,
        nickName,
        avatar,
      }))
    return { list: call.page(found), total: found.length }
  })

  /** Whoever works for a business gets a token to act for it. */
  post('/api/v3/switch/account', (call) => {
    const { rows, user, newId } = call
    if (!isStaff(call)) refuse('您还没有商家身份')
    const token = `business-${newId()}-${crypto.randomUUID()}`
    const by = call.request.headers.get('authorityToken') ?? undefined
    // The new token belongs to the same user; business sets it apart from his ordinary one, and by
    // keeps the token sent in the header, or undefined without one.
    rows(tokens).push({ token, uid: user.id, business: true, by })
    return { authToken: token }
  })

  get('/manage/userInfo', (call) => {
    // Permissions are taken out of the record here; rights have routes of their own below.
    const { permissions, ...record } = acting(call)
    return { ...record, avatar: call.staff.avatar }
  })
  get('/manage/v3/app/permission', (call) => rightsOf(acting(call)))
  get('/manage/v3/app/authPermission', (call) => rightsOf(acting(call)))
  get('/manage/v3/app/menu/list', (call) => menuOf(acting(call)))

  get('/manage/v3/unified/merchant', (call): BusinessStore[] => {
    // For those who may not act for all, the authId key is absent rather than empty.
    const mayActForAll = isOn(acting(call).superAdmin)
    return managedStores(call).map(({ id, title }) => ({
      ...(mayActForAll && { authId: 1 }),
      merchantId: id,
      merchantTitle: title,
    }))
  })

  get('/manage/v3/empowering/center/data', (call) => funnelOf(call, acting(call).id))

  /** What waits for a store. */
  get('/manage/v3/morvane/deliver/census', (call) => {
    // "" stands for all of his stores; who names none means his first.
    const store = call.data.merchantId ?? runStores(call)[0]?.id
    const orders = ordersAtCounter(call, store as Loose)
    const own = orders.map((order) => standingOf(order, call))
    // Each figure is that of the list which it opens.
    const pending = own.filter((order) => isWaitingFor(2, order))
    const pickup = own.filter((order) => isWaitingFor(3, order))
    // Orders already counted as waiting are left out, so a paid order that waits for pickup raises
    // pickup and not sign as well.
    const others = own.filter((order) => !pending.includes(order) && !pickup.includes(order))
    const count = (...states: number[]) =>
      others.filter(({ state }) => states.includes(state)).length
    return {
      census: {
        pickup: pickup.length,
        pending: pending.length,
        sign: count(S.paid, S.ready, S.shipped),
        signed: String(count(S.completed)),
        refundExamine: requestsToReview(call, orders).length,
      },
      deliver: latestOf(call, askedStores(call, store)),
    }
  })

  get('/api/message/noReadCount', (call) => {
    const own = messagesOf(call, call.visitor?.id)
    // The list holds read and unread messages alike, but the total counts the unread ones only, so
    // it is no page count.
    return { list: call.page(own), total: own.filter(({ isRead }) => !isOn(isRead)).length }
  })

  post('/api/message/read', (call) => {
    // Searches among the user's own messages, so the id of somebody else's changes nothing and
    // raises no error.
    const message = messagesOf(call, call.user.id).find(({ id }) => same(id, call.data.id))
    if (message) message.isRead = 1
  })
})
