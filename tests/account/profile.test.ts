/*
 * Drives the pages on which a user changes data about himself: profile, sign-out and closing of
 * the account, family members, company and notices. Most tests take the live row from the
 * simulated server before acting, so that a later look at it shows what was really stored. They
 * tap through the form, including its refusals, and then compare row, screen and `currentUser`.
 * Some of them change or break the server between two taps to see how an open page copes.
 */
import { describe, expect, test, vi } from 'vitest'
import { createPlatform } from '@server/index'
import { people, tokens } from '@server/people'
import { addresses } from '@server/tables/account/addresses'
import { companies } from '@server/tables/account/companies'
import { pushSwitches } from '@server/tables/account/pushSwitches'
import { relatives } from '@server/tables/account/relatives'
import { navigateTo, topPage } from '@/kit/pages'
import { currentUser } from '@/utils/request'
import {
  answer,
  connect,
  fault,
  hasStarted,
  openApp,
  route,
  routes,
  screen,
  seen,
  sees,
  settled,
  tap,
  toast,
  type,
} from '../support/app'
import { chooses, picture } from '../support/files'
import { play } from '../support/backstage'

describe('the profile', () => {
  test('is saved as typed; another phone has to be proven first', async () => {
    const platform = await openApp({ route: '/mine/userinfo/userinfo', user: 1001 })
    // This is the server's own row, not a copy, so the later checks on it read the stored state.
    const own = platform.rows(people).find(({ id }) => id === 1001)!
    await type('请输入真实姓名', 'Lin')
    await tap('确定')
    expect(toast()).toBe('请输入正确真实姓名（至少2位汉字）')
    await type('请输入真实姓名', '林小漫')
    await type('请输入手机号绑定', '13800000091')
    await tap('确定')
    await sees('验证新手机号')
    // With a new number typed, nothing is saved yet: the name waits together with the number until
    // the code proves the phone.
    expect(own.realName).toBe('林小满')
    await type('请输入短信验证码', '123456')
    await tap('绑定并保存')
    await vi.waitFor(() => expect(own.realName).toBe('林小漫'))
    expect(own).toMatchObject({ mobile: '13800000091', realName: '林小漫' })
    expect(currentUser()?.mobile).toBe('13800000091')
  })

  test('an older account that has the phone keeps its own; what was typed fills its gaps', async () => {
    const platform = createPlatform()
    const own = platform.rows(people).find(({ id }) => id === 1003)!
    // The values are copied because `own` is live; comparing the row with itself would prove
    // nothing.
    const kept = { nickName: own.nickName, realName: own.realName, avatar: own.avatar }
    // A temporary account that then types the phone of user 1003. After the code is accepted he
    // continues as 1003: the typed address fills an empty field, while the typed name 苏小雨 gives
    // way to the real name already there.
    platform.rows(people).push({ id: 99, nickName: '用户0099', avatar: 'new.png', isTmpAccount: 1 })
    await openApp({ route: '/mine/userinfo/userinfo', user: 99, platform })
    await type('请输入真实姓名', '苏小雨')
    await type('请输入详细地址', '文三路 90 号')
    await type('请输入手机号绑定', own.mobile!)
    await tap('确定')
    await type('请输入短信验证码', '123456')
    await tap('绑定并保存')
    await vi.waitFor(() => expect(own.address).toBe('文三路 90 号'))
    expect(own).toMatchObject(kept)
    expect(currentUser()?.id).toBe(1003)
    // The open form has to change as well, or the next save could write the temporary account's
    // nickname over the older one.
    await vi.waitFor(() =>
      expect(screen().getByLabelText<HTMLInputElement>('昵称').value).toBe(kept.nickName),
    )
  })

  test('signing out and closing the account leave nothing of the user on the phone', async () => {
    const platform = await openApp({ route: '/pages/user/user', user: 1001 })
    navigateTo('/mine/set/index')
    await tap('退出登录')
    await answer('cancel')
    expect(currentUser()?.id).toBe(1001)
    await tap('退出登录')
    await answer('confirm')
    expect(currentUser()).toBeUndefined()
    expect(platform.rows(tokens).some(({ uid }) => uid === 1001)).toBe(false)
    // The page is left some time after the toast, later than the one second that `waitFor` allows
    // by default.
    await vi.waitFor(() => expect(routes()).toEqual(['pages/user/user']), { timeout: 3000 })
    await sees('登录')

    await openApp({ route: '/mine/set/index', user: 1001, platform })
    await tap('注销账号')
    await answer('confirm')
    expect(toast()).toBe('账号已注销')
    // A visitor's token may have come in its place by now.
    expect(platform.rows(tokens).some(({ uid }) => uid === 1001)).toBe(false)
    for (const table of [addresses, relatives])
      expect(platform.rows<{ uid: number }>(table).some(({ uid }) => uid === 1001)).toBe(false)
    expect(platform.rows(people).some(({ id }) => id === 1001)).toBe(false)
  })
})

