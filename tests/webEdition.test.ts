/*
 * Runs the app with `VITE_EDITION` set to `web` and checks its two dealings with the messaging
 * app: signing in by a redirect that returns with a code, and filling the share menu. Browser
 * objects are replaced so that redirects and menu entries are recorded instead of carried out,
 * while `platform.calls` tells which requests were made.
 */
import { screen as whole } from '@testing-library/dom'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { h } from 'vue'
import { keepConfig } from '@/app/config'
import ServicePopup from '@/components/account/service-popup.vue'
import WxShare from '@/components/material/wx-share.vue'
import { currentUser, setStorage } from '@/utils/request'
import { wxAuthorize } from '@/utils/wx-gz-authorize'
import { openApp, settled } from './support/app'
import { draw } from './support/draw'

beforeEach(() => void vi.stubEnv('VITE_EDITION', 'web'))
afterEach(() => void vi.unstubAllEnvs())

test('a code signs somebody in only when the app has asked for it itself', async () => {
  const platform = await openApp()
  // `assign` only records where the app would go, and `href` can be rewritten later to play the
  // return.
  const place = {
    href: 'http://localhost/?code=stolen&state=1#/pages/index/index',
    assign: vi.fn<(address: string) => void>(),
  }
  vi.stubGlobal('location', place)
  await wxAuthorize()
  // The app never issued state 1, so the code is not redeemed; it asks anew, with code and state
  // gone from the return address.
  const asked = new URL(place.assign.mock.lastCall![0])
  expect(asked.searchParams.get('redirect_uri')).toBe('http://localhost/#/pages/index/index')
  expect(platform.calls.some(({ path }) => path === '/api/wechat/loginV2')).toBe(false)

  keepConfig({})
  setStorage('userInfos', { nickName: '访客' })
  await draw(() => h(ServicePopup))
  whole.getByText('使用完整服务 >').click()
  expect(place.assign).toHaveBeenCalledTimes(2)
  // The return must carry the state of this second request, or it would be turned down like the
  // first.
  const state = new URL(place.assign.mock.lastCall![0]).searchParams.get('state')
  place.href = `http://localhost/?code=mine&state=${state}#/pages/index/index`
  const replaced = vi.spyOn(history, 'replaceState').mockImplementation(() => {})
  await draw(() => h(ServicePopup))
  await vi.waitFor(() => expect(currentUser()?.id).toBeTruthy())
  expect(String(replaced.mock.lastCall![2])).toBe('http://localhost/#/pages/index/index')
  // Still two: the matching state signed him in without a third redirect.
  expect(place.assign).toHaveBeenCalledTimes(2)
  replaced.mockRestore()
})

test('inside the messaging app a page says what its share menu sends', async () => {
  const platform = await openApp()
  keepConfig({ CONFIG_PROJECT_LOGO: '/logo.png' })
  const menu: Record<string, { title: string; link: string; imgUrl: string }> = {}
  const sdk = { config: vi.fn<(options: object) => void>(), ready: (then: () => void) => then() }
  vi.stubGlobal(
    'wx',
    new Proxy(sdk, {
      get: (known, name: string) =>
        known[name as keyof typeof sdk] ?? ((data: never) => void (menu[name] = data)),
    }),
  )
  let share: InstanceType<typeof WxShare>
  await draw(() => h(WxShare, { ref: (drawn) => void (share = drawn as typeof share) }))
  await share!.init({ title: '春茶' })
  // jsdom's own user agent does not name the messaging app, so nothing is registered yet.
  expect(menu).toEqual({})

  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('Phone MicroMessenger/8')
  await share!.init({ title: '春茶' })
  await settled()
  expect(sdk.config).toHaveBeenCalledOnce()
  expect(menu.updateAppMessageShareData).toMatchObject({
    title: '春茶',
    desc: 'Vellmoor',
    link: location.href,
    imgUrl: expect.stringMatching(/^\/logo\.png\?x-oss-process/),
  })
  expect(Object.keys(menu)).toContain('onMenuShareQZone')
  // Of the two `init` calls, only the one inside the messaging app has asked the server.
  expect(platform.calls.filter(({ path }) => path === '/api/getWeiXinJsApiInfo')).toHaveLength(1)
})
