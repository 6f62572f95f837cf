/*
 * Follows the brochure sc2844 through what a reader can do with it: take a coupon, fill in its
 * form, top up his balance, send it on or verify his number. The tests act on the screen, set the
 * outcome of a payment before the tap that starts it, and compare the result with the platform's
 * rows. Where the page asks repeatedly, only the interval timers are faked, so that the test
 * decides when it asks next. The last test calls openWithApp directly, without a page.
 */
import { expect, test, vi } from 'vitest'
import { createPlatform } from '@server/index'
import { takenCoupons } from '@server/tables/loyalty/coupons'
import { balanceOf, recharges } from '@server/tables/loyalty/wallet'
import { materials } from '@server/tables/material/materials'
import { formAnswers } from '@server/tables/store/formAnswers'
import { openWithApp } from '@/kit/device'
import { expectOutcome } from '@/kit/messaging'
import { topPage } from '@/kit/pages'
import { currentUser } from '@/utils/request'
import {
  asked,
  comeBack,
  consent,
  fault,
  loadAnew,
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

const BROCHURE = '/material/pagesDetail/index?code=sc2844'
/**
 * The query throws unless exactly one element has this placeholder, and it runs anew on each call,
 * so a redrawn field is never read through an old reference.
 */
const field = (placeholder: string) =>
  screen().getByPlaceholderText(placeholder) as HTMLInputElement

test('whoever takes a coupon keeps what he has typed, and the form is checked and sent', async () => {
  const platform = await openApp({ route: BROCHURE, user: 1004 })
  await sees('给您留个座位')
  await type('请填写您的姓名', '王女士')
  // Eleven digits, yet refused below: the check looks at how the number begins and not just at its
  // length.
  await type('请填写手机号码', '12000000000')
  await type('点击输入充值金额', '88.8')
  const button = screen().getAllByText('立即领取')[0]!
  // Both clicks fire before anything is awaited, so the second one comes while the first is still
  // unanswered. One row for the user shows that it was ignored.
  button.click()
  button.click()
  await sees('已存入“我的优惠券”中，可前往查看使用')
  expect(platform.rows(takenCoupons).filter(({ uid }) => uid === 1004)).toHaveLength(1)
  await tap('关闭')
  await sees('去使用')
  // The button reads 去使用 by now, so the page has already taken in the new state of the coupon, and
  // the typed texts must have outlived that.
  expect(field('请填写您的姓名').value).toBe('王女士')
  expect(field('点击输入充值金额').value).toBe('88.8')

  await tap('我要参加', 0)
  expect(toast()).toBe('请输入11位有效手机号')
  await type('请填写手机号码', '13800000009')
  await tap('我要参加', 0)
  await sees('你的信息已提交，会有专业人员联系你，请耐心等待')
  expect(field('请填写您的姓名').value).toBe('王女士')
  const [lead] = platform.rows(formAnswers)
  expect(lead).toMatchObject({ formId: '9100', belongUid: 1004 })
  expect(lead!.libraryId).toBeUndefined()
})

test('a recharge is called done once it is known, and asked about again when the page shows', async () => {
  const platform = await openApp({ route: BROCHURE, user: 1004 })
  const before = Number(balanceOf(platform, 1004))
  await sees('存茶金，随时来喝')
  await type('充值金额', '0.00')
  await tap('立即充值')
  expect(toast()).toBe('输入的充值金额需大于0')
  // An amount with three decimals is not cut to 12.34 but turned away as a whole, and the field
  // keeps its 0.00.
  await type('充值金额', '12.345')
  expect(field('点击输入充值金额').value).toBe('0.00')

  await tap('充100元')
  // The outcome has to be set before the tap that starts the payment. After a refusal the amount
  // of 100 must still be there for a second try.
  expectOutcome('payment', 'refused')
  await tap('立即充值')
  expect(field('点击输入充值金额').value).toBe('100')
  expectOutcome('payment', 'accepted')
  const unheard = { path: '/api/rrLogs/check', kind: 'answer', data: { isSuccess: false } } as const
  fault(platform, { ...unheard, times: 5 })
  // With just the interval functions faked, the repeated asking stands still until the test
  // advances it, while setTimeout and promises run for real.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  await tap('立即充值')
  await vi.advanceTimersByTimeAsync(5000)
  await vi.waitFor(() => expect(toast()).toBe('充值结果确认中，请稍后查看余额'))
  expect(seen()).not.toContain('充值成功')
  // The amount is gone once the payment has been accepted, so another tap is refused instead of
  // paying twice while the result is still open.
  await tap('立即充值')
  expect(toast()).toBe('输入的充值金额需大于0')
  // Showing the page again sets off another check, and this one gets the platform's real answer
  // because the prepared ones are used up.
  comeBack()
  await vi.advanceTimersByTimeAsync(300)
  await sees('充值已成功，可前往“我的钱包”查看余额')
  // One paid row and exactly 100 more: neither the refused payment nor the repeated checks have
  // added anything.
  expect(platform.rows(recharges).filter(({ isPaid }) => isPaid)).toHaveLength(1)
  expect(Number(balanceOf(platform, 1004))).toBe(before + 100)
})

test('a recharge is known though the phone has loaded the app anew while it was paid', async () => {
  const platform = await openApp({ route: BROCHURE, user: 1004 })
  await tap('充100元')
  await tap('立即充值')
  await consent('确认支付')
  // Marks the recharge as paid while the app is about to be loaded anew. The page has to remember
  // across the reload that a result was still awaited.
  platform.rows(recharges).at(-1)!.isPaid = true
  await loadAnew()
  await sees('充值已成功，可前往“我的钱包”查看余额')
  expect(field('点击输入充值金额').value).toBe('')
})

test('what is typed into its form stays when a brochure has been sent on', async () => {
  const platform = await openApp({ route: BROCHURE, user: 1004 })
  await type('请填写您的姓名', '王女士')
  await tap('一键转发')
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  // Counted before the dialog closes, so that a higher number proves the brochure was fetched
  // again. Only then does the name that is still there say anything.
  const fetched = asked(platform, '/api/v3/material/library/detail').length
  await tap('取消', 0)
  await vi.advanceTimersByTimeAsync(2000)
  await vi.waitFor(() =>
    expect(asked(platform, '/api/v3/material/library/detail').length).toBeGreaterThan(fetched),
  )
  await settled()
  expect(field('请填写您的姓名').value).toBe('王女士')
})

test('a visitor says who he is without leaving, and taps again', async () => {
  const platform = createPlatform()
  const { params } = platform.rows(materials).find(({ code }) => code === 'sc2844')!
  const productList = [
    { id: 2001, title: '只剩十罐', minSalePrice: '578.00', isFixedNode: true },
    { id: 2002, title: '不在这里' },
  ]
  const contentObj = { key: 'product', value: { productList } }
  params!.jsonContent!.push({ key: 'fixedNode', value: { type: 'product', contentObj } })
  await openApp({ platform, route: BROCHURE })
  await tap('只剩十罐')
  expect(seen()).not.toContain('不在这里')
  await tap('确定')
  expect(toast()).toBe('请输入手机号')
  await type('请输入手机号', '13800000001')
  await tap('获取验证码')
  await type('请输入短信验证码', '1234')
  await tap('确定')
  expect(toast()).toBe('手机号验证完成')
  expect(currentUser()?.id).toBe(1001)
  // She has had the first coupon for long.
  await sees('去使用')
  // Signing in does not carry out the first tap afterwards. The visitor stays on the brochure and
  // has to tap the product again.
  expect(route()).toBe('material/pagesDetail/index')
  await tap('只剩十罐')
  expect(route()).toBe('product/detail/detail')
})

test('a brochure without blocks is there to be sent on, and its card leads to the customers’ page', async () => {
  const platform = createPlatform()
  const brochure = platform.rows(materials).find(({ code }) => code === 'sc2844')!
  // Without jsonContent in params there is no block to draw, so the page falls back on a line with
  // title, source and upload date.
  Object.assign(brochure, { params: { shareText: '来喝茶' }, uid: undefined })
  await openApp({ platform, route: BROCHURE, user: 1004 })
  await sees(/活动彩页 ?Morvane云平台 上传于\d{4}\.\d\d\.\d\d/)
  const card = await topPage()!.shareCard('share')
  expect(card).toMatchObject({ title: brochure.title, desc: brochure.brief })
  // The card points to the leaflet page and names the sender as userId. The appId and parentCode
  // are checked for their form only.
  expect(card!.path).toMatch(
    /^\/martial\/leaflet\/index\?ccode=sc2844&rootCode=brochure&appId=\w+&userId=1004&parentCode=\w+$/,
  )
})

test('an address goes to the app that opens it, but no script runs', () => {
  // The address is handed over by clicking a link, so replacing click both keeps the test page
  // where it is and shows whether anything was opened.
  const click = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(() => {})
  // Browsers drop leading blanks and line breaks from an address and ignore the case of its
  // scheme, so the second entry is a script just like the first.
  const scripts = ['javascript:alert(1)', ' JAVA\nscript:alert(1)', 'data:text/html,x', 'kf', '']
  expect(scripts.filter(openWithApp)).toEqual([])
  expect(click).not.toHaveBeenCalled()
  expect(openWithApp('weixin://dl/business/?t=1')).toBe(true)
  expect(click).toHaveBeenCalledOnce()
})
