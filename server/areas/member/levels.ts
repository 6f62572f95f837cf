/*
 * Shows the membership levels with the strategies that lead to them, and lets a customer order
 * one. Both ways of buying end in orderLevel, and the look of such an order is registered through
 * showOrders for use outside the routes here. A role pushed to the platform can create a sample
 * order and lists the orders in state 1.
 */
import type { LevelOrder } from '@/records/member'
import { same } from '@/rules/loose'
import { yuan, cents } from '@/rules/money'
import { personOf } from '../../people'
import { area, type Call } from '../../platform'
import { OUTSIDE } from '../../table'
import { codePicture } from '../../tables/codes'
import { levels } from '../../tables/member/memberships'
import {
  levelOrders,
  orderLevel,
  stateOf,
  strategies,
  strategyOf,
  type KeptLevelOrder,
} from '../../tables/member/strategies'
import { showOrders } from '../../steps/order/otherOrders'

/**
 * The levelId is left out, since callers hand the strategies out under their level. Needing only
 * rows, it works without a full call.
 */
const strategiesOf = ({ rows }: Pick<Call, 'rows'>, id: number) =>
  rows(strategies)
    .filter(({ levelId }) => levelId === id)
    .map(({ levelId, ...strategy }) => strategy)

function levelOrderRecord(call: Call, order: KeptLevelOrder): LevelOrder {
  const { rows, platform } = call
  const strategy = strategyOf(call, order.strategyId)
  // Holds only while the strategy's level exists.
  const level = rows(levels).find(({ id }) => id === strategy.levelId)!
  const { avatar, realName, nickName } = personOf(call, order.uid)
  return {
    id: order.id,
    createDate: order.createdAt,
    payMoney: yuan(cents(strategy.price)),
    state: stateOf(platform, order),
    vipOrderCardInfo: { avatar, realName, nickName, levelLogsId: order.id, timeRange: order.range },
    specialLevel: { title: level.title, brief: level.brief, gradesEquity: level.gradesEquity },
    levelStrategy: strategy,
  }
}

showOrders((call) => {
  const order = call.rows(levelOrders).find(({ id }) => id === call.number('id'))
  // Somebody else's order gives undefined just like an unknown id, so the answer does not tell the
  // two apart.
  return order && order.uid === call.user.id ? levelOrderRecord(call, order) : undefined
})

export default area(({ get, once, platform }) => {
  get('/api/levelStrategy/userLevelList', ({ rows }) => rows(levels))

  /** The ways to a level by its number. */
  get('/api/levelStrategy/list', (call) => {
    // The call sends the level's number, but strategies are tied to its id, hence the step through
    // the level. An unknown number gives an empty list.
    const level = call.rows(levels).find(({ level }) => same(level, call.data.level))
    return level ? strategiesOf(call, level.id) : []
  })
  get('/api/levelStrategy/listV2', (call) =>
    call
      .rows(levels)
      .map((level) => ({ ...level, levelStrategyDTOList: strategiesOf(call, level.id) })),
  )

  const buy = (call: Call) => {
    const { id } = strategyOf(call, call.data.strategyId)
    const order = orderLevel(platform, call.user.id, id)
    // The same number goes out under both names.
    return { id: order.id, orderId: order.id, status: order.state }
  }
  once('/api/levelStrategy/buyNowStrategy', buy)
  // Orders in the same way, but void drops the result, so the caller gets no order id back.
  once('/api/levelStrategy/freeOfCharge', (call) => void buy(call))

  /** What the tenant wants to know of somebody with a card. */
  get('/api/user/filedConfig', () =>
    JSON.stringify(['realName', 'cardNo', 'gender', 'mobile', 'birthday', 'address']),
  )

  platform.roles.push({
    title: '为顾客开通会员',
    // The list is worked out from the tables whenever it is asked for: the first entry is fixed,
    // and an order leaves once its state is no longer 1.
    rows: ({ rows }) => [
      {
        text: '苏雨晴：金叶会员年卡',
        steps: { 生成订单: () => void orderLevel(platform, 1003, 5202) },
      },
      ...rows(levelOrders)
        .filter((order) => stateOf(platform, order) === 1)
        .map(({ id }) => ({
          text: `会员订单 ${id}：打开 /#/order/card/index?id=${id}，或扫 ${codePicture(`#/order/card/index?id=${id}`).replace(OUTSIDE, '')}`,
          steps: {},
        })),
    ],
  })
})
