/*
 * The tests open material pages as a member of staff or a customer and compare what the page shows
 * with the behaviour rows the in-memory platform records. A forward carries a code in its link as
 * parentCode, and the same code must appear in the recorded row, which is how a later visitor is
 * tied to the sender. Passing one platform to two openings keeps those rows, so a chain can be
 * followed across visits; without it each opening starts from fresh tables.
 */
import { waitFor } from '@testing-library/dom'
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { createPlatform } from '@server/index'
import { behaviours } from '@server/tables/material/behaviour'
import { cards } from '@server/tables/material/cards'
import { deeds } from '@server/tables/material/deeds'
import { materials } from '@server/tables/material/materials'
import { staff } from '@server/tables/member/staff'
import { topPage } from '@/kit/pages'
import { setStorage } from '@/utils/request'
import { openApp, route, seen, sees, tap, toast, toasts } from '../support/app'

const ARTICLE = '/material/content/index?ccode=sc301&rootCode=native_content'

/** 陈立 comes from the business centre, which has told the app who he is there. */
async function openAsStaff(route: string, platform = createPlatform()) {
  // Looking the row up in the platform's own staff table keeps the stored identity in step with
  // user 1004, who signs in below. It has to be stored before the app opens.
  const own = platform.rows(staff).find(({ id }) => id === 1004)
  setStorage('userInfoB', own)
  return openApp({ platform, route, user: 1004 })
}

/**
 * Rows come back in table order, so at(-1) is the latest forward of this material. Number() lets a
 * type stored as a string match as well.
 */
const forwards = (platform: ReturnType<typeof createPlatform>, code: string) =>
  platform
    .rows(behaviours)
    .filter(({ behaviorType, bindId }) => Number(behaviorType) === 5 && bindId === code)

test('an article is sent on as a card that leads customers to it and back to the sender', async () => {
  const platform = await openAsStaff(ARTICLE)
  await sees('Morvane云平台 上传于')
  await sees('13800000004')
  // The row count and the displayed number are both taken before the card is made, so the checks
  // below see only what this one forward adds.
  const before = platform.rows(behaviours).length
  const count = Number(/(\d+)次转发/.exec(seen())![1])
  const card = await topPage()!.shareCard('share')
  expect(card!.path).toMatch(
    /^\/martial\/content\/index\?ccode=sc301&rootCode=native_content&appId=mvtenant0000001&userId=1004&parentCode=\w+$/,
  )
  // The code in the card's path must be the one in both new rows; a row with a different code
  // would not lead back to this card.
  const code = card!.path!.split('parentCode=')[1]
  await waitFor(
    () =>
      expect(platform.rows(behaviours).slice(before)).toMatchObject([
        { behaviorType: 5, type: 14, code, typeName: '素材详情' },
        { behaviorType: 5, type: 14, code, client: 'app', source: '1' },
      ]),
    { timeout: 3000 },
  )
  await sees(`${count + 1}次转发`)
  await tap('一键转发')
  await sees('生成海报')
})

test('his next forward goes on with his own chain', async () => {
  const platform = createPlatform()
  await openAsStaff(ARTICLE, platform)
  await tap('一键转发')
  await tap('生成海报')
  // The wait for uid 1004 matters: until his row arrives, the last forward of the article may be
  // somebody else's or absent, and its code would be the wrong one to compare with.
  await waitFor(() => expect(forwards(platform, 'sc301').at(-1)?.uid).toBe(1004))
  const last = forwards(platform, 'sc301').at(-1)!.code
  await openAsStaff(ARTICLE, platform)
  await tap('一键转发')
  await tap('生成海报')
  // Both of the last two forwards must carry the first code. If the second visit had begun a new
  // chain, the newest row would differ.
  await waitFor(() =>
    expect(forwards(platform, 'sc301').slice(-2)).toMatchObject([{ code: last }, { code: last }]),
  )
})

test.each([1001, undefined])('the business is asked nothing for customer %s', async (user) => {
  // Without a user the page must still open for reading, so the same checks run for a known
  // customer and for nobody.
  const platform = await openApp({ route: ARTICLE, user })
  await sees('一枚小标签')
  expect(route()).toBe('material/content/index')
  expect(seen()).not.toContain('编辑')
  expect(platform.calls.map(({ path }) => path).join()).not.toContain('/manage/v3/material')
})

