/*
 * Checks which store the app settles on, what it remembers of it, and what survives a change of
 * tenant. The table sets up configuration, people, storage and link for one case and asks
 * getMerchant for the outcome; a pinned store stands above the link, and the link above the
 * default. Storage carries state between the calls, and a missing key reads as an empty string.
 * The table's cases fill it after the app has opened and before the question is put.
 */
import { expect, test, vi } from 'vitest'
import { createPlatform } from '@server/index'
import { people } from '@server/people'
import { configuration } from '@server/tables/config'
import { stores } from '@server/tables/store/stores'
import { fetchConfig, storedConfig } from '@/app/config'
import { keepSharer, switchTenant } from '@/app/tenant'
import { navigateBack, navigateTo } from '@/kit/pages'
import type { Store } from '@/records/store'
import { getMerchant, keepStore, storeIds } from '@/utils/merchant'
import { currentTenant, getStorage, setStorage } from '@/utils/request'
import { fault, openApp, routes, settled, toast } from '../support/app'

const DEFAULT = 11
/**
 * Cut down to the whole second, so 1700000000999 gives 1700000000000. A store left with age 0
 * therefore has a time already reached, while the usual -30000 puts it half a minute ahead.
 */
const now = () => Math.floor(Date.now() / 1000) * 1000

/** A store as an earlier visit left it, `age` ms after it ceased to be fresh. */
const left = (id: number, age = -30_000) => ({ id, type: 1, range: '1.50', time: now() - age })

const cases: {
  what: string
  config?: object
  stored?: Record<string, unknown>
  query?: Record<string, string>
  lastStore?: number
  referrer?: number
  store: number
  toast?: string
}[] = [
  {
    what: 'store mode is off',
    config: { Many_Store: 0 },
    query: { merchantId: '12' },
    store: DEFAULT,
  },
  { what: 'a link names the store', query: { merchantId: '12' }, store: 12 },
  {
    what: 'a pinned store beats the link',
    stored: { user_merchantId: '13' },
    query: { merchantId: '12' },
    store: 13,
  },
  { what: 'a link was made without a store', query: { merchantId: 'undefined' }, store: DEFAULT },
  {
    what: 'the store of the link is gone',
    query: { merchantId: '99' },
    store: DEFAULT,
    toast: '该门店不存在，请切换门店',
  },
  { what: 'the store was chosen just now', stored: { MERCHANT: left(14) }, store: 14 },
  { what: 'the choice is a second too old', stored: { MERCHANT: left(14, 0) }, store: DEFAULT },
  {
    what: 'a bound customer keeps his small shop for good',
    config: { User_Limit_Store: '1' },
    stored: { MERCHANT: left(11, 1e9), smallShop: left(16, 1e9) },
    store: 16,
  },
  {
    what: 'a bound customer gets his last store',
    config: { User_Limit_Store: 1 },
    lastStore: 15,
    store: 15,
  },
  {
    what: "a bound customer gets his referrer's store",
    config: { User_Limit_Store: 1 },
    referrer: 1002,
    store: 12,
  },
  {
    what: 'a bound customer without either gets the default store',
    config: { User_Limit_Store: 1 },
    store: DEFAULT,
  },
]

test.each(cases)(
  '$what',
  async ({ config, stored = {}, query, lastStore, referrer, store, toast: text = '' }) => {
    const platform = createPlatform()
    Object.assign(platform.rows(configuration)[0]!, config)
    // Written for every case, also as undefined, so that a store or referrer the row came with
    // can't decide a case that names none.
    Object.assign(platform.rows(people)[0]!, { merchantId: lastStore, pid: referrer })
    await openApp({ user: 1001, platform })
    for (const [key, value] of Object.entries(stored)) setStorage(key, value)
    expect((await getMerchant(query))?.id).toBe(store)
    expect(toast()).toBe(text)
  },
)

test('a slow or a failing answer never lets the default store win', async () => {
  const platform = await openApp()
  fault(platform, { path: '/api/merchant/detail', kind: 'slow', ms: 60, times: 1 })
  expect((await getMerchant({ merchantId: '12' }))?.id).toBe(12)
  // The default store can't be had now, and the store of the link must still be found without it.
  fault(platform, { path: '/api/merchant/getIsdefault', kind: 'fail' })
  expect((await getMerchant({ merchantId: '13' }))?.id).toBe(13)
})

