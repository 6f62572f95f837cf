/*
 * Lets a customer pay at a store's counter in two ways: by a prepared collection, which fixes
 * payee, store and perhaps the amount, or by a standing code, where the customer types the amount.
 * Both ways end in billFor, with the logged-in user as payer, and answer with the new bill's id.
 * The reading routes give the payment page the names it shows beforehand.
 */
import { same } from '@/rules/loose'
import { yuan } from '@/rules/money'
import { money, readFields, text } from '../../fields'
import { people } from '../../people'
import { area, type Call } from '../../platform'
import { refuse } from '../../table'
import { configuration } from '../../tables/config'
import { billFor, preparedCollections } from '../../tables/loyalty/counter'
import { stores } from '../../tables/store/stores'

const AMOUNT = '请输入正确的付款金额'

/** What customers pay at a store's counter by its codes. */
export default area(({ get, once, platform }) => {
  // Ids come from the request as unknown; the cast just satisfies the compiler, and same does the
  // comparing.
  const storeOf = ({ rows }: Pick<Call, 'rows'>, id: unknown) =>
    rows(stores).find((store) => same(store.id, id as string))
  const personOf = ({ rows }: Pick<Call, 'rows'>, id: unknown) =>
    rows(people).find((person) => same(person.id, id as string))
  // An id that isn't found ends in refuse, so callers can destructure the result without a check.
  const prepared = ({ rows, data }: Call) =>
    rows(preparedCollections).find(({ id }) => same(id, data.id)) ?? refuse('收款码已失效')

  get('/api/v3/collection/params', (call) => {
    const { payee, storeId, amount } = prepared(call)
    // The empty object covers a payee who isn't found; the names are then simply left undefined.
    const { realName, nickName } = personOf(call, payee) ?? {}
    return {
      authName: call.rows(configuration)[0]?.CONFIG_PROJECT_TITLE,
      merchantName: storeOf(call, storeId)?.title,
      userName: realName || nickName,
      money: amount ? yuan(amount) : 0,
    }
  })
  get('/api/merchant/getMerchant', (call) => {
    const store = storeOf(call, call.data.id)
    return store && { title: store.title }
  })
  /** Whom somebody is about to pay. Ids can be counted through, and customers' names are their own. */
  get('/api/user/getInfo', (call) => {
    const person = personOf(call, call.data.userId)
    // An unknown id answers undefined. The real name goes out for staff alone; others are shown by
    // nickname.
    return (
      person && {
        realName: person.isStaff ? person.realName : undefined,
        nickName: person.nickName,
      }
    )
  })

  once('/api/v3/collection/create', (call) => {
    const { id: preparedId, payee, storeId, amount } = prepared(call)
    const typed = readFields(call, { money: money(AMOUNT), note: text('', 100) })
    const bill = { door: 'order', payer: call.user.id, payee, storeId, preparedId } as const
    // A prepared amount wins over the typed one: with 2500 prepared and 100 typed the bill is for
    // 2500. The typed amount counts when the prepared one is 0 or missing, which means that the
    // customer fills it in.
    return billFor(call, { ...bill, amount: amount || typed.money, note: typed.note }).id
  })
  once('/api/receipt/initiateCollection', (call) => {
    const { data, user } = call
    const typed = readFields(call, { money: money(AMOUNT), remarks: text('', 100) })
    const payee = personOf(call, data.initiator)
    const store = storeOf(call, data.merchantId)
    // This is undefined when the payee is unknown, so the next line tests payee and store before
    // relying on it.
    const serves = payee?.listMerchant?.some(({ id }) => id === store?.id)
    // Two cases are refused: a payee was named but doesn't exist, or payee and store are both
    // known and he doesn't serve there. A code that names just a store passes, and its bill gets
    // payee 0.
    if ((data.initiator && !payee) || (payee && store && !serves)) refuse('收款人不存在')
    return billFor(call, {
      door: 'receipt',
      payer: user.id,
      payee: payee?.id ?? 0,
      storeId: store?.id,
      amount: typed.money,
      note: typed.remarks,
    }).id
  })

  platform.roles.push({
    title: '门店收款码',
    // The %3D is an encoded equals sign, so that "id=…" arrives whole as the value of scene.
    rows: ({ rows }) => [
      ...rows(preparedCollections).map(({ id, amount }) => ({
        text: `${amount ? `收${yuan(amount)}元` : '金额由顾客填写'}：打开 /#/topic/payment/payment?scene=id%3D${id}`,
        steps: {},
      })),
      {
        text: '周启明的固定收款码：打开 /#/topic/payment/payment?merchantId=12&uid=1002',
        steps: {},
      },
    ],
  })
})
