/*
 * Checks the records that tell the platform how pages are visited, shared and liked. Each page has
 * its own behaviour, reached by `behaviourOf`, with a CURRENT_CODE that names the visit; hiding or
 * closing the page sends the record. Where a visitor came from is kept in storage, so that later
 * pages can continue the chain. Tests open a page, empty the table with `told`, act, and read what
 * was added.
 */
import { describe, expect, test, vi } from 'vitest'
import type { Platform } from '@server/platform'
import { behaviours } from '@server/tables/material/behaviour'
import { creatBehaviorCode, saveBehavior } from '@/action_sdk/behaviour'
import { behaviourOf } from '@/action_sdk/pageHooks'
import { switchTenant } from '@/app/tenant'
import { followForeground, whileChoosing } from '@/kit/foreground'
import { navigateBack, navigateTo, reLaunch, topPage } from '@/kit/pages'
import { getStorage } from '@/utils/request'
import { fault, openApp, settled } from './support/app'

let platform: Platform

/** What the platform was told, without the device and the times. */
async function told() {
  // Records still on their way have to arrive first. `splice(0)` then hands over all rows and
  // empties the table, so each call gives only what came since the last one, and a call whose
  // result is dropped clears the ground for the next step.
  await settled()
  return platform.rows(behaviours).splice(0)
}

/**
 * Looks up the top page at the moment of the call. After a navigation it gives another page's
 * behaviour.
 */
const here = () => behaviourOf(topPage()!)

const HOME = '/pages/index/index'

describe('a visit', () => {
  test.each([
    { page: '/product/detail/detail', type: 1, bindId: 7 },
    { page: '/promote/info/info', type: 12, bindId: 0 },
    { page: '/card/index/index', type: 7, bindId: 5 },
    { page: '/mine/address/address', type: 14, bindId: '', typeName: '收货地址' },
  ])('of $page is reported once when it is closed', async ({ page, ...record }) => {
    platform = await openApp({ user: 1001 })
    navigateTo(page, { id: 7, cardId: 5, userId: 1004, parentCode: 'P1' })
    await settled()
    await told()
    // Read before going back, since afterwards `here` would mean the page beneath.
    const code = here().CURRENT_CODE
    navigateBack()
    // The user id was passed as the number 1004 but is reported as text, like other query values.
    const chain = { shareUid: '1004', parentCode: 'P1', uid: 1001, code, behaviorType: 4 }
    const device = { browser: expect.any(String), deviceId: expect.any(String) }
    expect(await told()).toMatchObject([{ ...record, ...chain, ...device, pageUri: page.slice(1) }])
    // The chain stays in storage after the page has closed, which lets later visits continue it.
    expect([getStorage('BEHAVIOR_PARENT_CODE'), getStorage('BEHAVIOR_PARENT_USERID')]).toEqual([
      'P1',
      '1004',
    ])
  })

  test('has a record for each stretch that the page was seen, all with one code', async () => {
    platform = await openApp({ route: '/mine/address/address', user: 1001 })
    const first = topPage()!
    navigateTo('/mine/addAddress/addAddress')
    await settled()
    navigateBack()
    await settled()
    navigateTo('/mine/addAddress/addAddress')
    await settled()
    // Another page is on top by now, so the code is taken from the page that was remembered.
    const { CURRENT_CODE } = behaviourOf(first)
    // The covered page is closed with the one on top, but nobody has seen it since.
    reLaunch(HOME)
    const codes = (await told()).map(({ pageUri, code }) => [pageUri, code === CURRENT_CODE])
    const [address, add] = ['mine/address/address', 'mine/addAddress/addAddress']
    // The address page was seen twice and covered twice, which gives two records with one code.
    // Relaunching adds only the record of the page on top.
    expect(codes).toEqual([
      [address, true],
      [add, false],
      [address, true],
      [add, false],
    ])
  })

  test('is reported when the app goes to the background, not while the phone offers a choice', async () => {
    platform = await openApp({ route: '/mine/address/address', user: 1001 })
    const turn = (visibility: string) => {
      // `document.hidden` can only be read, so its getter is replaced before the event is sent, as
      // listeners look at it then.
      vi.spyOn(document, 'hidden', 'get').mockReturnValue(visibility === 'hidden')
      document.dispatchEvent(new Event('visibilitychange'))
    }
    followForeground()
    // The promise hands its resolver to `choose`, so the test decides when the phone's choice is
    // over. Until then, being hidden sends no record.
    let choose = () => {}
    const choice = whileChoosing(() => new Promise<void>((resolve) => (choose = resolve)))
    turn('hidden')
    turn('visible')
    choose()
    await choice
    expect(await told()).toEqual([])
    turn('hidden')
    expect(await told()).toHaveLength(1)
    turn('visible')
    navigateBack()
    // Becoming visible began a new stretch, and leaving the page closes that one.
    expect(await told()).toHaveLength(1)
  })

  test.each([
    { page: '/pages/webShare/webShare', hidden: 0, closed: 0 },
    { page: '/material/poster/index', hidden: 1, closed: 0 },
    { page: '/product/detail/detail', hidden: 1, closed: 1 },
  ])('of $page: hidden $hidden, closed $closed records', async ({ page, hidden, closed }) => {
    platform = await openApp()
    navigateTo(page)
    await settled()
    await told()
    topPage()!.hide()
    expect(await told()).toHaveLength(hidden)
    // The page is shown again first, because a page that is hidden has no open stretch left to
    // report on closing.
    topPage()!.show()
    navigateBack()
    expect(await told()).toHaveLength(closed)
  })

  // The scene as JSON gives a record for the product and, because it has a materialCode, a second
  // one of type 8 for the material. The older form with underscores gives none.
  test.each([
    {
      what: 'a record',
      scene: JSON.stringify({ id: '7', userId: 1004, parentCode: 'P2', materialCode: 'M1' }),
      reported: [
        { type: 1, bindId: 7, shareUid: 1004, parentCode: 'P2' },
        { type: 8, bindId: 'M1', shareUid: 1004, parentCode: 'P2' },
      ],
    },
    { what: 'the older kind', scene: 'poid=7_mid=11_mvtenant0000001', reported: [] },
  ])('from a printed code of $what', async ({ scene, reported }) => {
    platform = await openApp()
    // The user around the scene is 1002, the one inside it 1004. The inner one wins in the
    // expected records.
    const data = JSON.stringify({ scene, userId: 1002 })
    fault(platform, { path: '/api/code/params', kind: 'answer', data })
    navigateTo('/product/detail/detail', { scene: 'C1' })
    await settled()
    await told()
    navigateBack()
    expect(await told()).toMatchObject(reported)
  })

  test('from a printed code: whoever signs in before it is looked up belongs to its sharer', async () => {
    platform = await openApp()
    const path = '/api/code/params'
    const data = JSON.stringify({ scene: JSON.stringify({ id: '7' }), userId: 1002 })
    fault(platform, { path, kind: 'answer', data, times: 1 })
    // The first lookup is answered once and the next one never is. The sharer must therefore be
    // stored from the first answer. This scene names no user of its own, so the 1002 around it is
    // used.
    fault(platform, { path, kind: 'silent' })
    navigateTo('/product/detail/detail', { scene: 'C1' })
    await settled()
    expect(getStorage('BEHAVIOR_PARENT_USERID')).toBe('1002')
  })
})

