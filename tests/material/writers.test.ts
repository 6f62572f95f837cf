/*
 * These tests write, change and delete materials through the pages and then read the materials
 * table to see what was really stored. Forms are saved too early on purpose, so the collected
 * toasts show which field is asked for next. After a successful save the page leaves by itself a
 * moment later, which is why the route is awaited with a longer timeout before the list is
 * checked. Files are queued with chooses before the tap that opens the picker.
 */
import { waitFor } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { createPlatform } from '@server/index'
import { materials } from '@server/tables/material/materials'
import { navigateTo, pageBelow } from '@/kit/pages'
import {
  answer,
  fault,
  openApp,
  route,
  screen,
  seen,
  sees,
  tap,
  toast,
  toasts,
  type,
} from '../support/app'
import { chooses, picture } from '../support/files'

type Platform = ReturnType<typeof createPlatform>
/**
 * Gives the live row, or undefined once it is deleted, so a test can both inspect a piece and
 * change it behind the page's back.
 */
const piece = (platform: Platform, code: string) =>
  platform.rows(materials).find((each) => each.code === code)
const library = '/material/materialType/index?rootCode='

/** Writes into the open editor, as the keyboard does: the page has not been told yet. */
async function write(html: string) {
  const editor = await waitFor(() => screen().getByRole('textbox', { name: '请输入软文内容' }))
  // The editor fills itself after it appears. Writing before that could be overwritten by its own
  // first content.
  await waitFor(() => expect(editor.innerHTML).not.toBe(''))
  editor.innerHTML = html
  // Setting innerHTML fires no event by itself, so the input event is what tells the editor that
  // its content has changed.
  editor.dispatchEvent(new Event('input', { bubbles: true }))
}

test('an article is published once, with what stood in the editor, and stands in the library', async () => {
  const platform = await openApp({ route: `${library}native_content`, user: 1004 })
  await tap('上传素材')
  await tap('下一步')
  await type('输入标题', '头春')
  await tap('下一步')
  await write('<p>雨前三日。</p>')
  await tap('下一步')
  expect(route()).toBe('material/pressSecond/index')
  // Going back to change the title must not lose the text: the stored row has the new title 头春茶
  // together with the paragraph written before.
  await tap('返回')
  await type('输入标题', '头春茶')
  await tap('下一步')
  await tap('发布')
  chooses(picture())
  await tap('点击上传文章封面')
  await waitFor(() => screen().getByAltText('封面图'))
  expect(toasts).toEqual(['请输入标题', '请输入软文内容', '请上传文章封面'])

  const button = screen().getByRole('button', { name: '发布' })
  // Both clicks are fired with no wait between them, so the second arrives while the first is
  // still being handled. The final list with a single matching row proves that only one was
  // published.
  button.click()
  button.click()
  await waitFor(() => expect(toast()).toBe('发布成功'))
  // Whoever goes back at once finds no editor that still asks.
  expect(pageBelow()?.route).toBe('material/materialType/index')
  await waitFor(() => expect(route()).toBe('material/materialType/index'), { timeout: 2000 })
  await sees('头春茶')
  expect(platform.rows(materials).filter(({ title }) => title === '头春茶')).toMatchObject([
    { rootCode: 'native_content', text: '<p>雨前三日。</p>', uid: 1004, params: { source: '' } },
  ])
})

test('a post is not saved while a picture is on its way', async () => {
  const platform = createPlatform()
  await openApp({ platform, route: '/material/circle/index', user: 1004 })
  await sees('忙了一周')
  expect(seen()).not.toContain('更多')
  expect(screen().queryByLabelText('更多')).toBeNull()
  await tap('制作素材')
  await tap('保存')
  expect(toast()).toBe('请输入内容')
  await type('说点什么...', '第一行\n第二行')
  // The line break counts as a character: three, one and three make 7.
  await sees('7/300')
  // The delay of 150 ms keeps the uploads running long enough for the next tap on save to meet
  // them.
  fault(platform, { path: '/api/upload', kind: 'slow', ms: 150 })
  chooses(picture('1.png'), picture('2.png'))
  await tap('上传图片')
  await tap('保存')
  expect(toast()).toBe('图片还在上传，请稍候')
  // Progress is shown in percent, so the last percent sign disappearing means both uploads are
  // done.
  await waitFor(() => expect(seen()).not.toContain('%'))
  await tap('保存')
  expect(toast()).toBe('添加成功')
  await waitFor(() => expect(route()).toBe('material/circle/index'), { timeout: 2000 })
  await sees('第一行')
  expect(platform.rows(materials).at(-1)!.params!.imageList).toHaveLength(2)
})

