import { test } from 'vitest'
import { createPlatform } from '@server/index'
import type { Platform } from '@server/platform'
import { appointments } from '@server/tables/clinic/appointments'
import { enlists } from '@server/tables/course/contests'
import { cardUses } from '@server/tables/loyalty/serviceCards'
import { orders } from '@server/tables/order/orders'
import { orderStates } from '@/rules/order/order'
import { answer, dialog, openApp, sees, tap, type } from './support/app'

interface Page {
  route: string
  user: number
  /** What another phone, the store or another counter does while the page lies open. */
  meanwhile: (platform: Platform) => void
  step: () => Promise<void>
  reads: string | RegExp
}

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
}

test.each(Object.entries(pages))(
  'who comes too late for %s reads how it stands',
  async (_, { route, user, meanwhile, step, reads }) => {
    const platform = createPlatform()
    platform.rows(appointments)[0]!.isServed = false
    await openApp({ route, user, platform })
    await sees(/取消|确认核销/)
    meanwhile(platform)
    await step()
    if (dialog()) await answer('confirm')
    await sees(reads)
  },
)
