/*
 * Checks that pages do the right thing while something they need is still on its way or has
 * failed. A test sets a delay or failure for one path with `fault`, acts on the page before the
 * answer can be there, and then looks at the route, the toasts or the rows written on the server.
 * The point of the faults is their timing: some are set before the page opens, others between two
 * taps, so that the first load goes well and the next one doesn't. What isn't known yet must not
 * be treated as empty or missing.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { createPlatform } from '@server/index'
import type { Platform } from '@server/platform'
import { codes } from '@server/tables/codes'
import { configuration } from '@server/tables/config'
import { behaviours } from '@server/tables/material/behaviour'
import { memberNotes } from '@server/tables/member/members'
import { staff } from '@server/tables/member/staff'
import { orders } from '@server/tables/order/orders'
import { occupations } from '@server/tables/store/occupations'
import { topPage } from '@/kit/pages'
import { setStorage } from '@/utils/request'
import {
  fault,
  loadAnew,
  openApp,
  route,
  screen,
  sees,
  settled,
  tap,
  toast,
  toasts,
} from '../support/app'
import { LATE } from '../support/late'

const MANAGER = 1005
const SELLER = 1004
const KEEPER = 1002

let platform: Platform
beforeEach(() => void (platform = createPlatform()))
/**
 * Delays the answers of a path by `LATE` milliseconds. No `times` is given, so the delay isn't
 * limited to the first call.
 */
const slow = (path: string) => fault(platform, { path, kind: 'slow', ms: LATE })

test.each(['slow', 'fail'] as const)(
  'who mends a filed application finds it, though his account is %s',
  async (kind) => {
    platform.rows(configuration)[0]!.merchant_settlement_agreement = ''
    const filed = { id: 99, uid: 1001, title: '小满茶铺', fullName: '小满茶业', state: 2 }
    platform.rows(occupations).push(filed)
    fault(platform, { path: '/api/user/info', kind, ms: LATE })
    await openApp({ route: '/merchant/occupation/form/index', user: 1001, platform })
    // A function, because the field may be drawn again while data comes in. The query gives null
    // instead of throwing when there is no field yet.
    const title = () => screen().queryByPlaceholderText<HTMLInputElement>('请输入品牌/店铺名称')
    await vi.waitFor(() => expect(title()).toBeTruthy())
    expect(title()!.value).toBe('小满茶铺')
  },
)

test('an invitation names the acting store, whichever the business centre was about', async () => {
  // Two different stores are stored on purpose: 13 is the one acted for, 12 the one the business
  // centre was about. The invitation's scene must name 13.
  setStorage('inMerchantId', 13)
  setStorage('manage_merchant', { id: 12, erpCode: 'MD0012' })
  await openApp({ route: '/merchant/myMerchant/index', user: MANAGER, platform })
  await tap('邀请入驻+')
  // Until the code is made, reading or parsing the last row throws or the comparison fails.
  // `waitFor` takes either as a reason to try again.
  await vi.waitFor(() =>
    expect(JSON.parse(platform.rows(codes).at(-1)!.scene)).toEqual({
      userId: MANAGER,
      parentCode: 'HM0013',
      merchantId: 13,
    }),
  )
})

test('a second label joins the first, though the customer is read slowly', async () => {
  const note = platform.rows(memberNotes).find(({ uid }) => uid === 1001)!
  note.characterList = []
  await openApp({ route: '/member/detail/detail?id=1001', user: MANAGER, platform })
  await tap('新建标签')
  await tap('高意向')
  // Set after the first label is chosen and before it is saved, so the detail page is shown again
  // while the customer is still being read. A second save built on the labels known by then could
  // lose the first one; hence the length of 2.
  slow('/api/user/info')
  await tap('保存')
  // Two seconds, since the one second that `waitFor` allows by default may not be enough with the
  // delay.
  await vi.waitFor(() => expect(route()).toBe('member/detail/detail'), 2000)
  await tap('新建标签')
  await tap('待跟进')
  await tap('保存')
  await vi.waitFor(() => expect(note.characterList).toHaveLength(2), 2000)
})

test('the roles of a colleague stay while they can’t be read', async () => {
  await openApp({ route: '/team/add/add?memberId=301', user: MANAGER, platform })
  await tap(/^角色配置/)
  topPage()!.forgetParts()
  // The fault ends after two failed reads, so the tap on 重试 finds a list that can be read again.
  fault(platform, { path: '/manage/role/list', kind: 'fail', times: 2 })
  await loadAnew()
  await sees('重试')
  // Without the roles there must be no button to confirm, as confirming then would store a choice
  // nobody made.
  expect(screen().queryByText('确定')).toBeNull()
  await tap('重试')
  await tap('确定')
  await sees(/角色配置\s*店长/)
})

