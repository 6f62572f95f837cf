/*
 * Lets two phones edit the same record at once and checks on the server that neither save undoes
 * the other. The cases stand in a table that one test runs through: the user opens his page,
 * somebody else changes and saves something, then the user saves his own change from a page that
 * still holds the older state. A last test takes the case where both change the same field, and
 * the app has to ask.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { memberNotes } from '@server/tables/member/members'
import { staff } from '@server/tables/member/staff'
import { team } from '@server/tables/member/team'
import { products } from '@server/tables/product/products'
import { windows } from '@server/tables/product/windows'
import { stores } from '@server/tables/store/stores'
import { isTold, openApp, picture, platform } from './support'

const KEEPER = 1002
const MANAGER = 1005
const MALL = 11

/**
 * Looked up at each call instead of once, because support's platform is replaced by a new one in
 * beginTest.
 */
const tea = () => platform.rows(products).find(({ id }) => id === 2001)!
const mall = () => platform.rows(stores).find(({ id }) => id === MALL)!
const shelf = () => platform.rows(windows).find(({ merchantId }) => merchantId === MALL)!
const below = ({ id }: { id: number }) => platform.rows(windows).filter(({ pid }) => pid === id)
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })

interface Form {
  /**
   * A function, since one path contains an id from the platform, which doesn't exist yet while the
   * table is built.
   */
  path: () => string
  /** Where the other one makes his change, if it isn't the same page. */
  elsewhere?: string
  /**
   * The other one comes first, the user second. Both may be the same person, on two phones.
   */
  people: [other: number, user: number]
  /** What the other one changes and saves while the user has the page open. */
  other: (page: Page) => Promise<void>
  /**
   * Name of the button that saves the other one's change; 保存 when missing.
   */
  saveThere?: string
  own: (page: Page) => Promise<void>
  /**
   * Reads from the server what is stored after both saves, to be compared with both.
   */
  held: () => unknown
  both: unknown
}

const forms: Record<string, Form> = {
  'a price that was raised': {
    // Title and price belong to one product but are edited on different pages. The price typed as
    // 300 is stored as "300.00".
    path: () => '/businessProduct/addProduct/addProduct?id=2001',
    elsewhere: '/businessProduct/specificationSetting/specificationSetting?isEdit=true&id=2001',
    people: [MANAGER, KEEPER],
    other: (page) =>
      page
        .getByLabel(/的销售价$/)
        .first()
        .fill('300'),
    saveThere: '完成',
    own: (page) => page.getByPlaceholder('请输入商品标题').fill('明前狮峰'),
    held: () => [tea().skus[0]!.salePrice, tea().title],
    both: ['300.00', '明前狮峰'],
  },
  'a role that was taken away': {
    path: () => '/team/add/add?memberId=302',
    people: [MANAGER, MANAGER],
    async other(page) {
      // The button's name includes the roles held so far. Tapping 市场 takes that one away, which
      // leaves [722].
      await button(page, '角色配置 销售、市场').tap()
      await button(page, '市场').tap()
      await button(page, '确定').tap()
    },
    own: (page) => page.getByPlaceholder('请输入姓名').fill('陈立新'),
    held: () => [
      platform.rows(team)[1]!.roleIds,
      platform.rows(staff).find(({ id }) => id === 1004)!.realName,
    ],
    both: [[722], '陈立新'],
  },
  'a store that was closed': {
    path: () => '/business/shop/info/index',
    people: [KEEPER, KEEPER],
    async other(page) {
      await page.getByText('营业状态').tap()
      await page.getByText('歇业').last().tap()
    },
    own: (page) => page.getByPlaceholder('请输入微信号').fill('qingyu'),
    held: () => [mall().isBusiness, mall().weChat],
    both: [0, 'qingyu'],
  },
  'a subcategory that was added': {
    path: () => `/businessProduct/sortChildren/sortChildren?id=${shelf().id}`,
    people: [KEEPER, KEEPER],
    async other(page) {
      await page.getByText('+添加子分类').tap()
      await page.getByPlaceholder('请输入').last().fill('秋茶')
    },
    own: (page) => page.getByPlaceholder('请输入').first().fill('春茶'),
    // The list may hold further subcategories in any order; what counts is that both new names are
    // among them.
    held: () => below(shelf()).map(({ name }) => name),
    both: expect.arrayContaining(['春茶', '秋茶']),
  },
  'a label that was given': {
    path: () => '/member/label/label?edit=true&userId=1001',
    people: [MANAGER, MANAGER],
    other: (page) => page.getByText('待跟进').tap(),
    own: (page) => page.getByText('普洱').tap(),
    held: () => platform.rows(memberNotes)[0]!.characterList,
    both: expect.arrayContaining([6622, 6633]),
  },
}

test.each(Object.entries(forms))('%s stays, as does what somebody else saves', async (_, form) => {
  const { path, elsewhere, people, other, saveThere = '保存', own, held, both } = form
  const page = await openApp({ path: path(), signedInAs: people[1] })
  // The user's page must have loaded before the other one saves. Opened later, it would show the
  // new state, and there would be nothing to overwrite.
  await button(page, '保存').waitFor()
  const there = await openApp({ path: elsewhere ?? path(), signedInAs: people[0] })
  await button(there, saveThere).waitFor()
  await other(there)
  await button(there, saveThere).tap()
  await isTold(there, '成功')

  await own(page)
  await button(page, '保存').tap()
  await isTold(page, '成功')
  // One value of each person: a save that sent the whole form as it was first loaded would bring
  // the other one's old value back.
  expect(held()).toEqual(both)
})

test('who changes what a colleague has changed is asked once, and what he typed outlives a reload', async () => {
  const path = '/businessProduct/specificationSetting/specificationSetting?isEdit=true&id=2001'
  const page = await openApp({ path, signedInAs: KEEPER })
  const price = page.getByLabel(/的销售价$/).first()
  await price.fill('280')
  // Leaves the app time to keep the draft before the reload takes the page away.
  await page.waitForTimeout(500)
  await page.reload()
  await expect.poll(() => price.inputValue()).toBe('280')
  // The colleague's change is written straight into the row after the page has loaded, so the form
  // doesn't know of it until it saves.
  tea().skus[0]!.salePrice = '320.00'
  await button(page, '完成').tap()
  await page.getByText('期间已变为“320.00”，您填写的是“280”').waitFor()
  await picture(page, 'two prices')
  await button(page, '用我的').tap()
  await isTold(page, '修改成功')
  // The user's 280 wins over 320.00 once he has chosen it, and is stored with two decimals.
  expect(tea().skus[0]!.salePrice).toBe('280.00')
})
