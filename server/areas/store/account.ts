/*
 * Serves a store's wallet: its balance, its settlement entries and its withdrawals. Except for the
 * detail of a single entry, a call means one store, which `asked` picks. The figures are worked
 * out again for each call and stay in cents until the answer is built. Money leaves through the
 * same `withdraw` that promoters use, with a `storeId` added.
 */
import { same } from '@/rules/loose'
import { yuan } from '@/rules/money'
import { area, type Call } from '../../platform'
import { withdraw } from '../../steps/promotion/withdrawals'
import { accountOf, balanceOfStore, entryRecord, LEAST, totalsOf } from '../../steps/store/account'
import { channelsOf } from '../../steps/store/channels'
import { payModeOf } from '../../steps/store/receipts'
import { refuse } from '../../table'
import { askedStores } from '../../tables/member/staff'
import { withdrawals } from '../../tables/promotion/withdrawals'

/** The store whose wallet a call means; the first of the caller's where it names none. */
const asked = (call: Call): number => askedStores(call)[0] ?? refuse('您没有管理的门店')

/**
 * The cast restores the names in the type, which `Object.fromEntries` widens to plain strings.
 */
const inYuan = <Name extends string>(amounts: Record<Name, number>) =>
  Object.fromEntries(
    Object.entries<number>(amounts).map(([name, amount]) => [name, yuan(amount)]),
  ) as Record<Name, string>

/**
 * Dates are compared as text; an empty `start` lets each entry through, as no text sorts before
 * it.
 */
const entriesSince = (call: Call, storeId: number) =>
  accountOf(call, storeId).filter(({ createDate }) => createDate >= call.text('start'))

/** A store's withdrawals of one month, the newest first. */
const withdrawnIn = (call: Call) => {
  // The date works as a prefix of the time, so a year and month keep just that month. Withdrawals
  // of promoters carry no `storeId` and drop out here.
  const storeId = asked(call)
  return call
    .rows(withdrawals)
    .filter((row) => row.storeId === storeId && row.time.startsWith(call.text('date')))
    .toSorted((a, b) => (a.time < b.time ? 1 : -1))
}

/** What a store has earned, and how it gets it. */
export default area(({ get, once, platform }) => {
  get('/manage/v3/morvane/account/wallet', (call) => ({
    withdrawAble: yuan(balanceOfStore(call, asked(call)).able),
    min: yuan(LEAST),
  }))

  once('/manage/v3/morvane/account/withdraw', (call) => {
    // Settled once, so that the channel, the balance and the withdrawal all concern the same
    // store.
    const storeId = asked(call)
    const [channel] = channelsOf(call, [storeId])
    if (!channel) refuse('请先进行商户进件')
    // A store with a channel that is not yet approved gets a different answer from one that has
    // none.
    if (channel!.accountStatus !== 1) refuse('你的进件信息暂未审核通过')
    const { able } = balanceOfStore(call, storeId)
    // The `uid` is the staff member who asks, but the `storeId` keeps the row out of his own total
    // as a promoter, which counts only rows without a store.
    withdraw(platform, { uid: call.staff.id, storeId }, call.data.amount, { able, least: LEAST })
  })

  get('/manage/v3/morvane/account/balance', (call) => {
    const { money, pending, able } = balanceOfStore(call, asked(call))
    return { capital: yuan(money), pending: yuan(pending), balance: yuan(able) }
  })

  get('/manage/v3/morvane/account/settled/statistics', (call) => {
    const storeId = asked(call)
    // Whatever is not named here lands in `counts` and is sent on without conversion to yuan.
    const { pending, settled, refunded, money, ...counts } = totalsOf(entriesSince(call, storeId))
    const amounts = { pending, settled, refunded, money }
    // Without a first day the account is meant as it stands now.
    if (!call.data.start) {
      // Replaces three of the amounts; `refunded` and the counts still come from the entries.
      const now = balanceOfStore(call, storeId)
      Object.assign(amounts, { settled: now.able, money: now.money, pending: now.pending })
    }
    return { ...counts, ...inYuan(amounts) }
  })
  get('/manage/v3/morvane/account/settled', (call) => {
    const search = call.text('search').trim()
    // Number, names and product titles are joined into one text, so a single search covers them
    // all, and an empty search matches each entry.
    const found = entriesSince(call, asked(call)).filter(
      ({ id, state, user, productList }) =>
        (!call.data.state || same(state, call.data.state)) &&
        [id, user.realName, user.nickName, ...productList.map(({ title }) => title)]
          .join(' ')
          .includes(search),
    )
    return { list: call.page(found).map(entryRecord), total: found.length }
  })
  get('/manage/v3/morvane/account/settled/detail', (call) => {
    // Looks through each store that `askedStores` gives, not just the first. An entry of any other
    // store gets the same answer as one that does not exist.
    const entry = askedStores(call)
      .flatMap((storeId) => accountOf(call, storeId))
      .find(({ id }) => same(id, call.data.id))
    if (!entry) return refuse('该结算记录不存在')
    const { id, state, money, channel, commission, refunded, settled, receipt } = entry
    // Only the first delivery is shown. An entry without a receipt or an order leaves `part`
    // undefined, and `deliver` with it.
    const [part] = receipt?.order?.deliverList ?? []
    return {
      id,
      state,
      deliver: part && { state: part.state, createDate: entry.createDate },
      ...inYuan({ money, channel, platform: 0, commission, refund: refunded, settled }),
      payMode: receipt ? payModeOf(receipt) : '服务商分润',
      tradeNo: receipt && `${receipt.payTime.replace(/\D/g, '')}${id}`,
      settledDate: entry.settledDate,
      createDate: entry.createDate,
    }
  })

  get('/manage/v3/morvane/account/withdrawal', (call) => {
    const rows = withdrawnIn(call)
    // The state is the index into the texts, and the empty one fills place 0. The total below
    // counts the whole month, not just this page.
    const list = call.page(rows).map(({ money, state, time }) => ({
      brief: ['', '提现处理中', '提现到银行卡', '提现失败，已退回'][state],
      state,
      money: yuan(money),
      createDate: time,
    }))
    return { list, total: rows.length }
  })
  // Adds up the month without the withdrawals in state 3, whose money went back to the store.
  get('/manage/v3/morvane/account/withdrawal/statistics', (call) =>
    yuan(
      withdrawnIn(call)
        .filter(({ state }) => state !== 3)
        .reduce((sum, { money }) => sum + money, 0),
    ),
  )
})
