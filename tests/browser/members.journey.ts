/*
 * Checks the work with customers and staff from both sides: a manager changes notes, labels,
 * levels and roles on his page, and the phone of the person concerned must follow. The phones stay
 * open during the changes, which is what shows that the app fetches the new state and does not
 * keep the old one. Along the way lists are made to fail, dialogs are reloaded while open and save
 * buttons are clicked twice, and the tables must hold neither lost nor doubled entries.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { labels } from '@server/tables/member/labels'
import { memberNotes } from '@server/tables/member/members'
import { staff } from '@server/tables/member/staff'
import { team } from '@server/tables/member/team'
import { lose } from './phone'
import { follow, openApp, picture, platform } from './support'

/**
 * The customer whom the first two tests look up. Her visit has to come before the manager's page
 * is read, because his lists are expected to show it.
 */
const HER = 1003
/**
 * `exact` keeps a short name from matching a longer one that contains it; for a pattern it has no
 * effect.
 */
const press = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).tap()

/** The store learns what she looked at as she leaves it. */
async function sheLooks(): Promise<Page> {
  const hers = await openApp({ path: '/product/detail/detail?id=2001', signedInAs: HER })
  await hers.getByText('加入购物车').first().waitFor()
  await follow(hers, '/open/index/index')
  // Waits until the next page is there, so that she has really left the product before anybody
  // looks for her visit.
  await hers.getByText('金叶会员').first().waitFor()
  return hers
}

test('a manager finds a customer, and what he changes shows on her phone', async () => {
  const hers = await sheLooks()

  const page = await openApp({ path: '/member/index/index', signedInAs: 1005 })
  await page.getByText('搜索会员名称或手机号查找').tap()
  await page.getByPlaceholder('搜索用户昵称、姓名或手机号').fill('苏雨晴')
  await page.getByText('全部用户1人').waitFor()
  await page.getByText('苏雨晴', { exact: true }).tap()

  await page.getByLabel('修改备注').tap()
  await page.getByPlaceholder('填写备注').fill('晴川苏总')
  await press(page, '修改')
  await page.getByRole('heading', { name: '晴川苏总' }).waitFor()

  // Neither the labels that she has nor those of the company can be had at the moment.
  const mend = await lose(page, /\/industry\/label/)
  await page.getByLabel('新建标签').tap()
  await page.getByText('已选标签').waitFor()
  // Saving while the lists are missing must not empty her labels: 6606 and 6621 have to be there
  // still.
  await press(page, '保存')
  await page.getByText('企业采购').waitFor()
  mend()
  // A function and not a value, so that each poll looks the row up again.
  const held = () => platform.rows(memberNotes).find(({ uid }) => uid === HER)?.characterList
  expect(held()).toEqual([6606, 6621])

  await page.getByLabel('新建标签').tap()
  // The dialog is open during the reload and is not opened again below, so it has to come back by
  // itself.
  await page.reload()
  await page.getByText('已选标签').waitFor()
  await page.getByPlaceholder('输入标签类型').fill('爱收茶器')
  // Two quick clicks may create only one label. It must stand behind the two that she had, which
  // are kept.
  await page.getByRole('button', { name: '保存' }).dblclick()
  await page.getByText('爱收茶器').waitFor()
  const created = platform.rows(labels).filter(({ label }) => label === '爱收茶器')
  await expect.poll(held).toEqual([6606, 6621, ...created.map(({ id }) => id)])
  expect(created).toHaveLength(1)

  await press(page, '变更等级')
  await page.getByText('银叶会员').waitFor()
  await picture(page, 'levels of a member')
  await page.getByRole('dialog').getByText('年卡').first().tap()
  await press(page, '确认')
  await page.getByText('银叶会员').first().waitFor()
  await page.getByLabel('变更服务顾问').tap()
  await page.getByText('陈立').tap()
  await press(page, '确定')
  await page.getByText('渠道销售部').waitFor()

  await page
    .getByText(/^浏览了《/)
    .first()
    .waitFor()
  await picture(page, 'member')
  await page.getByText('购买记录').tap()
  await page.getByText(/下单/).first().waitFor()
  await page.getByText('付款记录').tap()
  await page.getByText('订单付款').first().waitFor()

  // The same phone showed 金叶会员 before the change; now it must show the new level without being
  // opened again.
  await follow(hers, '/mine/vip/vip')
  await hers.getByText('银叶会员').first().waitFor()
})