test.each(['slow', 'fail'] as const)(
  'a brand chooses from its own categories, though its store is %s',
  async (kind) => {
    const path = '/manage/v3/morvane/merchant/center'
    setStorage('inMerchantId', 12)
    // The store is late or fails once. The category page must still open with the code of the
    // brand's own categories, which is checked in its query.
    fault(platform, { path, kind, ms: LATE, times: 1 })
    await openApp({
      route: '/businessProduct/addProduct/addProduct?type=1',
      user: KEEPER,
      platform,
    })
    await tap('产品分类')
    await vi.waitFor(() => expect(route()).toBe('businessProduct/cateSort/cateSort'))
    expect(topPage()!.query.code).toBe('pinpai')
  },
)

/** 陈立 has sent it on before. */
async function openMaterial(route: string, code: string) {
  setStorage(
    'userInfoB',
    platform.rows(staff).find(({ id }) => id === SELLER),
  )
  // The `code` of this earlier share is the chain that the tests below expect as `parentCode`;
  // `bindId` ties it to the material being opened, and `uid` to the seller.
  platform.rows(behaviours).push({
    id: platform.newId(),
    behaviorType: 5,
    type: 8,
    bindId: code,
    uid: SELLER,
    code: 'chain',
    parentCode: '',
    createDate: platform.daysAgo(0),
  })
  await openApp({ route, user: SELLER, platform })
}

test.each(['/manage/program', '/manage/v3/material/statics/valid/share'])(
  'a post is copied with its link, though %s is late or lost',
  async (path) => {
    const copied = vi.fn<(text: string) => Promise<void>>().mockResolvedValue()
    // Adds a clipboard to the existing navigator, so that its other properties stay and the copied
    // text can be read from the mock.
    vi.stubGlobal('navigator', Object.assign(navigator, { clipboard: { writeText: copied } }))
    // The path gets both a single failure and a delay, and the link must be complete in spite of
    // them.
    fault(platform, { path, kind: 'fail', times: 1 })
    slow(path)
    await openMaterial('/material/shareContent/index?code=sc2861&rootCode=hair_circle', 'sc2861')
    await tap('复制文案')
    await vi.waitFor(() => expect(copied).toHaveBeenCalled(), 5000)
    // The link must stand on a line of its own at the very end of the text, with the chain as its
    // last parameter.
    expect(copied.mock.lastCall![0]).toMatch(/\nhttp\S+parentCode=chain$/)
  },
)

test('a forward goes on with his own chain, though it comes late', async () => {
  // Set before the page opens, so the chain is still on its way when the forward is tapped. The
  // poster's scene has to wait for it.
  slow('/manage/v3/material/statics/valid/share')
  await openMaterial('/material/content/index?ccode=sc301&rootCode=native_content', 'sc301')
  await tap('一键转发')
  await tap('生成海报')
  await vi.waitFor(() =>
    expect(JSON.parse(platform.rows(codes).at(-1)!.scene)).toMatchObject({
      ccode: 'sc301',
      parentCode: 'chain',
    }),
  )
})

test('who has a mini-program is not led to register one when the server fails', async () => {
  await openApp({
    route: '/businessProduct/previewDetail/previewDetail?id=2001',
    user: MANAGER,
    platform,
  })
  fault(platform, { path: '/manage/program', kind: 'fail' })
  // Remembers how many calls there were before the tap. Slicing from there leaves out the calls
  // made by opening the page.
  const { length } = platform.calls
  await tap('小程序打开')
  await vi.waitFor(() => expect(toast()).toContain('服务器开小差了'))
  expect(platform.calls.slice(length).map(({ path }) => path)).not.toContain(
    '/manage/v3/developers/getInfoStatus',
  )
})

test('nobody is told that a pickup code doesn’t exist when the server fails', async () => {
  fault(platform, { path: '/api/order/merchant/list', kind: 'fail' })
  await openApp({ route: '/merchant/write/index?merchantId=11', user: KEEPER, platform })
  // The pickup code is taken from an order on the server, so it does exist and an answer that it
  // doesn't would be wrong.
  topPage()!.setData({ code: platform.rows(orders).find(({ id }) => id === 5010)!.code })
  await tap('查询')
  await vi.waitFor(() => expect(toast()).toContain('服务器开小差了'))
  await settled()
  expect(route()).toBe('merchant/write/index')
})

test('who has a card chooses it for a poster, however late it comes', async () => {
  await openApp({ route: '/material/poster/index?code=hb2781', user: SELLER, platform })
  await tap('更换落地页')
  // Slowed once the page is open and just before the card is chosen. The empty list of toasts
  // shows that the wait isn't reported as a missing card.
  slow('/api/v3/visiting/card/userInfo')
  await tap('名片')
  await tap('保存')
  await vi.waitFor(() => expect(route()).toBe('material/poster/index'))
  expect(toasts).toEqual([])
})