test.each([
  ['退出登录', '退出成功', 'pages/user/user'],
  ['注销账号', '登录已失效，注销账号请重新登录', 'pages/index/index'],
])('%s with a sign-in that has ended asks for no other one', async (button, says, ends) => {
  const platform = await openApp({ route: '/mine/set/index', user: 1001 })
  // The start has to be over before the tokens go. Otherwise its own requests would be the first
  // to find the sign-in ended, and not the tapped button.
  await hasStarted(platform)
  platform.rows(tokens).length = 0
  await tap(button)
  await answer('confirm')
  expect([toast(), currentUser()]).toEqual([says, undefined])
  // A single page on the stack also shows that no sign-in page was opened.
  await vi.waitFor(() => expect(routes()).toEqual([ends]), { timeout: 3000 })
})

test('an account whose closing was never confirmed is known to be closed at the next try', async () => {
  const platform = await openApp({ route: '/mine/set/index', user: 1001 })
  await hasStarted(platform)
  const answering = globalThis.fetch
  // Lets the request reach the server first and throws its reply away afterwards. The account is
  // closed by then, though the phone hears only of a broken network. Rejecting before the call
  // would test a different case, in which nothing was closed.
  vi.stubGlobal('fetch', async (address: string, options?: RequestInit) => {
    const reply = await answering(address, options)
    return address.includes('/cancellation') ? Promise.reject(new TypeError('offline')) : reply
  })
  await tap('注销账号')
  await answer('confirm')
  expect(toast()).toBe('网络不给力，请稍后重试')
  // Replaces the failing `fetch`, so the second try gets a real answer. The account is gone
  // already, and that has to be reported as success.
  connect(platform)
  await tap('注销账号')
  await answer('confirm')
  expect(toast()).toBe('账号已注销')
})

describe('family members', () => {
  test('several are chosen, as the list shows them now', async () => {
    const platform = await openApp({ route: '/pages/user/user', user: 1001 })
    navigateTo('/mine/family/family?isChoose=1')
    await tap('王秀兰')
    // The second tap on 林建国 takes him off again, which is why the button counts one person. The
    // member still chosen is then renamed, and the page that waits must receive 王秀莲, not the name
    // as it was when tapped.
    await tap('林建国')
    await tap('林建国')
    await tap('编辑王秀兰')
    await sees('成员关系')
    await type('请输入真实姓名', '王秀莲')
    await tap('确定')
    await tap('确认选择·1人')
    expect(topPage()!.data.family).toMatchObject([{ id: 2802, name: '王秀莲' }])
    expect(platform.rows(relatives).find(({ id }) => id === 2802)!.name).toBe('王秀莲')
  })

  test('the first member goes to the page that waits for one, and is made once', async () => {
    const platform = await openApp({ route: '/pages/user/user', user: 1002 })
    navigateTo('/mine/addFamily/addFamily?isFirstAdd=1')
    await tap('是')
    await tap('确定')
    expect(toast()).not.toBe('')
    await type('请输入真实姓名', '周启明')
    await type('请输入正确的身份证号码', '330106198801012417')
    // Set on the page's data instead of through a picker. It is the same day that the identity
    // number carries in its digits 7 to 14, 19880101.
    topPage()!.data.birthday = '1988-01-01'
    await type('用于接收短信，请仔细填写', '13800000002')
    // Not awaited, so the second tap comes while the first is still being handled. One stored row
    // at the end shows that only one of them took effect.
    void tap('确定')
    await tap('确定')
    await settled()
    expect(route()).toBe('pages/user/user')
    expect(topPage()!.data.family).toMatchObject([{ name: '周启明', label: '本人' }])
    expect(platform.rows(relatives).filter(({ uid }) => uid === 1002)).toHaveLength(1)
  })
})

