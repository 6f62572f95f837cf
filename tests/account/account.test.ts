/*
 * Tests how an account comes by its phone, picture, name and the person who brought the user. The
 * tests that open the app build a platform of their own, work the pages by their visible texts,
 * and then compare the screen or route with `currentUser` and with the platform's rows. Answers
 * from outside the page, such as a chosen file or a refused phone number, have to be set with
 * `chooses` or `expectOutcome` before the tap that needs them.
 */
import { screen as whole } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { h } from 'vue'
import { referrals } from '@server/tables/account/accounts'
import { codes } from '@server/tables/codes'
import { createPlatform } from '@server/index'
import { people } from '@server/people'
import UpdateUserinfo from '@/components/account/update-userinfo/update-userinfo.vue'
import { askBeforeLeaving } from '@/kit/leaving'
import { expectOutcome } from '@/kit/messaging'
import { navigateTo } from '@/kit/pages'
import { missingOf } from '@/rules/account/account'
import { currentUser, getStorage, setStorage } from '@/utils/request'
import { loadAnew, openApp, route, routes, sees, settled, tap, toast, type } from '../support/app'
import { draw } from '../support/draw'
import { chooses, picture } from '../support/files'

/** A platform with somebody who has just come through the messaging platform. */
function withNewcomer() {
  // The person has no phone and no picture. His row is pushed last, which is why the tests below
  // find him with `rows(people).at(-1)`.
  const platform = createPlatform()
  platform.rows(people).push({ id: 2000, nickName: '用户2000' })
  return platform
}

test('the tab bar asks once for a missing phone, then lets the user go on', async () => {
  const platform = withNewcomer()
  await openApp({ route: '/pages/index/index', user: 2000, platform })
  await tap('我的')
  await sees('更多服务，请绑定手机号')
  // The first tap only brings up the question, so the route hasn't moved; the second tap below
  // gets through with the phone still missing.
  expect(route()).toBe('pages/index/index')
  expect(await askBeforeLeaving()).toBe(false)
  await tap('我的')
  expect(route()).toBe('pages/user/user')
})

test('the phone is bound where it was asked for, by a code or by the messaging platform', async () => {
  const platform = withNewcomer()
  await openApp({ route: '/pages/index/index', user: 2000, platform })
  await tap('我的')
  await type('请输入手机号码', '13700000008')
  await type('请输入短信验证码', '123456')
  await tap('绑定')
  // Phone and code are both filled in, so the missing consent alone holds the binding back.
  expect(toast()).toBe('请先同意用户协议')
  expectOutcome('phoneNumber', 'refused')
  await tap('微信手机号快捷绑定')
  // Refusing to hand over the number must leave the account as it was.
  expect(currentUser()?.mobile).toBeUndefined()

  await tap(/^我已阅读并同意/)
  await tap('绑定')
  // Binding goes on after the tap has settled, so the check is repeated until the user has his
  // phone.
  await vi.waitFor(() => expect(currentUser()?.mobile).toBe('13700000008'))
  expect(platform.rows(people).at(-1)).toMatchObject({ id: 2000, mobile: '13700000008' })
  expect(getStorage('isShowUpdateMobile')).toBe('')
})

