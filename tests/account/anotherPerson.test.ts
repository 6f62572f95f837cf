/*
 * Tests what remains on a device when the person using it changes: by a new sign-in after the old
 * one lapsed, by another window, or by leaving the account. `openOrders` sets the scene with open
 * pages and four stored entries, and `belongings` reads these back in a fixed order. The tests
 * then compare routes, user and entries, or whether a request was still sent.
 */
import { expect, test, vi } from 'vitest'
import { people, tokens } from '@server/people'
import type { Platform } from '@server/platform'
import { writeStored, readStored } from '@/kit/storage'
import { navigateTo, switchTab } from '@/kit/pages'
import {
  currentUser,
  getRequest,
  getStorage,
  keepUser,
  leaveAccount,
  postRequest,
  setStorage,
} from '@/utils/request'
import { openApp, routes, settled, tap, type } from '../support/app'

const MINE = 'pages/user/user'
const ORDERS = 'mine/order/order'
const SIGN_IN = 'login/applogin/index'

/**
 * The order matters: the tables and checks below list the expected values by position.
 */
const belongings = () => [
  getStorage('imToken'),
  readStored('myUsername'),
  getStorage('HISTORYS'),
  getStorage('app_permission'),
]

/** Somebody reads his orders, above his own tab. */
async function openOrders(user?: number): Promise<Platform> {
  // A visitor gets no orders page, so only his own tab is open.
  const platform = await openApp({ user })
  switchTab(`/${MINE}`)
  if (user) navigateTo(`/${ORDERS}`)
  await settled()
  // Stored after the app has opened and settled, so that its start can't alter them.
  setStorage('imToken', 'chat')
  writeStored('myUsername', 'MV_1001')
  setStorage('HISTORYS', ['胃药'])
  setStorage('app_permission', '["merchant:page"]')
  return platform
}

async function signInAs(mobile: string) {
  await type('请输入手机号码', mobile)
  await type('请输入短信验证码', '246810')
  await tap(/^已阅读并同意/)
  await tap('登录', 1)
}

// The last two columns are the pages and the belongings that remain. The same person keeps all but
// `app_permission`, which goes in every row. Another person loses pages and entries, while a
// visitor who signs in keeps his, since they belonged to nobody else.
test.each([
  ['himself', 1001, '13800000001', [MINE, ORDERS], ['chat', 'MV_1001', ['胃药'], '']],
  ['another person', 1001, '13800000003', ['pages/index/index'], ['', '', '', '']],
  ['a visitor', undefined, '13800000003', [MINE], ['chat', 'MV_1001', ['胃药'], '']],
])(
  'after a sign-in has lapsed, %s finds his own pages only',
  async (_, user, mobile, open, kept) => {
    const platform = await openOrders(user)
    // Without its token the next request is turned away, which leads to the sign-in page.
    platform.rows(tokens).length = 0
    void getRequest('/api/order/list')
    await settled()
    expect(routes().at(-1)).toBe(SIGN_IN)
    await signInAs(mobile)
    expect([currentUser()?.mobile, routes(), belongings()]).toEqual([mobile, open, kept])
  },
)

// The third column is what the other window writes into the shared storage. In the row with
// `joinedUser` the id has changed to 1003, but 1001 is named as the one who joined, so she goes
// on.
test.each([
  ['somebody else has signed in', 1001, { userInfos: { id: 1003 } }, false],
  ['she has left', 1001, { userInfos: undefined }, false],
  ['the app has gone to another tenant', 1001, { appId: 'mvtenant0000002' }, false],
  ['she has signed in again', 1001, { userInfos: { id: 1001 } }, true],
  [
    'her account has joined an older one',
    1001,
    { userInfos: { id: 1003 }, joinedUser: 1001 },
    true,
  ],
  ['a visitor has signed in', undefined, { userInfos: { id: 1003 } }, true],
])(
  'when %s in another window, this one goes on only with what is still hers',
  async (_, user, stored, goesOn) => {
    const platform = await openApp({ user })
    const reload = vi.fn<() => void>()
    // Replaced by a counter, because the test has to go on after the app asks for a reload.
    vi.stubGlobal('location', { ...location, reload })
    for (const [key, value] of Object.entries(stored)) setStorage(key, value)
    const path = '/api/address/save'
    await postRequest(path, { name: '林小满', phone: '13800000001', house: '文三路 90 号' })
    // A save for the wrong person must not even reach the platform; the window reloads instead.
    expect(platform.calls.some((call) => call.path === path)).toBe(goesOn)
    expect(reload).toHaveBeenCalledTimes(goesOn ? 0 : 1)
  },
)

test('who leaves his account takes everything along, and the next one starts as a visitor does', async () => {
  const platform = await openOrders(1001)
  setStorage('settleFormData_12_1001', '{"cardNo":"330106199205180027"}')
  writeStored('imUserInfo_mv_1004', { nickName: '陈立' })
  leaveAccount()
  // What is left is the phone's and the tenant's.
  const staying = ['appId', 'areaList', 'chatService', 'configRes', 'isVideoScene', 'tabList']
  // The sides are swapped on purpose: every key still in storage must be in this list, but a
  // listed key may be absent. Any other leftover fails the test.
  expect(['deviceId', ...staying.map((key) => `prd_${key}`)]).toEqual(
    expect.arrayContaining(Object.keys(localStorage)),
  )
  // Leaving empties the data but doesn't itself move the user to another page.
  expect([routes(), currentUser(), belongings()]).toEqual([[ORDERS], undefined, ['', '', '', '']])
  navigateTo('/product/search/search')
  keepUser(platform.rows(people).find(({ id }) => id === 1003)!)
  // The pages stay, as for any visitor who signs in, since 1001 was already gone.
  expect(routes()).toEqual([ORDERS, 'product/search/search'])
})