describe('the company', () => {
  test('a photographed licence fills the form; what is sent rests until it is reviewed', async () => {
    const platform = await openApp({ route: '/mine/company/company', user: 1001 })
    await tap('提交认证')
    expect(toast()).toBe('请上传上传营业执照')
    // The file has to be ready before the tap, which is what asks for it.
    chooses(picture())
    await tap('上传营业执照')
    const { data } = topPage()!
    // The title is never typed; it is read off the picture. The remaining fields are then written
    // straight into the page's data.
    await vi.waitFor(() => expect(data.form.title).toContain('商贸有限公司'))
    Object.assign(topPage()!.data.form, {
      enterpriseType: 1,
      address: '文三路 90 号',
      nickName: '林小满',
    })
    topPage()!.data.area = [{ name: '浙江省', id: '330000' }]
    await tap('提交认证')
    await answer('confirm')
    await sees('正在审核中，请耐心等待')
    play(platform, '商贸有限公司', '通过')
    expect(platform.rows(companies).at(-1)).toMatchObject({ uid: 1001, status: 2 })
  })

  test('a company that is under review by now is shown as it was filed', async () => {
    const platform = createPlatform()
    const company = platform.rows(companies).find(({ uid }) => uid === 1005)!
    // Without a licence the form would be refused on the phone and never reach the server.
    company.license = 'licence.png'
    await openApp({ route: '/mine/company/company', user: 1005, platform })
    await type('请填写企业所在地址', '文三路 91 号')
    // The review starts behind the open page. The server's row wins: the form must drop the typed
    // 文三路 91 号, show the filed address and lose its submit button.
    Object.assign(company, { status: 1, nickName: '沈知行' })
    await tap('提交认证')
    await sees('正在审核中，请耐心等待')
    expect(toast()).toBe('正在审核中，请耐心等待')
    expect(topPage()!.data.form.address).toBe(company.address)
    expect(screen().queryByText('提交认证')).toBeNull()
  })

  test('special certificates that the page does not show stay', async () => {
    const platform = await openApp({ user: 1005 })
    const company = platform.rows(companies).find(({ uid }) => uid === 1005)!
    // The page offers no place for this kind of certificate. It does not count as an uploaded one,
    // hence the refusal below, but it has to outlive the save and stay ahead of the new
    // `food_licence`.
    company.storageList = [{ imgType: 'other', imgUri: 'x.png' }]
    navigateTo('/mine/companyType/companyType')
    await tap('提交认证')
    expect(toast()).toBe('请上传相关资质证明')
    chooses(picture())
    await tap('食品经营许可证')
    await tap('同意并认可认证协议')
    await tap('提交认证')
    await answer('confirm')
    expect(company.storageList.map(({ imgType }) => imgType)).toEqual(['other', 'food_licence'])
  })
})

test('a notice that the server refuses to turn off stays on', async () => {
  const platform = await openApp({ route: '/mine/pushManage/pushManage', user: 1002 })
  const path = '/manage/v3/user/msg/switch'
  await sees('新订单通知')
  // Refused once only, so the same tap works the second time and leaves the row checked below.
  fault(platform, { path, kind: 'refuse', message: '暂时不能修改', times: 1 })
  await tap('会员通知', 1)
  await settled()
  // Looks the switch up anew at each call, since an element kept from before might have been
  // replaced by a redraw.
  const box = () => document.querySelector('[aria-label="会员通知"]')!
  expect(box().getAttribute('aria-checked')).toBe('true')
  await tap('会员通知', 1)
  // The table lists what is switched off. One row after two taps shows that the refused one stored
  // nothing.
  expect(platform.rows(pushSwitches)).toEqual([{ uid: 1002, templateId: '103' }])
  await tap('接收推送消息通知', 1)
  expect(seen()).not.toContain('新订单通知')
})
