/*
 * Lets one person publish a post with a topic and a place, and another find it under that topic,
 * comment and collect it. The post is looked up in the platform's rows by a word of its text, so
 * no prepared post may contain that word. The neighbour's page opens after the post is stored.
 */
import { expect, test } from 'vitest'
import { comments } from '@server/tables/community/comments'
import { posts } from '@server/tables/community/posts'
import { openApp, picture, platform, topPage } from './support'

test('a post is written with a topic and a place; a neighbour finds it, comments and collects it', async () => {
  const page = await openApp({ path: '/pages/interactive/index', signedInAs: 1001 })
  const top = topPage(page)
  await page.getByText('发布', { exact: true }).tap()
  await top.getByRole('textbox', { name: '请输入内容' }).pressSequentially('阳台的番茄红了')
  await page.getByText('话题', { exact: true }).tap()
  await page.getByText('今天吃什么').last().tap()
  await page.getByText('#今天吃什么').first().waitFor()
  await page.getByText('位置', { exact: true }).tap()
  await page.getByText('杭州市民中心').first().tap()
  await picture(page, 'post editor')
  await page.getByText('发布帖子').tap()
  await page.locator('.messaging-sheet').getByText('允许').tap()
  const written = () => platform.rows(posts).filter(({ content }) => content.includes('番茄'))
  // Passing the function itself lets the rows be read afresh until exactly one post matches.
  await expect.poll(written).toHaveLength(1)
  await page.getByText('阳台的番茄红了').waitFor()

  const neighbour = await openApp({ path: '/topics/detail/detail?topicId=8602', signedInAs: 1003 })
  await neighbour.getByText('最新', { exact: true }).tap()
  await neighbour.getByText('阳台的番茄红了').tap()
  await neighbour.getByText('说点什么吧').tap()
  await neighbour.getByPlaceholder('输入的内容').fill('分我两颗？')
  await neighbour.getByText('提交').tap()
  // Refusing what the messaging sheet asks must not stop the comment from being posted.
  await neighbour.locator('.messaging-sheet').getByText('拒绝').tap()
  await neighbour.getByText('评论(1)').waitFor()
  await neighbour.getByText('收藏').tap()
  await picture(neighbour, 'post')
  expect(platform.rows(comments).at(-1)).toMatchObject({ uid: 1003, content: '分我两颗？' })
})
