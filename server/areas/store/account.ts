import { yuan } from '@/rules/money'
import { area, type Call } from '../../platform'
import { refuse } from '../../table'
import { askedStores } from '../../tables/member/staff'
import { withdraw } from '../../tables/promotion/withdrawals'
import { accountOf, balanceOfStore, inYuan, LEAST, payChannels } from '../../tables/store/account'

/** The store whose wallet a call means; the first of the caller's where it names none. */
const asked = (call: Call): number => askedStores(call)[0] ?? refuse('您没有管理的门店')

/** What a store has earned, and how it gets it. */
export default area(({ get, post, platform }) => {
  get('/manage/v3/morvane/account/wallet', (call) => ({
    withdrawAble: yuan(balanceOfStore(call, asked(call)).able),
    min: yuan(LEAST),
  }))

  post('/manage/v3/morvane/account/withdraw', (call) => {
    const storeId = asked(call)
    const channel = call.rows(payChannels).find(({ merchantId }) => merchantId === storeId)
    if (!channel) refuse('请先进行商户进件')
    if (channel!.settleStatus !== 1) refuse('你的进件信息暂未审核通过')
    const { able } = balanceOfStore(call, storeId)
    withdraw(platform, { uid: call.staff.id, storeId }, call.data.amount, { able, least: LEAST })
  })

  get('/manage/v3/morvane/account/settled/statistics', (call) => {
    const { able, money, pending } = balanceOfStore(call, asked(call))
    return { settled: yuan(able), money: yuan(money), pending: yuan(pending) }
  })
  get('/manage/v3/morvane/account/settled', (call) => {
    const rows = accountOf(call, asked(call))
    return { list: call.page(rows).map(inYuan), total: rows.length }
  })

  get('/manage/v3/pay/channel/list', (call) => {
    const storeId = asked(call)
    return call
      .rows(payChannels)
      .filter(({ merchantId }) => merchantId === storeId)
      .map(({ settlementId, settleStatus }) => ({ settlementId, settleStatus }))
  })
  get('/manage/v3/network/access/:id', (call) => {
    const channel = call
      .rows(payChannels)
      .find(({ settlementId }) => settlementId === call.number('id'))
    if (!channel || !askedStores(call, '').includes(channel.merchantId)) return null
    return channel
  })
})
