/*
 * Follows customers through a paid course, a sign-up for an event and a payment at a counter, and
 * compares the screen with the rows in `platform`. In each journey the answer to one request is
 * lost and the button is pressed again; the tables must then hold one row, not two. All pages
 * share the same `platform`, so what one user does can be looked up on another user's page.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { enlists } from '@server/tables/course/contests'
import { courseOrders, makeCode } from '@server/tables/course/lessonAccess'
import { entries } from '@server/tables/course/lessons'
import { collections } from '@server/tables/loyalty/collections'
import { play } from '../support/backstage'
import { follow, loseAnswer, openApp, picture, platform, press, topPage } from './support'

/**
 * Looks only inside the sheet, so that a button of the same name on the page beneath is not
 * tapped.
 */
const answer = (page: Page, name: string) =>
  page.locator('.messaging-sheet').getByRole('button', { name }).tap()
const sees = (page: Page, text: string | RegExp) => topPage(page).getByText(text).last().waitFor()

/** A tap whose answer is lost says so; after a moment the button can be tapped again. */
async function pressInVain(page: Page, name: string, path: string) {
  await loseAnswer(page, path)
  // The wait starts before the tap, or a quick failure would be missed.
  const lost = page.waitForEvent('requestfailed')
  await press(page, name)
  await lost
  await page.waitForTimeout(3100)
}

test('a course from a friend: seen, heard along the way, opened by a code, then bought once', async () => {
  const page = await openApp({
    path: '/course/detail/index?id=8403&userId=1004&parentCode=abc1700000000000',
    signedInAs: 1001,
  })
  await expect.poll(() => page.locator('video').getAttribute('src')).toContain('tea.mp4')
  await press(page, '跟着呼吸放松')
  await sees(page, '00:02')
  await picture(page, 'a lesson is heard')
  await follow(page, '/match/activity/activity')
  await sees(page, /春茶品鉴会/)
  // The course page has been left, yet the browser's media session must still name the lesson that
  // was started there.
  const heard = await page.evaluate(() => navigator.mediaSession.metadata?.title)
  expect(heard).toBe('肩颈自救操')
  await follow(page, '/course/detail/index?id=8403')
  await sees(page, '靠墙天使')

  const lesson = platform.rows(entries).find(({ title }) => title === '靠墙天使')!
  // The code is made for this one lesson of course 8403, so the course as a whole still has to be
  // bought afterwards.
  const { code } = makeCode(platform, { lessonId: 8403, catalogId: lesson.id })
  await press(page, /靠墙天使/)
  await press(page, '使用兑换码解锁课程')
  await page.getByPlaceholder('请输入兑换码').fill(code)
  await press(page, '确认')
  // Reads the markup and not the text, because the word for "locked" is the alternative text of a
  // picture, which the text of the button would leave out.
  await expect
    .poll(() => page.getByRole('button', { name: /靠墙天使/ }).innerHTML())
    .not.toContain('未解锁')

  await pressInVain(page, '购买课程', '/api/lesson/create')
  await press(page, '购买课程')
  await answer(page, '确认支付')
  await sees(page, '课程已购买')
  // The request to buy went out twice, the first time without an answer, and must still have made
  // a single order.
  expect(platform.rows(courseOrders)).toHaveLength(1)
  await press(page, /第二章/)
  await sees(page, '弹力带三式')
  await expect.poll(() => page.getByAltText('未解锁').count()).toBe(0)
  await picture(page, 'a bought course')
})

test('a family goes to the tea fair: signed up, given up, paid later, checked in at the door', async () => {
  const page = await openApp({
    path: '/match/activityDetail/activityDetail?id=8106',
    signedInAs: 1001,
  })
  await press(page, '立即报名')
  await press(page, /家庭票/)
  await press(page, '马上报名')
  await press(page, '+ 添加报名人')
  await press(page, /^周素琴/)
  await press(page, /^确认选择/)
  await sees(page, '周素琴')
  // The chosen person must outlast a reload, for nobody is chosen again before the form is sent.
  await page.reload()
  await sees(page, '周素琴')
  await pressInVain(page, '提交报名', '/api/v3/enlist/create')
  await press(page, '提交报名')
  // Giving up the payment must leave the sign-up in place: it is found again as unpaid and paid
  // from there.
  await answer(page, '放弃支付')
  await press(page, /西溪茶市.*待付款/)
  await press(page, '立即付款')
  await answer(page, '确认支付')
  await press(page, '去添加')
  await press(page, '新增报名人')
  await page.getByPlaceholder('请输入姓名').fill('林小年')
  await page.getByPlaceholder('请输入手机号').fill('13900000052')
  await press(page, '保存')
  await press(page, /^林小年/)
  await press(page, /^确认选择/)
  await sees(page, '13900000052')
  await picture(page, 'a paid sign-up')
  const own = platform.rows(enlists).filter(({ uid, matchId }) => uid === 1001 && matchId === 8106)
  // Money is counted in hundredths, so `99_00` is 99.00 yuan. The array must match in length too,
  // which rules out a second sign-up from the repeated request.
  expect(own).toMatchObject([{ money: 99_00, isSettled: true }])
  expect(own[0]!.people).toHaveLength(3)

  // The code for the door has to be printed first; the lookup below then searches the rows of all
  // roles for the text with its address.
  play(platform, '西溪茶市', '印签到码')
  const door = platform.roles
    .flatMap(({ rows }) => rows(platform))
    .find(({ text }) => text.includes('signIn/login'))!
  // What follows "/#" is the route with its leading slash, the form in which `follow` is given
  // routes elsewhere.
  await follow(page, door.text.split('/#')[1]!)
  await press(page, '女')
  await page.reload()
  await picture(page, 'at the door')
  await press(page, '立即签到')
  await sees(page, '签到成功')

  // This user chooses no ticket and adds nobody. The ￥19.00 on the screen must agree with `19_00`
  // in the row.
  const member = await openApp({
    path: '/match/activityDetail/activityDetail?id=8106',
    signedInAs: 1003,
  })
  await press(member, '立即报名')
  await press(member, '马上报名')
  await sees(member, '￥19.00')
  await press(member, '提交报名')
  await answer(member, '确认支付')
  await sees(member, '报名成功')
  expect(platform.rows(enlists).at(-1)).toMatchObject({ uid: 1003, money: 19_00 })
})

test('25 yuan at the counter: both find them in their records, once', async () => {
  const page = await openApp({
    path: '/topic/payment/payment?merchantId=12&uid=1002',
    signedInAs: 1003,
  })
  // Rows may exist already, so only those after this count are compared: with 4 before, `slice(4)`
  // leaves just the new ones. One must remain although the button was pressed twice.
  const before = platform.rows(collections).length
  await sees(page, /周启明/)
  await page.getByLabel('付款金额').fill('25')
  await pressInVain(page, '马上付款', '/api/receipt/initiateCollection')
  await press(page, '马上付款')
  await answer(page, '确认支付')
  await press(page, '买单记录')
  await sees(page, /25\.00/)
  expect(platform.rows(collections).slice(before)).toMatchObject([{ payer: 1003, amount: 25_00 }])
  const keeper = await openApp({ path: '/payment/receiveList/receiveList', signedInAs: 1002 })
  await sees(keeper, /苏雨晴/)
  await picture(keeper, 'paid at the counter')
})