test('who sees to all changes, tops and deletes a post; what he does not change stays', async () => {
  const platform = await openApp({ route: '/material/circle/index', user: 1005 })
  await tap('更多')
  await tap('编辑')
  await type('说点什么...', '第二锅更香。')
  await tap('删除第1张图片')
  await tap('保存')
  expect(toast()).toBe('编辑修改成功')
  await waitFor(() => expect(route()).toBe('material/circle/index'), { timeout: 2000 })
  await sees('第二锅更香。')
  const post = piece(platform, 'sc2861')!
  expect(post).toMatchObject({ title: '春茶上新九宫格', brief: '第二锅更香。' })
  // One picture was deleted from nine, so eight stay; the title, which the form did not touch, is
  // as before.
  expect(post.params!.imageList).toHaveLength(8)

  await tap('更多', 1)
  await tap('置顶')
  expect(toast()).toBe('置顶成功')
  // The pattern is anchored at the start of the page text, so the topped post has to be the first
  // in the list.
  await sees(/^发圈素材置顶 ?Morvane云平台/)
  await tap('更多')
  await tap('取消置顶')
  expect(toast()).toBe('取消置顶成功')
  // The row is topped behind the page, whose menu still offers to top it. The tap must leave it at
  // 1; a plain toggle would turn it back to 0. The steps below try the same in the other
  // direction.
  piece(platform, 'sc2862')!.isTopping = 1
  await tap('更多', 1)
  await tap('置顶')
  expect(piece(platform, 'sc2862')!.isTopping).toBe(1)
  piece(platform, 'sc2862')!.isTopping = 0
  await tap('更多')
  await tap('取消置顶')
  expect(piece(platform, 'sc2862')!.isTopping).toBe(0)

  await tap('更多', 1)
  await tap('删除')
  // Cancelling the question must leave the row in place before the confirmed deletion is tried.
  await answer('cancel')
  expect(piece(platform, 'sc2862')).toBeDefined()
  await tap('更多', 1)
  await tap('删除')
  await answer('confirm')
  expect(toast()).toBe('删除成功')
  expect(seen()).not.toContain('忙了一周')
  expect(seen()).toContain('第二锅更香。')
})

test('a script keeps its lines and blanks; its author changes and deletes it', async () => {
  const platform = await openApp({ route: '/material/talk/index', user: 1004 })
  await tap('更多')
  expect(seen()).not.toContain('置顶')
  await tap('编辑')
  await type('营销话术', '您好 <您>\n再见')
  await tap('保存')
  expect(toast()).toBe('编辑修改成功')
  await waitFor(() => expect(route()).toBe('material/talk/index'), { timeout: 2000 })
  // The text is stored as markup: a blank becomes &nbsp;, the angle brackets are escaped and the
  // line break becomes <br/>. Without escaping, <您> would be read as a tag and vanish from the
  // detail page.
  expect(piece(platform, 'sc28720')!.brief).toBe('您好&nbsp;&lt;您&gt;<br/>再见')
  await tap('客户说太贵了')
  expect(route()).toBe('material/talkDetail/index')
  await sees('您好 <您>再见')
  await tap('返回')
  await tap('更多')
  await tap('删除')
  expect(toast()).toBe('删除成功')
  expect(seen()).not.toContain('客户说太贵了')
  expect(piece(platform, 'sc28720')).toBeUndefined()
})

test.each(['circleCreate', 'talkEdit', 'talkDetail'])(
  'after a reload of the browser %s has nothing to change and gives way',
  async (page) => {
    // Opening the route directly skips the list page from which an edit normally starts, so the
    // page has no record to work on and must return to the home page.
    await openApp({ route: `/material/${page}/index?isEdit=true`, user: 1004 })
    await waitFor(() => expect(route()).toBe('pages/index/index'))
  },
)

test('a brochure says in turn what it lacks, and its list offers to send it on', async () => {
  const platform = await openApp({ route: '/material/pages/index', user: 1004 })
  await tap('立即分享')
  await tap('取消')
  expect(route()).toBe('material/pages/index')
  navigateTo('/material/pagesCreate/index')
  // Each save names just the first thing still lacking, so the toasts have to come in the order of
  // the form: cover, title, album, description, and then success.
  await tap('保存')
  chooses(picture())
  await tap('上传封面图')
  await waitFor(() => screen().getByAltText('封面图'))
  await tap('保存')
  await type('请输入活动标题', '秋茶品鉴')
  await tap('保存')
  chooses(picture())
  await tap('上传图片')
  await waitFor(() => expect(seen()).not.toContain('%'))
  await tap('保存')
  await type('请填写活动说明', '周六下午三点')
  await tap('保存')
  expect(toasts).toEqual([
    '请上传封面图',
    '请输入活动标题',
    '情上传活动详情相册',
    '请填写活动说明',
    '发布成功',
  ])
  await waitFor(() => expect(route()).toBe('material/pages/index'), { timeout: 2000 })
  await sees('秋茶品鉴')
  expect(platform.rows(materials).at(-1)).toMatchObject({ brief: '周六下午三点', uid: 1004 })
})
