/*
 * Opens a page, changes the platform's rows while it lies open, and then takes a step the page
 * still offers. Each entry of `pages` supplies the route, the user, that change, the step and the
 * text that must be readable in the end; the one `test.each` at the bottom runs them all in the
 * same order. The change goes straight into the tables, not through the page, which therefore
 * still shows the earlier state when the step begins.
 */
import { expect, test } from 'vitest'
import { createPlatform } from '@server/index'
import type { Platform } from '@server/platform'
import { appointments } from '@server/tables/clinic/appointments'
import { enlists } from '@server/tables/course/contests'
import { cardUses } from '@server/tables/loyalty/serviceCards'
import { memberNotes } from '@server/tables/member/members'
import { orders } from '@server/tables/order/orders'
import { packagingRequests } from '@server/tables/packaging/requests'
import { orderStates } from '@/rules/order/order'
import { answer, dialog, openApp, sees, tap, type } from './support/app'

interface Page {
  route: string
  user: number
  /** What another phone, the store or another counter does while the page lies open. */
  meanwhile: (platform: Platform) => void
  step: () => Promise<void>
  reads: string | RegExp
  /** How things stand at first, and what the page reads then. */
  before?: (platform: Platform) => void
  shows?: string
}

/**
 * This is the parcel object itself, not a copy, because the cases below write their `state` into
 * it.
 */
const parcel = ({ rows }: Platform) => rows(orders).find(({ id }) => id === 5012)!.deliverList![0]!

/**
 * Shared by the first two cases, which differ only in the button they press: paying and cancelling
 * must both end at a cancelled order that can be deleted.
 */
const order = {
  route: '/mine/orderDet/orderDet?id=5001',
  user: 1001,
  meanwhile: ({ rows }: Platform) =>
    void (rows(orders).find(({ id }) => id === 5001)!.ending = orderStates.cancelled),
  reads: '删除订单',
}

const pages: Record<string, Page> = {
  'paying an order that was cancelled': { ...order, step: () => tap('立即付款') },
  'cancelling an order that was cancelled': { ...order, step: () => tap('取消订单') },
  'cancelling an appointment that was served': {
    route: '/serviceProject/detail/index?id=3901',
    user: 1001,
    meanwhile: ({ rows }) => void (rows(appointments)[0]!.isServed = true),
    async step() {
      await tap('取消预约')
      await tap('临时有事')
      await tap('确认取消')
    },
    reads: '已完成',
  },
  'cancelling a sign-up that was cancelled': {
    route: '/match/activityDet/activityDet?id=8202',
    user: 1003,
    meanwhile: ({ rows }) => void (rows(enlists)[1]!.enlistState = 10),
    async step() {
      await tap('取消报名')
      await type('请输入取消原因', '没空')
      await tap('确认')
    },
    reads: '当前状态已取消',
  },
  'redeeming a visit that was redeemed': {
    route: '/merchant/writeDetail/index?code=CK2902118',
    user: 1002,
    meanwhile: (platform) =>
      void (platform.rows(cardUses).find(({ code }) => code === 'CK2902118')!.useTime =
        platform.daysAgo(0)),
    step: () => tap('确认核销'),
    reads: '核销时间',
  },
  'sending a parcel that a colleague has sent': {
    route: '/merchant/expressList/index?id=5012&merchantId=12',
    user: 1002,
    // The parcel has to start out unsent, or the colleague's change would change nothing: 1 reads
    // as 待发货 here, and 2 as 已发货 at the end.
    before: (platform) => void (parcel(platform).state = 1),
    shows: '待发货',
    meanwhile: (platform) => void (parcel(platform).state = 2),
    async step() {
      await tap('确认发货')
      await tap('发货方式', 1)
      await tap('自主配送')
      await type('请输入配送人姓名', '王五')
      await type('请输入联系方式', '13900000001')
      await tap('确定')
      await tap('确认')
    },
    reads: /出库管理.*已发货/,
  },
  'an order in a list that a colleague has sent': {
    route: '/merchant/search?searchValue=5012',
    user: 1005,
    before: (platform) => void (parcel(platform).state = 1),
    shows: '发货出库',
    meanwhile: (platform) => void (parcel(platform).state = 2),
    step: () => tap('发货出库'),
    reads: '待收货',
  },
  'a price for a request that was given up': {
    route: '/order/priceSheet/index?id=7202',
    user: 1005,
    shows: '确认生成报价单',
    meanwhile: ({ rows }) =>
      void (rows(packagingRequests).find(({ id }) => id === 7202)!.state = 0),
    step: () => tap('确认生成报价单'),
    // He is back where he came from.
    reads: '进入Morvane商城',
  },
  'a level for a customer who has got one': {
    route: '/member/detail/detail?id=1001',
    user: 1005,
    shows: '变更等级',
    meanwhile: ({ rows }) => void (rows(memberNotes)[0]!.levelStrategyId = 5201),
    // The dialog is checked inside the step because the runner confirms it right afterwards, and
    // `reads` alone would prove little: it is the same text the page showed at first.
    async step() {
      await tap('变更等级')
      await tap(/年卡/)
      expect(dialog()?.content).toMatch(/期间已变更为/)
    },
    reads: '变更等级',
  },
}

test.each(Object.entries(pages))(
  'who comes too late for %s reads how it stands',
  async (_, { route, user, before, shows = /取消|确认核销/, meanwhile, step, reads }) => {
    const platform = createPlatform()
    // The case that cancels an appointment needs this one still open. It runs before `before`, so
    // a case's own preparation has the last word.
    platform.rows(appointments)[0]!.isServed = false
    before?.(platform)
    await openApp({ route, user, platform })
    // Without this wait the page might load only after the change and would not be late at all.
    // The default pattern serves the cases that name no text of their own.
    await sees(shows)
    meanwhile(platform)
    await step()
    // Not every step ends in a dialog, so one is confirmed only where it is open.
    if (dialog()) await answer('confirm')
    await sees(reads)
  },
)