describe('what a page reports by itself', () => {
  test('nobody has brought himself, and a page without a title has a name all the same', async () => {
    platform = await openApp({ user: 1001 })
    navigateTo('/product/map/map', { userId: 1001 })
    await settled()
    await told()
    navigateBack()
    // The sharer is the visitor himself, so he is left out. For want of a title, the name is the
    // last two parts of the path.
    expect(await told()).toMatchObject([{ shareUid: '', typeName: 'map/map' }])
    expect(getStorage('BEHAVIOR_PARENT_USERID')).toBe('')
  })

  test('a share names the visit as the parent of what it brings', async () => {
    platform = await openApp({ route: '/mine/address/address', user: 1001 })
    const behaviour = here()
    const { CURRENT_CODE } = behaviour
    behaviour.PAGE_DATA_INIT_FN({ PAGE_NAME: '海报外链', BIND_ID: '' })
    // The path has no query yet, so the code follows a question mark; the longer path below gets
    // an ampersand. This call lacks `sendShare` and leaves no record.
    expect(behaviour.SHARE_BEHAVIOR_FN({ path: 'a/b' }).path).toBe(`a/b?parentCode=${CURRENT_CODE}`)
    // The share is reported with a delay. Faked timers let the page close first, so the visit is
    // recorded before the share even though the share was asked for earlier.
    vi.useFakeTimers()
    const shared = behaviour.SHARE_BEHAVIOR_FN({
      path: 'a/b?x=1',
      sendShare: true,
      codeScene: { id: 7 },
    })
    expect(shared).toEqual({
      path: `a/b?x=1&parentCode=${CURRENT_CODE}`,
      codeScene: { id: 7, parentCode: CURRENT_CODE },
    })
    topPage()!.close()
    vi.advanceTimersByTime(1000)
    vi.useRealTimers()
    expect(await told()).toMatchObject([
      { behaviorType: 4, content: '浏览了海报外链页面' },
      { behaviorType: 5, content: '分享了海报外链页面', typeName: '海报外链', code: CURRENT_CODE },
    ])
  })

  test('likes come and go, and deeds continue the chain that brought the user', async () => {
    platform = await openApp({ user: 1001 })
    navigateTo('/product/detail/detail', { id: 7, parentCode: 'P3' })
    await settled()
    await told()
    here().SEND_THUMBS_FN()
    await settled()
    // Reads the rows without emptying them, which is why the next `told` returns this like
    // together with the collect: 3, then 2.
    expect(platform.rows(behaviours)).toMatchObject([{ behaviorType: 3, type: 1, bindId: 7 }])
    here().SEND_COLLECT_FN()
    expect((await told()).map(({ behaviorType }) => behaviorType)).toEqual([3, 2])
    // Neither the repeat nor the call with IS_THUMBS false sends a record.
    here().SEND_COLLECT_FN()
    here().SEND_COLLECT_FN({ IS_THUMBS: false })
    expect(await told()).toEqual([])

    navigateTo('/mine/address/address')
    await settled()
    await told()
    here().SEND_SELF_FN({ BEHAVIOR_TYPE: 9, BIND_TYPE: 1, BIND_ID: 7 })
    // This page was opened without a parentCode. P3 comes from the product page before it, by way
    // of the storage.
    expect(await told()).toMatchObject([{ behaviorType: 9, parentCode: 'P3', uid: 1001 }])
  })

  test('a chapter ends and the next one begins with a code of its own', async () => {
    platform = await openApp({ route: '/course/detail/index', query: { id: 3 } })
    const behaviour = here()
    const { CURRENT_CODE } = behaviour
    behaviour.PAGE_DATA_INIT_FN({ VIDEO_PALY_DURATTON: 61.7, VIDEO_DURATTON: 90 })
    // A smaller playing time does not replace the larger one: 61.7 stays and is reported as 61,
    // with the fraction cut off.
    behaviour.PAGE_DATA_INIT_FN({ VIDEO_PALY_DURATTON: 12 })
    behaviour.SEND_BROWSE_FN()
    // Only the named fields are cleared. The next record has a new code and a playing time of 0
    // but keeps the duration of 90.
    behaviour.PAGE_DATA_CLEAR_FN({ CURRENT_CODE: true, VIDEO_PALY_DURATTON: true })
    behaviour.SEND_BROWSE_FN()
    const [first, second] = await told()
    expect(first).toMatchObject({ code: CURRENT_CODE, play: { payDuration: 61, duration: 90 } })
    expect(second).toMatchObject({ play: { payDuration: 0, duration: 90 } })
    expect(second!.code).not.toBe(CURRENT_CODE)
  })
})