test('whoever has no card yet is led to make one', async () => {
  const platform = createPlatform()
  // Setting the length empties the table in place, so the platform's own array is the one that
  // loses its cards.
  platform.rows(cards).length = 0
  await openAsStaff(ARTICLE, platform)
  await tap('编辑')
  expect(route()).toBe('card/not/not')
})

test('a film is liked and sent on as the one on screen, also by who has no chain', async () => {
  const platform = await openApp({ route: '/material/video/index?code=sc2822', user: 1001 })
  await sees('一片叶子的十二道工序')
  await tap('点赞')
  // The second tap takes the like back: no toast may appear, and the last check of this test finds
  // no row of behaviorType 3 left.
  await tap('点赞')
  expect(toasts).toEqual([])
  await tap('转发')
  await sees('生成海报')
  const card = await topPage()!.shareCard('share')
  expect(card!.path).toContain('/martial/video/index?ccode=sc2822&rootCode=video')
  await waitFor(
    () =>
      expect(platform.rows(behaviours).at(-1)).toMatchObject({
        behaviorType: 5,
        type: 8,
        bindId: 'sc2822',
        client: 'app',
      }),
    { timeout: 3000 },
  )
  expect(platform.rows(behaviours).filter(({ behaviorType }) => behaviorType === 3)).toEqual([])
})

test('where the film is gone the other films of the library are there', async () => {
  await openAsStaff('/material/video/index?code=gone')
  await sees(/@陈立|@沈知行/)
  // The missing film is reported in a toast while another author's film is already on screen, so
  // the page does not end up blank.
  expect(toast()).toBe('内容不存在或已下架')
})

describe('a post for the timeline', () => {
  const POST = '/material/shareContent/index?code=sc2861&rootCode=hair_circle'
  const copied = vi.fn<(text: string) => Promise<void>>()
  const saved = vi.fn<() => void>()
  let platform: ReturnType<typeof createPlatform>

  beforeEach(() => {
    copied.mockReset().mockResolvedValue()
    saved.mockReset()
    // Clipboard and link clicks are replaced by mocks, so a test can read the copied text and
    // count the saved pictures, one click for each.
    vi.stubGlobal('navigator', Object.assign(navigator, { clipboard: { writeText: copied } }))
    vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(saved)
    platform = createPlatform()
    const { params } = platform.rows(materials).find(({ code }) => code === 'sc2861')!
    // Two pictures are kept so that a complete save means exactly two clicks.
    params!.imageList!.length = 2
  })

  test('one tap brings text, link and pictures onto the phone, and whoever comes by the link is his', async () => {
    await openAsStaff(POST, platform)
    await sees('parentCode=')
    await tap('一键转发')
    await waitFor(() => expect(saved).toHaveBeenCalledTimes(2))
    const [text] = copied.mock.lastCall!
    expect(text).toMatch(
      /藏不住的。\r\n想尝的朋友，留个言，我寄给你。\nhttp\S+userId=1004&parentCode=\w+$/,
    )
    // The end of the copied text is the chain's code. The forward row must hold the same one, and
    // reopening the post must show it again instead of a new one.
    const code = text.split('parentCode=')[1]
    await waitFor(() => expect(forwards(platform, 'sc2861')).toMatchObject([{ uid: 1004, code }]))
    expect(platform.rows(deeds)).toMatchObject([{ behavior: 6, type: 7, bindId: '2861' }])

    await openAsStaff(POST, platform)
    await sees(`parentCode=${code}`)
  })

  test('where a picture can not be saved nothing counts as sent', async () => {
    const { params } = platform.rows(materials).find(({ code }) => code === 'sc2861')!
    // Only the second picture is broken. The first could still be fetched, yet no click may happen
    // and no forward may be recorded, so a post is never half delivered.
    params!.imageList![1]!.url = 'blob:nodedata:lost'
    await openAsStaff(POST, platform)
    await tap('图片2')
    await tap('展开')
    await tap('一键转发', 1)
    await waitFor(() => expect(toast()).toBe('图片保存失败'))
    expect(saved).not.toHaveBeenCalled()
    expect(forwards(platform, 'sc2861')).toEqual([])
  })
})
