/*
 * Runs through the material library as staff and as a customer: filtering, searching, copying, and
 * starting a new material. The tests steer the screen with taps and typing, then judge by the text
 * shown, the route reached or the last request the platform recorded. Changes to the server's rows
 * are made before the page opens, or are followed by an event that makes it load again.
 */
import { expect, test, vi } from 'vitest'
import { createPlatform } from '@server/index'
import { materials } from '@server/tables/material/materials'
import { emitAppEvent } from '@/kit/appEvents'
import {
  beAtNoonInJune,
  fault,
  openApp,
  route,
  screen,
  seen,
  sees,
  tap,
  toasts,
  type,
} from '../support/app'

const library = (rootCode: string) => `/material/materialType/index?rootCode=${rootCode}`
/**
 * Gives the data of the latest request to a path, or undefined when there was none; earlier
 * requests are passed over.
 */
const lastQuestion = ({ calls }: ReturnType<typeof createPlatform>, path: string) =>
  calls.findLast((call) => call.path === path)?.data
/**
 * The event bubbles, so a listener on an element around the field hears it too.
 */
const press = (key: string) =>
  screen()
    .getByPlaceholderText('输入关键词')
    .dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }))

test('a salesperson narrows the library down, and finds it so the next time, also for another kind', async () => {
  beAtNoonInJune()
  const platform = createPlatform()
  await openApp({ platform, route: library('native_content'), user: 1004 })
  await sees('上传于')
  await tap('品牌故事')
  await tap('筛选')
  await tap('最早创建')
  await tap('今年')
  await tap('设为默认')
  await tap('确定')
  // Opened again on the same platform with no filter touched, so sort 2 and timeType 7 can only
  // come from what was set as default.
  await openApp({ platform, route: library('native_content'), user: 1004 })
  await sees('上传于')
  const kept = { sort: '2', timeType: '7', rootCodes: 'native_content' }
  expect(lastQuestion(platform, '/manage/v3/material/page')).toMatchObject(kept)
  expect(lastQuestion(platform, '/manage/v3/material/page')).toHaveProperty('categoryId')

  // Another kind has other categories, so the kept category must not go along with the request.
  await openApp({ platform, route: library('poster'), user: 1004 })
  await sees('春茶上新')
  expect(lastQuestion(platform, '/manage/v3/material/page')).not.toHaveProperty('categoryId')
})

test('the list comes whatever became of the categories, and anew when something was written', async () => {
  const platform = createPlatform()
  fault(platform, { path: '/manage/v3/material/category', kind: 'fail' })
  await openApp({ platform, route: library('hair_circle'), user: 1004 })
  await sees('春茶上新九宫格')
  await sees('/#/pages/index/index')
  // The row is changed behind the page's back; the event on the next line is what makes the list
  // ask again.
  platform.rows(materials).find(({ id }) => id === 2862)!.title = '刚刚写好的一条'
  emitAppEvent('refreshListEvent')
  await sees('刚刚写好的一条')
  expect(route()).toBe('material/materialType/index')
})

test('a script is copied as plain lines; what is written in the app can be written from here', async () => {
  const writeText = vi.fn<(text: string) => Promise<void>>().mockResolvedValue()
  // Put in place before the app opens, since copying goes through navigator.clipboard.
  vi.stubGlobal('navigator', Object.assign(navigator, { clipboard: { writeText } }))
  await openApp({ route: library('marketing_script'), user: 1004 })
  await sees('客户说太贵了')
  await tap('全文')
  await sees('收起')
  await tap('复制话术')
  // The paragraphs must arrive parted by a carriage return and line feed, with no markup between
  // them.
  expect(writeText).toHaveBeenCalledWith(expect.stringContaining('陈立。\r\n上次'))
  await tap('上传素材')
  expect(route()).toBe('material/talkEdit/index')
})

test('without a kind the library asks what is to be written', async () => {
  const platform = createPlatform()
  // Emptied in place, because the platform goes on using this same array.
  platform.rows(materials).length = 0
  await openApp({ platform, route: '/material/materialType/index', user: 1004 })
  await tap('发布素材')
  await tap('发圈素材')
  expect(route()).toBe('material/circleCreate/index')
})

test.each([
  ['list/list', 'material/content/index', '沈知行'],
  ['page/page', 'martial/content/index', 'Morvane云平台'],
])('the materials of a category on %s lead to %s', async (page, article, author) => {
  const platform = createPlatform()
  // The article is given to 1005, so the reader 1004 is not its owner. One list then shows a
  // person as author, the other the platform's name.
  Object.assign(
    platform.rows(materials).find(({ code }) => code === 'sc301')!,
    { uid: 1005 },
  )
  await openApp({ platform, route: `/material/${page}?title=资讯`, user: 1004 })
  await type('输入关键词', '一枚小标签')
  // The search is sent off with Enter after the typing.
  press('Enter')
  await sees('全部1篇')
  expect(seen()).toContain(`${author} 上传于`)
  await tap(/一枚小标签/)
  expect(route()).toBe(article)
})

test('a customer is told that the library is for staff, and stays signed in', async () => {
  const platform = await openApp({ route: library('native_content'), user: 1001 })
  await sees('您还没有商家身份')
  // The paths are joined into one string so that a part of a path is enough to be found. No
  // library request may have gone out at all.
  expect(platform.calls.map(({ path }) => path).join()).not.toContain('/manage/v3/material')
  expect(toasts).toHaveLength(0)
})
