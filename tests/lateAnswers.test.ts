/*
 * Slows down single requests with `fault` and lets the user act before the answer is there. A page
 * must not take a missing answer for an empty one, and a late proposal must not replace what the
 * user has chosen. Some tests also load the app anew with the same request slow, as the choice has
 * to outlive that too.
 */
import { expect, test, vi } from 'vitest'
import { createPlatform } from '@server/index'
import { relatives } from '@server/tables/account/relatives'
import { collectionPeriods } from '@server/tables/loyalty/collections'
import { navigateTo, topPage } from '@/kit/pages'
import {
  fault,
  loadAnew,
  openApp,
  route,
  seen,
  sees,
  settled,
  tap,
  toasts,
  type,
} from './support/app'
import { answered, LATE } from './support/late'

const ORDER = '/product/subOrder/subOrder?ids=6001&merchantId=12'
const PEOPLE = '/api/userDrugPeople/list'

test.each([
  ['/prescription/Consultation/index?orderId=5029', 1003, PEOPLE, '用药人', 'drugUsersList'],
  [
    '/match/sign/sign?id=8106&priceId=81061',
    1001,
    '/api/v3/matchParticipant/list',
    '+ 添加报名人',
    'match/userList',
  ],
  [
    '/serviceProject/serviceIndex/serviceIndex?projectId=2109&skuId=210900',
    1001,
    PEOPLE,
    '+ 选择家庭成员',
    'mine/family',
  ],
  ['/outpatient/confirm/index', 1001, '/api/userDrugPeople/getDefault', '添加', 'mine/family'],
  [ORDER, 1001, '/api/address/get/default', '收货地址', 'mine/address'],
])('on %s, %i is asked for nobody new before %s has answered', async (...row) => {
  // The columns are the page, the user, the slow path, the button to tap and a piece of the route
  // that must follow.
  const [page, user, path, button, list] = row
  const platform = await openApp({ route: '/mine/feedback/feedback', user })
  const chosen = { timeListObj: { id: 1 }, merchant: { id: 15 } }
  // Laid on the page that is open now, before the next one is put on top of it.
  topPage()!.data.selectObj = chosen
  fault(platform, { path, kind: 'slow', ms: LATE })
  navigateTo(page)
  await tap(button)
  await vi.waitFor(() => expect(route()).toContain(list))
})

test('who has just saved the one who takes the medicine sends it for him', async () => {
  const platform = createPlatform()
  const people = platform.rows(relatives)
  // Taken out first and kept for later; the next statement removes the user's other relatives. The
  // user must have a row: for -1 `splice` would take the last row of the table.
  const [himself] = people.splice(
    people.findIndex(({ uid }) => uid === 1003),
    1,
  )
  people.splice(0, people.length, ...people.filter(({ uid }) => uid !== 1003))
  await openApp({ route: '/prescription/Consultation/index?orderId=5029', user: 1003, platform })
  await tap('急性咽炎')
  await tap('新建用药人')
  // Puts the row back in place of filling in the form, so the list has one person when the page
  // asks again.
  people.push(himself!)
  fault(platform, { path: PEOPLE, kind: 'slow', ms: LATE })
  await tap('返回')
  // Empties the shared array in place, so that messages from before the submission do not count.
  toasts.length = 0
  await tap('提交')
  await vi.waitFor(() => expect(route()).toBe('prescription/dialogue/index'))
  expect(toasts).toEqual([])
})

test.each<{
  what: string
  page: string
  user: number
  late: string
  /**
   * Either texts to tap in this order, or a function for what tapping cannot do.
   */
  choose: (string | RegExp)[] | (() => Promise<void>)
  reads: string | RegExp
}>([
  {
    what: 'an order without the balance',
    page: ORDER,
    user: 1001,
    late: '/api/rrLogs/extendNew',
    choose: ['余额', /^账户余额/, '确定'],
    reads: '不使用余额',
  },
  {
    what: 'the period of a list',
    page: '/payment/receiveList/receiveList',
    user: 1002,
    late: '/api/receipt/getDefaultOption',
    choose: ['本月', '本日', '确定'],
    reads: /本日/,
  },
  {
    what: 'a review',
    page: '/mine/comments/comments?id=5009',
    user: 1003,
    late: '/api/order/detail',
    // Four characters are typed, hence `4/200` below.
    choose: () => type('产品评价', '很香很甜'),
    reads: '4/200',
  },
])(
  'the user’s choice lies over what the page proposes, however late it does: $what',
  async ({ page, user, late, choose, reads }) => {
    const platform = createPlatform()
    // Added in each case, but it belongs to user 1002, who opens the list of receipts.
    platform.rows(collectionPeriods).push({ uid: 1002, timeType: 2 })
    fault(platform, { path: late, kind: 'slow', ms: LATE })
    await openApp({ route: page, user, platform })
    topPage()!.scroller!.click()
    await answered()
    if (typeof choose === 'function') await choose()
    else for (const step of choose) await tap(step)
    await sees(reads)
    // The whole text of the page is remembered and must be the same after the reload and the
    // second late answer.
    const chosen = seen()
    await loadAnew()
    topPage()!.scroller!.click()
    await answered()
    await settled()
    await sees(reads)
    expect(seen()).toBe(chosen)
  },
)

test('the roles of a new colleague come, though the phone loads the app anew before they are on their page', async () => {
  const platform = await openApp({ route: '/team/add/add?isAdd=1', user: 1005 })
  await tap(/^角色配置/)
  // Nothing of the page was kept yet.
  topPage()!.forgetParts()
  fault(platform, { path: '/manage/role/list', kind: 'slow', ms: LATE })
  await loadAnew()
  expect(seen()).not.toContain('暂无数据')
  // The row is not tapped again after the reload, so its list has to be open still.
  await tap('客服')
  await tap('确定')
  await sees(/角色配置\s*客服/)
})