test('a closed store is shown but not kept', async () => {
  const platform = await openApp()
  platform.rows(stores).find(({ id }) => id === 12)!.isBusiness = 0
  const asked = getMerchant({ merchantId: '12' })
  await vi.waitFor(() => expect(toast()).toBe('该门店暂未营业，请切换门店'))
  expect((await asked)?.id).toBe(12)
  expect(getStorage('MERCHANT')).toBe('')
})

test('a small shop sells in the name of its parent store', () => {
  const parent = { id: 11, type: 1, title: '旗舰店' }
  const shop = keepStore({ id: 16, type: '5', title: '小店', merchantDTO: parent } as Store)
  expect(storeIds(shop)).toEqual({ merchantId: 11, shopId: 16 })
  // The parent goes under MERCHANT with the same time as the shop, so the two age together.
  // Keeping the parent by itself afterwards has to clear smallShop.
  expect(getStorage('MERCHANT')).toMatchObject({ id: 11, time: shop.time })
  keepStore(parent as Store)
  expect(getStorage('smallShop')).toBe('')
})

test('another tenant starts with nothing of the former one', async () => {
  const platform = await openApp()
  const former = currentTenant()
  setStorage('user_merchantId', '12')
  for (const key of ['distribution', 'inMerchantId', 'app_permission']) setStorage(key, 'his')
  const token = getStorage('AUTH_TOKEN')
  // A name such as mvtenant0000002 has 15 characters. One more is turned down, and so are 15 with
  // dots and slashes, and the tenant already in use. A refusal must leave storage and token as
  // they were.
  for (const nonsense of ['', 'short', 'mvtenant0000001x', '../../../evil!!', undefined, former])
    expect(switchTenant(nonsense)).toBe(false)
  expect([getStorage('user_merchantId'), getStorage('AUTH_TOKEN')]).toEqual(['12', token])

  // The former tenant's configuration is held back until the new tenant's has had time to arrive.
  // Its late answer must then be dropped, or the new tenant would show the old solution_name.
  const answerLate = holdConfig({ solution_name: 'the former one' })
  void fetchConfig()
  await settled()
  expect(switchTenant('mvtenant0000002')).toBe(true)
  expect(getStorage('configRes')).toBe('')
  await settled()
  answerLate()
  await settled()
  expect(['distribution', 'inMerchantId', 'app_permission'].map(getStorage)).toEqual(['', '', ''])
  expect(platform.calls.filter(({ path }) => path === '/api/customer/list')).toHaveLength(2)
  expect(storedConfig()).toMatchObject({ CONFIG_PROJECT_TITLE: 'Morvane云平台' })
  expect(storedConfig().solution_name).toBeUndefined()
  expect([getStorage('user_merchantId'), getStorage('appId')]).toEqual(['', 'mvtenant0000002'])
  expect(getStorage('AUTH_TOKEN')).not.toBe(token)
})

test('a link of another tenant closes what was opened for the former one, whose sharer ends with it', async () => {
  await openApp({ route: '/product/detail/detail?id=2001' })
  keepSharer(1004)
  navigateTo('/topic/content/content', { id: 2841, appId: 'mvtenant0000002' })
  await settled()
  expect([routes(), getStorage('pidCode')]).toEqual([['topic/content/content'], ''])
  // With the product page closed nothing lies under the topic, so going back has to lead to the
  // home page.
  navigateBack()
  expect(routes()).toEqual(['pages/index/index'])
})

/** The next question for the configuration gets this answer, but only when the test says so. */
function holdConfig(data: object): () => void {
  const platform = fetch
  let answer: (() => void) | undefined
  vi.stubGlobal('fetch', (address: string, options?: RequestInit) => {
    // Once answer is set a request has been caught, and later ones for the configuration pass to
    // the fetch taken above: the new tenant's question must not be held as well.
    if (answer || !address.includes('/api/config')) return platform(address, options)
    return new Promise((resolve) => {
      answer = () => resolve(Response.json({ code: 0, data }))
    })
  })
  // Call it after a request was caught; before that answer is undefined and the call throws.
  return () => answer!()
}

test('nobody is his own sharer', async () => {
  await openApp({ user: 1001 })
  // The text '1001' has to match the user's id, given to openApp as a number.
  keepSharer('1001')
  expect(getStorage('pidCode')).toBe('')
  keepSharer(1004)
  expect(getStorage('pidCode')).toBe('1004')
})