test('records go out under the current tenant, with a new token when theirs is refused', async () => {
  platform = await openApp()
  const tokensAsked = () => platform.calls.filter(({ path }) => path === '/api/access_token').length
  saveBehavior({ code: 'A' })
  await settled()
  // Counted after the first record went out, so the token that one may have needed is not mistaken
  // for the renewal.
  const asked = tokensAsked()
  // Refused once, the record has to be sent again under a new token. That costs one more token
  // request, and B still arrives a single time.
  fault(platform, { path: '/api/v3/application/public', kind: 'rejected', times: 1 })
  expect(saveBehavior({ code: 'B' })).toBe('B')
  await settled()
  expect(tokensAsked()).toBe(asked + 1)
  switchTenant('mvtenant0000002')
  saveBehavior({ code: 'C' })
  await settled()
  // The token is stored under the tenant's name, so a switch does not reuse the one from before.
  expect(localStorage.getItem('prd_mvtenant0000002_ACTION_TOKEN')).toBeTruthy()
  expect((await told()).map(({ code }) => code)).toEqual(['A', 'B', 'C'])
})

test('a behaviour code is six letters that nobody mixes up, and the time', () => {
  // Characters that look alike, such as I, l, O, 0 and 1, are missing from the set. The 13 digits
  // are as long as a present time in milliseconds.
  expect(creatBehaviorCode()).toMatch(/^[A-HJKMNP-TW-Za-fh-km-npr-tw-z2-8]{6}\d{13}$/)
})
