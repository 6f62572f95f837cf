/*
 * Opens the app at a route, taps through it as a user would and checks the texts on the screen.
 * Where a case needs special data, a test makes its own platform, edits its rows and hands it to
 * `openApp`, so the pages read the edited rows from their first request on.
 */
import { expect, test } from 'vitest'
import { createPlatform } from '@server/index'
import { carers, experts } from '@server/tables/clinic/experts'
import { articles } from '@server/tables/course/articles'
import { people } from '@server/people'
import { setStorage } from '@/utils/request'
import { cutOff, connect, openApp, route, screen, seen, sees, tap, toast } from '../support/app'

test('a store tells of itself, its experts and how to reach them', async () => {
  const platform = createPlatform()
  // This markup holds no text, yet the string is not empty, so a plain check for an empty string
  // would take it as filled in.
  platform.rows(experts)[0]!.projects = '<p><br></p>'
  await openApp({ route: '/topic/about/about?id=15', platform })
  await sees('https://banxia.example')
  await tap('专家团队')
  await sees('顾时安')
  // This must follow a name known to be on the list: before the list is drawn, an absence proves
  // nothing.
  expect(seen()).not.toContain('宋小暖')
  await tap('许知微')
  await sees('专家简介')
  await tap('二维码')
  await sees('请复制微信号或长按识别或保存二维码去微信添加')
  document.execCommand = (command) => command === 'copy'
  await tap('复制微信号')
  expect(toast()).toBe('复制成功')
})

test.each([
  { who: 'his adviser', user: 1003, query: '', text: '工作日 9:00-18:00 在线', button: '电话咨询' },
  { who: 'a doctor', user: 1003, query: '?id=7601', text: '专属私人医生', button: '联系客服' },
  { who: 'the assistant', user: 1001, query: '', text: '添加小助理微信~', button: '联系客服' },
])('a customer reaches $who', async ({ user, query, text, button }) => {
  await openApp({ route: `/other/contact/index${query}`, user })
  await sees(text)
  await sees('1.长按扫码')
  await sees(button)
  expect(screen().queryByText('查看名片')).toBeNull()
})

test('an adviser with a business card shows it; without an answer the page can be asked again', async () => {
  const platform = createPlatform()
  // The carer's row points to person 1004, who is given two shops below. Both edits come before
  // `openApp`.
  platform.rows(carers)[1]!.advisorId = 1004
  platform.rows(people).find(({ id }) => id === 1004)!.listMerchant = [
    { id: 11, title: '旗舰店' },
    { id: 12, title: '西溪店' },
  ]
  await openApp({ user: 1003, platform })
  // The request is cut off after the app has started, so the failure meets the contact page and
  // not the start.
  cutOff('/api/v3/sysUser/info')
  const { navigateTo } = await import('@/kit/pages')
  navigateTo('/other/contact/index')
  await sees('没有加载出来')
  connect(platform)
  await tap('重试')
  await sees('旗舰店西溪店')
  await tap('查看名片')
  expect(route()).toBe('card/index/index')
})

test('what is not set up yet says so', async () => {
  const platform = createPlatform()
  const all = platform.rows(articles)
  // The rows are replaced inside the same array. The filtered list is computed before `splice`
  // empties it, so nothing is lost.
  all.splice(0, all.length, ...all.filter(({ code }) => !['zhuli', 'group'].includes(code)))
  await openApp({ route: '/other/contact/index', user: 1001, platform })
  await sees('小助理二维码暂未配置，请稍后再试')
  expect(await screen().findByLabelText('联系客服')).toBeDefined()
  await openApp({ route: '/other/group/index', platform })
  await sees('福利群尚未创建好，请稍后再试')
})

test('the gold adviser is told of in an article, or the company stands in for him', async () => {
  setStorage('MERCHANT', { id: 12, title: '青屿茶事' })
  const platform = await openApp({ route: '/topic/service/index?id=353' })
  await sees('周清和金牌顾问青屿茶事高级评茶员二十年经验随时在线')
  await openApp({ route: '/topic/service/index', platform })
  await sees('Morvane云平台金牌顾问Morvane云平台')
  expect(seen()).not.toContain('青屿茶事')
})
