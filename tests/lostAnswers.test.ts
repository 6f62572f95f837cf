import { expect, test } from 'vitest'
import { addresses } from '@server/tables/account/addresses'
import { relatives } from '@server/tables/account/relatives'
import { registrations } from '@server/tables/clinic/registrations'
import { roster } from '@server/tables/clinic/roster'
import { comments } from '@server/tables/community/comments'
import { posts } from '@server/tables/community/posts'
import { joins } from '@server/tables/loyalty/draws'
import { rechargeCards } from '@server/tables/loyalty/rechargeCards'
import { orders } from '@server/tables/order/orders'
import { payments } from '@server/tables/order/payments'
import { uploads } from '@server/tables/prescription/uploads'
import { contracts } from '@server/tables/store/contracts'
import { formAnswers } from '@server/tables/store/formAnswers'
import { uploads as drawings } from '@server/tables/uploads'
import type { Platform } from '@server/platform'
import type { Table } from '@server/table'
import { postRequest } from '@/utils/request'
import { fault, openApp, signIn } from './support/app'

const KEEPER = 1002
const rowsOf =
  <T>(table: Table<T>) =>
  (platform: Platform) =>
    platform.rows(table).length

interface Sent {
  path: string
  data: (platform: Platform) => Record<string, unknown>
  /** How many there are of what the call makes. */
  count: (platform: Platform) => number
  user?: number
}

const parcels = ({ rows }: Platform) =>
  rows(orders).find(({ id }) => id === 5012)!.deliverList!.length

test.each<Sent>([
  {
    path: '/api/userDrugPeople/newSave',
    data: () => ({ name: '林小禾', tel: '13900001234', idCard: '11010519491231002X' }),
    count: rowsOf(relatives),
  },
  {
    path: '/api/orderdurg/save',
    data: ({ rows }) => ({
      drugImgUrl: '/static/recipe.png',
      addressId: rows(addresses).find(({ uid }) => uid === 1001)!.id,
    }),
    count: rowsOf(uploads),
  },
  {
    path: '/api/v3/custom/form/submit',
    data: () => ({ formId: '7', valueList: [{ fieldId: 1, fieldValue: '想了解包装' }] }),
    count: rowsOf(formAnswers),
  },
  {
    path: '/api/rrLogs/activationCard',
    data: () => ({ cardId: 80010001, cardPW: '246810' }),
    count: ({ rows }) => rows(rechargeCards).filter(({ uid }) => uid).length,
  },
  {
    path: '/api/rostering/v3/create',
    data(platform) {
      const free = ({ money, date, released }: { money: number; date: string; released: number }) =>
        !money && released && date > platform.today()
      const { id, merchantId } = platform.rows(roster).find((slot) => slot.expertId && free(slot))!
      return { id, merchantId, name: '林小满', phone: '13800000001' }
    },
    count: rowsOf(registrations),
  },
  {
    path: '/api/v3/order/deliver/split',
    data({ rows }) {
      const order = rows(orders).find(({ id }) => id === 5012)!
      const [part] = order.deliverList!
      Object.assign(part!, { state: 1 })
      return { id: part!.id, list: [{ id: part!.extendDTOList[0]!.orderProductId, quantity: 1 }] }
    },
    count: parcels,
    user: KEEPER,
  },
  {
    path: '/api/order/weixin/pay',
    data: () => ({ id: 5001 }),
    count: rowsOf(payments),
  },
  {
    path: '/api/v3/activity/multi/joinDraw',
    data: () => ({ luckDrawId: 3401 }),
    count: rowsOf(joins),
  },
  {
    path: '/api/v3/morvane/contract',
    data({ rows }) {
      rows(drawings).push({ id: 5, type: 'image/png', content: '' })
      const signer = 'http://127.0.0.1/static/upload/5.png'
      return { bindId: 12, bindType: 1001, code: 'HT230012', type: 2, signer }
    },
    count: ({ rows }) => rows(contracts).filter(({ second }) => second).length,
    user: KEEPER,
  },
])(
  '$path is done once when its answer was lost, and answers as if nothing had been',
  async ({ path, data, count, user = 1001 }) => {
    const platform = await openApp({ user })
    const sent = data(platform)
    const before = count(platform)
    fault(platform, { path, kind: 'lost', times: 1 })
    expect(await postRequest(path, sent)).toMatchObject({ ok: false })
    const again = await postRequest(path, sent)
    expect(again).toMatchObject({ ok: true })
    // A recharge card answers 1 where it has been used already, an order 115 while it is being paid.
    expect(again).not.toMatchObject({ data: 1 })
    expect(again).not.toMatchObject({ data: { code: 115 } })
    expect(count(platform)).toBe(before + 1)
  },
)

const COMMENT = '/api/v3/fabulous/save'

test('what is said twice counts twice, and each of two people is his own', async () => {
  const platform = await openApp({ user: 1001 })
  const momentsId = platform.rows(posts)[0]!.id
  const comment = () => postRequest(COMMENT, { momentsId, type: 3, content: '谢谢' })
  const before = platform.rows(comments).length
  fault(platform, { path: COMMENT, kind: 'lost', times: 1 })
  await comment()
  signIn(platform, 1003)
  await comment()
  signIn(platform, 1001)
  expect(await comment()).toMatchObject({ ok: true, data: { content: '谢谢' } })
  await Promise.all([comment(), comment()])
  const written = platform.rows(comments).slice(before)
  expect(written.map(({ uid }) => uid)).toEqual([1001, 1003, 1001, 1001])
})