test('everybody sees what his place allows, and a visitor is ignored and brought back', async () => {
  const stranger = await openApp({ path: `/member/detail/detail?id=${HER}`, signedInAs: 1001 })
  await stranger.getByText('您还没有商家身份').waitFor()
  // Counted only after the refusal is on the screen; before that, zero would merely mean that
  // nothing had loaded yet.
  expect(await stranger.getByText('苏雨晴').count()).toBe(0)

  const keeper = await openApp({ path: '/member/detail/detail?id=1101', signedInAs: 1002 })
  await keeper.getByText('方知夏').first().waitFor()
  // The keeper may read about the customer, but is not offered the buttons that change her data.
  expect(await keeper.getByText(/变更等级|完善信息/).count()).toBe(0)

  await sheLooks()
  const page = await openApp({ path: '/member/userLogs/userLogs', signedInAs: 1005 })
  const search = page.getByPlaceholder('搜索用户昵称或手机号查找')
  await search.fill('苏雨晴')
  await page.getByText('全部日志1条').waitFor()
  // Without `exact` this would also find the label 已忽略, which is needed a few steps later.
  await page.getByLabel('忽略', { exact: true }).tap()
  await page.getByText('忽略TA的动态').tap()
  await page.getByText('全部日志0条').waitFor()
  await page.getByLabel('已忽略').tap()
  await page.getByText('已忽略用户').tap()
  await page.getByText('全部用户1条').waitFor()
  await press(page, '恢复')
  await page.getByText('暂无数据').waitFor()
  await page.goBack()
  // Waits until just one search field is there, as two pages can be in the document while one
  // gives way to the other.
  await expect.poll(() => search.count()).toBe(1)
  // Emptied first, so that the words that follow are a real change even if the field still holds
  // them.
  await search.fill('')
  await search.fill('苏雨晴')
  await page.getByText('全部日志1条').waitFor()
})

test('a customer becomes a store keeper, and loses the buttons with the role', async () => {
  const page = await openApp({ path: '/team/index/index', signedInAs: 1005 })
  await press(page, '添加成员')
  await page.getByPlaceholder('请输入姓名').fill('方知夏')
  await page.getByPlaceholder('通过手机号登陆').fill('13500001101')
  await press(page, '获取验证码')
  await page.getByPlaceholder('请输入验证码').fill('1234')
  await page.getByPlaceholder('请输入前端用户手机号').fill('13500001101')
  await page.getByText('知夏 13500001101').tap()
  // A pattern, because the button's name grows with the choice: it reads "角色配置 客服" once the role
  // is set.
  await press(page, /^角色配置/)
  await press(page, '客服')
  await press(page, '确定')
  await page.getByRole('button', { name: '角色配置 客服' }).waitFor()
  await page.getByRole('button', { name: '保存' }).dblclick()
  await page.getByText('共4人').waitFor()
  // The double click on the save button must have added her to the team once.
  expect(platform.rows(team).filter(({ uid }) => uid === 1101)).toHaveLength(1)

  const hers = await openApp({ path: '/pages/empowerment/index', signedInAs: 1101 })
  await hers.getByText('客户管理').waitFor()
  await follow(hers, '/member/detail/detail?id=1105')
  await hers.getByText('完善信息').waitFor()

  // Without the list of roles nothing can be saved that would take them away.
  const mend = await lose(page, '**/manage/role/list*')
  await page.getByText('方知夏').tap()
  await page.getByRole('button', { name: '重试' }).waitFor()
  expect(await page.getByRole('button', { name: '保存' }).count()).toBe(0)
  // They come by themselves once they can be had.
  mend()
  await press(page, /^角色配置/)
  await page.reload()
  // The role is chosen already, so the same tap that gave it now takes it away, and the saved name
  // of the role becomes empty.
  await press(page, '客服')
  await press(page, '确定')
  await press(page, '保存')
  await page.getByText('企业通讯录').waitFor()
  expect(platform.rows(staff).find(({ id }) => id === 1101)?.roleName).toBe('')

  // The business centre learns anew what she may do.
  const rights = hers.waitForResponse(/authPermission/)
  await follow(hers, '/pages/empowerment/index')
  // The wait was set up before the page changed, so a quick answer is not missed. `finished` also
  // waits for the body, so the new rights have arrived before the customer's page is opened.
  await (await rights).finished()
  await follow(hers, '/member/detail/detail?id=1105')
  await hers.getByText('会员旅程').waitFor()
  await expect.poll(() => hers.getByText('完善信息').count()).toBe(0)
})
