/*
 * Makes single answers of the simulated server slow, lost or refused, and checks that pages
 * neither claim nor do anything that rests on an answer they lack. Faults are set by path, before
 * the app opens or just ahead of the tap that matters. The tests then look at both sides: what the
 * screen says meanwhile, and which rows or requests the server has in the end. A hasty tap must
 * therefore not undo a follow, a favourite or a like that the server already holds.
 */
import { describe, expect, test, vi } from 'vitest'
import { createPlatform } from '@server/index'
import type { Fault } from '@server/faults'
import type { Platform } from '@server/platform'
import { referrals } from '@server/tables/account/accounts'
import { commentLikes, comments } from '@server/tables/community/comments'
import { fabulous } from '@server/tables/community/posts'
import { teams } from '@server/tables/community/teams'
import { takenCoupons } from '@server/tables/loyalty/coupons'
import { deeds } from '@server/tables/material/deeds'
import { favourites } from '@server/tables/product/noted'
import { dayAhead } from '@server/tables/clinic/roster'
import { stores } from '@server/tables/store/stores'
import { navigateTo, topPage } from '@/kit/pages'
import { keepStore } from '@/utils/merchant'
import {
  asked,
  fault,
  openApp,
  route,
  screen,
  seen,
  sees,
  settled,
  tap,
  toast,
  type,
} from '../support/app'
import { answered, LATE } from '../support/late'
import { signsIn } from '../support/signsIn'

const late = (path: string): Fault => ({ path, kind: 'slow', ms: LATE })
/**
 * Fails a single time, so the next request to the same path, such as one sent by 重试, gets its
 * answer.
 */
const lost = (path: string): Fault => ({ path, kind: 'fail', times: 1 })

// Each row gives the page, the user, the path that is held up, the text that must not show yet and
// the text that is right afterwards. In the first row both texts are 保存: the button itself has to
// wait until the user is loaded.
test.each([
  ['/open/info/index', 1001, '/api/user/info', '保存', '保存'],
  ['/match/sign/sign?id=8106&priceId=81061', 1003, '/api/user/levelDetails', '￥99', '合计：￥69'],
  [
    '/serviceProject/serviceIndex/serviceIndex?projectId=2109&skuId=210900',
    1001,
    '/api/v3/professional/page',
    '由门店安排',
    '+ 选择医技师',
  ],
])('%s claims and asks nothing of %i before %s has answered', async (...row) => {
  const [page, user, path, claim, truth] = row
  const platform = createPlatform()
  fault(platform, lost(path))
  await openApp({ route: page, user, platform })
  await sees('重试')
  expect(seen()).not.toContain(claim)
  // The one failure is used up by now. The retry is made slow, so the page is also checked while
  // it waits, not only after it has failed.
  fault(platform, late(path))
  await tap('重试')
  expect(seen()).not.toContain(claim)
  await sees(truth)
})

test.each([late, lost])('whoever follows a captain still does after a tap in haste', async (of) => {
  const platform = createPlatform()
  const bindId = String(platform.rows(teams).find(({ id }) => id === 8801)!.uid)
  // She follows the captain already, but the page cannot know it until `/api/v3/get` answers. The
  // tap on 关注 falls into that gap.
  platform.rows(deeds).push({ id: 1, uid: 1003, behavior: 1, type: 11, bindId, createDate: '' })
  fault(platform, of('/api/v3/get'))
  await openApp({ route: '/office/teamInfo/index?id=8801', user: 1003, platform })
  await tap('关注')
  await answered()
  expect(screen().getAllByText('已关注')).toHaveLength(2)
  // No request of kind 11 may have gone out, since she follows him already and the tap has nothing
  // left to save.
  expect(asked(platform, '/api/v3/save').filter(({ type: kind }) => Number(kind) === 11)).toEqual(
    [],
  )
})

test('people are signed up with the answers that were just changed', async () => {
  const platform = await openApp({ route: '/match/sign/sign?id=8106&priceId=81061', user: 1001 })
  await sees('林小满')
  await tap('+ 添加报名人')
  await tap('编辑林小满')
  await type('请输入姓名', '林大满')
  // Slows the list that is fetched again after saving, so that the choice is confirmed while the
  // old answers could still be around. The sign-up page must show 林大满, not 林小满.
  fault(platform, late('/api/v3/matchParticipant/list'))
  await tap('保存')
  await vi.waitFor(() => expect(route()).toBe('match/userList/userList'))
  await tap('确认选择·1人')
  await vi.waitFor(() => expect(route()).toBe('match/sign/sign'))
  await sees('林大满')
})

