/*
 * Checks that pages tell people without the right why they see nothing, and that buttons and
 * fields they couldn't use aren't there. The tables pair a route with a user and a text; one
 * platform serves the whole file, and the tests open pages on it without saving anything. A
 * manager, user 1005, serves as the comparison for buttons.
 */
import { expect, test } from 'vitest'
import { createPlatform } from '@server/index'
import { people } from '@server/people'
import { team } from '@server/tables/member/team'
import { clearStored } from '@/kit/storage'
import { openApp, screen, seen, sees, settled } from '../support/app'

/**
 * Made while the file loads and not before each test, because the tables below need ids from its
 * rows as soon as they are read.
 */
const platform = createPlatform()
/** A customer of a store that 周启明 doesn't look after. */
const stranger = platform.rows(people).find(({ merchantId }) => merchantId === 15)!.id
/**
 * The id of the row in the team table, which the page expects as `memberId`; it isn't the user id
 * 1005.
 */
const colleague = platform.rows(team).find(({ uid }) => uid === 1005)!.id

test.each([
  [`/member/detail/detail?id=${stranger}`, 1002, '您没有权限查看该会员'],
  [`/member/editInfo/editInfo?id=${stranger}`, 1002, '您没有权限查看该会员'],
  ['/member/index/index', 1001, '您还没有商家身份'],
  ['/member/list/list', 1001, '您还没有商家身份'],
  ['/team/index/index', 1001, '您还没有商家身份'],
  ['/team/createDepartment/createDepartment', 1002, '您没有权限'],
  ['/team/add/add?isAdd=1', 1002, '您没有权限'],
  ['/auth/payment/index', 1001, '您没有管理的门店'],
])('%s tells %i why there is nothing, and offers no second try', async (route, user, text) => {
  await openApp({ route, user, platform })
  await sees(text)
  // A missing right is a final answer, so a button to try again would lead nowhere.
  expect(seen()).not.toContain('重试')
})

test.each([
  ['/team/department/department', '创建新的部门', 1002],
  ['/team/department/department', '管理总经办', 1002],
  [`/team/add/add?memberId=${colleague}`, '解除绑定', 1002],
  [`/team/add/add?memberId=${colleague}`, '保存', 1002],
  ['/member/editInfo/editInfo?id=1003', '保存', 1004],
  ['/material/circle/index', '制作素材', 1001],
  ['/merchant/index', '扫一扫', 1004],
])('%s has "%s" for a manager, not for %i', async (route, button, user) => {
  const has = async (who: number) => {
    // Two people open the page one after the other. What was stored for the first must not decide
    // what the second sees.
    clearStored()
    await openApp({ route, user: who, platform })
    // Waits for the page to come to rest, as a button that is merely late would otherwise count as
    // missing.
    await settled()
    return screen().queryAllByText(button).length + screen().queryAllByLabelText(button).length > 0
  }
  // The manager's true gives the false its meaning: the text does exist on the page, so its
  // absence for the other user comes from his rights.
  expect([await has(1005), await has(user)]).toEqual([true, false])
})

test.each([
  'team/createDepartment/createDepartment',
  'businessProduct/addProduct/addProduct',
  'businessProduct/editSort/editSort',
  'business/shop/content/index',
  'material/pressFirst/index',
  'material/talkEdit/index',
  'material/circleCreate/index',
  'material/pagesCreate/index',
  'auth/settleForm/index',
  'auth/wxinfo/wxinfo',
])('a customer types nothing in vain on %s', async (route) => {
  await openApp({ route: `/${route}`, user: 1001, platform })
  await sees('您还没有商家身份')
  // Covers one-line and multi-line text fields alike, as both have this role.
  expect(screen().queryAllByRole('textbox')).toEqual([])
  expect(screen().queryByText(/保存|创建|完成|提交|下一步/)).toBeNull()
  // Exactly one way out must remain, so that the customer isn't stuck on a page without content.
  expect(screen().queryAllByLabelText(/返回|首页/)).toHaveLength(1)
})