test('picture and name are saved as they are given', async () => {
  const platform = withNewcomer()
  await openApp({ user: 2000, platform })
  // Set beforehand, so that finding it empty at the end proves that a complete profile has cleared
  // it.
  setStorage('isShowUpdateInfo', true)
  const closed = vi.fn<(confirmed?: 1) => void>()
  await draw(() =>
    h(UpdateUserinfo, { updateInfo: true, isUpdate: true, onUpdateMobileInfo: closed }),
  )
  const press = async (name: string) => {
    whole.getByRole('button', { name }).click()
    await settled()
  }
  const confirm = () => press('保存并继续使用')

  // Each confirmation names the first thing still lacking: consent, then the picture, then the
  // name.
  await confirm()
  expect(toast()).toBe('请先同意用户协议')
  whole.getByRole('checkbox').click()
  await confirm()
  expect(toast()).toBe('请点击获取你的微信头像')

  chooses(picture())
  await press('选择头像')
  // The picture is uploaded and kept as soon as it is chosen, before anything is confirmed.
  await vi.waitFor(() => expect(currentUser()?.avatar).toContain('/static/upload/'))
  await confirm()
  expect(toast()).toBe('请输入昵称')

  const name = whole.getByPlaceholderText<HTMLInputElement>('获取微信昵称')
  name.value = '小满'
  // Setting `value` from code fires no event, so both that typing would cause are sent by hand.
  name.dispatchEvent(new Event('input'))
  name.dispatchEvent(new Event('change'))
  await settled()
  // The name is already stored on the platform by its change event. The confirmation after it only
  // has to close the dialog, once and with 1.
  expect(platform.rows(people).at(-1)).toMatchObject({ nickName: '小满' })
  expect(getStorage('isShowUpdateInfo')).toBe('')
  await confirm()
  await vi.waitFor(() => expect(closed).toHaveBeenCalledExactlyOnceWith(1))
})

test('who takes his picture meanwhile finds the question and his name again after a reload', async () => {
  const platform = withNewcomer()
  await openApp({ route: '/pages/user/user', user: 2000, platform })
  await tap('完善资料')
  await type('获取微信昵称', '小满')
  // Neither the dialog nor the name is opened or typed again after this reload, so both must have
  // been kept for the save below to succeed.
  await loadAnew()
  chooses(picture())
  await tap('选择头像')
  await tap(/^我已阅读并同意/)
  await tap('保存并继续使用')
  expect(platform.rows(people).at(-1)).toMatchObject({
    nickName: '小满',
    avatar: expect.stringContaining('/static/upload/'),
  })
})

// No user and a user without a phone both lack `mobile`. With a phone, the name 用户12 or a picture
// from the host `lent.test` still leaves the profile incomplete, although both fields are filled;
// only the last row lacks nothing.
test.each([
  [undefined, 'mobile'],
  [{ id: 1, avatar: '/a.png', nickName: '小满' }, 'mobile'],
  [{ id: 1, mobile: '1', avatar: '/a.png', nickName: '用户12' }, 'profile'],
  [{ id: 1, mobile: '1', avatar: 'https://lent.test/a.png', nickName: '小满' }, 'profile'],
  [{ id: 1, mobile: '1', avatar: '/a.png', nickName: '小满' }, undefined],
])('of %o the account lacks %s', (user, missing) => {
  expect(missingOf(user, 'lent.test')).toBe(missing)
})

test('the authorise page binds a phone after the privacy guideline, unless the user would not', async () => {
  const platform = withNewcomer()
  await openApp({ user: 2000, platform })
  navigateTo('/login/authorize/authorize?bindmobile=1')
  await sees('个人隐私保护指引')
  await tap('同意并继续')
  expectOutcome('phoneNumber', 'refused')
  await tap('微信手机号快捷绑定')
  // A refusal keeps the user on the page, where the same button can be tapped again with another
  // outcome.
  expect(route()).toBe('login/authorize/authorize')
  expectOutcome('phoneNumber', 'accepted')
  await tap('微信手机号快捷绑定')
  expect(route()).toBe('pages/index/index')
  expect(currentUser()?.mobile).toBe(platform.rows(people).at(-1)?.mobile)
})

test('whoever came by a promotion code starts at the home tab and keeps who brought him', async () => {
  const platform = createPlatform()
  // The route carries only the key 7; the scene and the promoter 1004 come from this row.
  platform.rows(codes).push({ key: '7', page: '', scene: '1_isPromote', userId: 1004 })
  await openApp({ route: '/login/authorize/authorize?scene=7', platform })
  await tap('同意并继续')
  expectOutcome('profile', 'accepted')
  await tap('授权登录', 1)
  await vi.waitFor(() => expect(routes()).toEqual(['pages/index/index']))
  expect(currentUser()?.id).toBeTruthy()
  // The promoter's id is expected as the text '1004', though the code's row holds it as a number.
  expect(platform.rows(referrals).at(-1)).toMatchObject({ uid: currentUser()?.id, pid: '1004' })
})