describe('who was invited', () => {
  const LOCK = '/api/v3/distribution/lock'
  const invited = { route: '/promote/apply/apply?userId=1004', user: 1001 }

  test('applies once the server knows by whom', async () => {
    const platform = createPlatform()
    // While the inviter is not registered the form stays hidden, because an application sent then
    // would not be tied to user 1004. The retry leaves the row in `referrals` that the last line
    // looks for.
    fault(platform, lost(LOCK))
    await openApp({ ...invited, platform })
    await sees('申请信息没有加载出来')
    expect(seen()).not.toContain('我已阅读')
    await tap('重试')
    await sees('我已阅读')
    expect(platform.rows(referrals)).toContainEqual({ uid: 1001, pid: '1004', shareCode: '' })
  })

  test('applies also where the server refuses the inviter', async () => {
    const platform = createPlatform()
    // A refusal is an answer, unlike a lost request: trying again would not change it, so the form
    // opens without the inviter.
    fault(platform, { path: LOCK, kind: 'refuse' })
    await openApp({ ...invited, platform })
    await sees('我已阅读')
  })
})

const POST = 8501
const uid = 1003
// Each row names a page, the request whose answer tells her marks, the table that holds them and
// the rows put there beforehand. `button` is 收藏 unless a row says otherwise.
test.each([
  {
    page: '/match/activityDetail/activityDetail?id=8106',
    path: '/api/match/detail',
    table: deeds,
    marks: () => [{ id: 1, uid, behavior: 2, type: 2, bindId: '8106', createDate: '' }],
  },
  {
    page: '/product/detail/detail?id=2001',
    path: '/api/product/detail',
    table: favourites,
    marks: () => [{ id: 1, uid, productId: 2001 }],
  },
  {
    page: '/product/groupDetail/groupDetail?id=2304&acid=7100',
    path: '/api/product/detail',
    table: favourites,
    marks: () => [{ id: 1, uid, productId: 2304 }],
  },
  {
    page: `/office/detail/detail?contentId=${POST}`,
    path: '/api/v3/moments/info',
    table: fabulous,
    marks: () => [{ uid, momentsId: POST, type: 5 }],
  },
  {
    page: `/office/detail/detail?contentId=${POST}`,
    path: '/api/v3/fabulous/list',
    button: '点赞评论',
    table: commentLikes,
    marks: (platform: Platform) =>
      platform.rows(comments).map(({ id: commentId }) => ({ uid, commentId })),
  },
])('what she has marked on $page stays so when she signs in to mark it', async (row) => {
  const { page, path, button = '收藏', table, marks } = row
  const platform = createPlatform()
  // These very objects go into the table and are looked for by identity at the end. A mark that
  // was removed and then made anew would therefore count as lost.
  const marked: object[] = marks(platform)
  const rows: object[] = platform.rows<object>(table)
  rows.push(...marked)
  await openApp({ route: page, platform })
  // Tapped as a visitor, this leads to the sign-in page. The fault set next slows the reading that
  // follows the sign-in, so the second tap comes before the page knows of her mark.
  await tap(button)
  fault(platform, late(path))
  await signsIn('13800000003')
  await tap(button)
  // Two waits leave time for a request that is sent only after the first late answer.
  await answered()
  await answered()
  expect(marked.filter((mark) => !rows.includes(mark))).toEqual([])
})

test.each([late, lost])('a member takes the coupon of her level at once', async (of) => {
  const platform = createPlatform()
  fault(platform, of('/api/user/levelDetails'))
  await openApp({ route: '/mine/vip/vip', user: 1003, platform })
  topPage()!.data.swiperCurrent = 1
  // Counted first, so that the final check proves one coupon was taken, not none and not two.
  const before = platform.rows(takenCoupons).length
  await tap(/金叶生日券/)
  await expect.poll(toast).toBe('领取成功')
  expect(platform.rows(takenCoupons)).toHaveLength(before + 1)
})

test('a promoter applies for the next grade, though his own got lost at first', async () => {
  const platform = createPlatform()
  // Has no `times`, so it lasts until the faults are emptied below. Until then the page must not
  // call him a partner already.
  fault(platform, { path: '/api/distribution/level', kind: 'fail' })
  await openApp({ route: '/promote/infoTwo/infoTwo', user: 1004, platform })
  await answered()
  expect(seen()).not.toContain('已是合伙人')
  platform.faults.length = 0
  await tap('免费申请开通')
  await vi.waitFor(() => expect(route()).toBe('promote/apply/apply'))
})

test('a number says its department, however late that comes', async () => {
  const platform = createPlatform()
  keepStore(platform.rows(stores).find(({ id }) => id === 15)!)
  // The appointment page is reached with the department's id alone, so its name can only come from
  // this slow answer. The confirmation page has to fill it in whenever it arrives.
  fault(platform, late('/api/v3/unified/tree/list/departmentInfo'))
  await openApp({ route: '/pages/user/user', user: 1001, platform })
  navigateTo('/outpatient/appointment/index?doctorId=2601&departmentId=3011')
  await tap(dayAhead(platform, 1))
  await tap(/14:00-15:00/)
  await tap(/^预约（余/)
  await vi.waitFor(() => expect(route()).toBe('outpatient/confirm/index'))
  await sees('预约科室中医内科')
  await settled()
})
