/*
 * Lets a customer pay from his balances with a code that store staff scan. His call makes the
 * code, the scan looks it up and notes who scanned it, and the deduction passes it to takeByCode
 * with amount and store. The balance route depends on that note: without a scan staff can't see a
 * customer's accounts.
 */
import { cents } from '@/rules/money'
import { sentValues } from '../../lines'
import { people } from '../../people'
import { area, type Call } from '../../platform'
import { refuse } from '../../table'
import {
  accountsOf,
  heldBy,
  livingCode,
  newPayCode,
  payCodes,
  takeByCode,
} from '../../tables/loyalty/payCodes'
import { printCode } from '../../tables/codes'

/** Whoever serves in a store takes for his first one. */
function servedStore({ user }: Call): number {
  // Somebody who serves in no store is refused, so this is the permission check as well.
  return user.listMerchant?.[0]?.id ?? refuse('暂无权限')
}

export default area(({ get, once, platform }) => {
  get('/api/v3/payment/user/info', (call) => {
    const accounts = sentValues(call.data.payAccountTypes).map(String)
    const { key } = newPayCode(call, accounts)
    const qrCodeUri = printCode(call, 'merchant/scanPay', key, key)
    return { qrCodeUri, balance: heldBy(call, call.user.id) }
  })

  /** One's own balances; who has scanned a customer's code sees his, as long as it may take him to charge. */
  get('/api/v3/payment/getBalance', (call) => {
    // A userId of 0 means the caller himself.
    const uid = call.number('userId') || call.user.id
    // The caller must have scanned a code of this customer made less than 600,000 ms, ten minutes,
    // ago: at 599,999 it still counts, at 600,000 no more.
    const isShown = call
      .rows(payCodes)
      .some(
        ({ uid: payer, madeAt, scannedBy }) =>
          payer === uid && scannedBy?.includes(call.user.id) && call.now - madeAt < 600_000,
      )
    if (uid !== call.user.id && !isShown) refuse('暂无权限')
    return accountsOf(call, uid)
  })

  get('/api/v3/payment/user/info/scan', (call) => {
    // The result isn't used; the call is there to refuse outsiders before the code is looked up or
    // marked.
    servedStore(call)
    const code = livingCode(platform, call.data.code)
    const { uid, accounts } = code
    // This note is what getBalance looks for when the cashier asks for the customer's accounts
    // later.
    code.scannedBy = [...(code.scannedBy ?? []), call.user.id]
    const payer = call.rows(people).find(({ id }) => id === uid)!
    return {
      userId: uid,
      nickName: payer.nickName,
      avatar: payer.avatar,
      phone: payer.mobile,
      balance: heldBy(call, uid),
      payAccountTypes: accounts,
    }
  })

  once('/api/v3/payment/deduction', (call) => {
    const amount = cents(call.data.money)
    // The store comes from the user's own record, not from the request, so nobody can charge in
    // the name of another store.
    const taking = { amount, storeId: servedStore(call), note: call.text('note') }
    takeByCode(platform, call.data.code, taking)
  })

  platform.roles.push({
    title: '门店扫会员码',
    // Offers the last three unused codes that are under five minutes old. Here now is a function,
    // while in a call it is a number.
    rows: ({ rows, now }) =>
      rows(payCodes)
        .filter(({ isUsed, madeAt }) => !isUsed && now() - madeAt < 300_000)
        .slice(-3)
        .map(({ key, uid }) => ({
          text: `会员码：${rows(people).find(({ id }) => id === uid)?.nickName}`,
          steps: {
            // The amount is in cents: 25_00 is 2500, which is 25 yuan.
            扣款25元: () => {
              takeByCode(platform, key, { amount: 25_00, storeId: 11, note: '店内消费' })
            },
          },
        })),
  })
})
