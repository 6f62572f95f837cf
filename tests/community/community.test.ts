/*
 * Checks the community pages: posts with their comments, the editor with its pickers, teams, and
 * the lists by place and topic. The tests act through the screen, and where a picker or an upload
 * would be in the way they write the page's data directly with `setData`. What counts in the end
 * is mostly the platform's rows, so a test often takes a count or a row before acting and compares
 * it after. Slow or lost answers and reloads are put between steps to show that drafts survive and
 * that nothing is saved twice.
 */
import { describe, expect, test, vi } from 'vitest'
import { createPlatform } from '@server/index'
import { comments } from '@server/tables/community/comments'
import { polls, posts, postTopics } from '@server/tables/community/posts'
import { teamMembers, teams } from '@server/tables/community/teams'
import { deeds } from '@server/tables/material/deeds'
import { products } from '@server/tables/product/products'
import { expectOutcome } from '@/kit/messaging'
import { navigateBack, navigateTo, pageBelow, topPage } from '@/kit/pages'
import { mediaOf, placeDistance, regionCodes, shortCount } from '@/rules/community/posts'
import {
  answer,
  fault,
  loadAnew,
  openApp,
  route,
  screen,
  seen,
  sees,
  settled,
  tap,
  tapTwice,
  toast,
  type,
} from '../support/app'
import { play } from '../support/backstage'
import { keepsBoth } from '../support/meanwhile'

test('what a post tells of itself in short', () => {
  expect(mediaOf({ url: 'a.png,b.png' }).pictures).toEqual(['a.png', 'b.png'])
  // One film makes the whole field a video: the text is kept unsplit and there are no pictures.
  // The ending is matched whatever its case.
  expect(mediaOf({ url: 'a.png,film.MP4' })).toEqual({ pictures: [], video: 'a.png,film.MP4' })
  // The cut lies at 99 itself, which already reads "99+"; 98 is the last number shown in full.
  expect([98, 99, 150].map(shortCount)).toEqual(['98', '99+', '99+'])
  // Zero gives no text at all. Metres are used up to 999, then kilometres with one decimal: 15340
  // becomes 15.3km.
  const far = [0, 999, 1000, 15_340].map((poiDistance) => placeDistance({ poiDistance }))
  expect(far).toEqual(['', '999m', '1.0km', '15.3km'])
  // A district code yields its province, its city and itself, by filling up with zeros after two
  // and after four digits.
  expect(regionCodes('330106')).toBe('330000,330100,330106')
})

describe('a post and its comments', () => {
  test('is liked, collected and answered; a reply goes under its comment', async () => {
    const platform = await openApp({ route: '/office/detail/detail?contentId=8501', user: 1003 })
    // Counts replies along with comments, since both are rows of the same post; the heading must
    // grow by one with the new comment.
    const count = platform.rows(comments).filter(({ momentsId }) => momentsId === 8501).length
    await sees(`评论(${count})`)
    await tap('收藏')
    await tap('说点什么吧')
    await tap('提交')
    expect(toast()).toBe('请输入评论内容')
    expectOutcome('subscription', 'accepted')
    await type('输入的内容', '这茶香隔着屏幕都闻到了')
    await tap('提交')
    await sees(`评论(${count + 1})`)
    await tap('回复')
    await type('输入的内容', '补一句：已下单')
    // The reload falls between typing and sending. Both the draft and the comment it answers must
    // survive, or the reply would lack its text or its `pid`.
    await loadAnew()
    expectOutcome('subscription', 'accepted')
    await tap('提交')
    await sees('苏雨晴: 补一句：已下单')
    const [said, replied] = platform.rows(comments).slice(-2)
    expect(replied).toMatchObject({ pid: said!.id, content: '补一句：已下单' })
    navigateTo('/topics/release/release?type=2')
    await sees('今早头一锅龙井')
  })

  test('a comment whose answer was lost is there once', async () => {
    const platform = await openApp({ route: '/office/detail/detail?contentId=8501', user: 1003 })
    await tap('说点什么吧')
    await type('输入的内容', '只说一遍')
    expectOutcome('subscription', 'accepted')
    // The answer is held back for 30 ms, so the second tap comes while the first is still under
    // way and must not save again.
    fault(platform, { path: '/api/v3/fabulous/save', kind: 'slow', ms: 30, times: 1 })
    await tapTwice('提交')
    await vi.waitFor(() => expect(toast()).toBe('评论成功'), 3000)
    expect(platform.rows(comments).filter(({ content }) => content === '只说一遍')).toHaveLength(1)
  })

  test('a long thread opens page by page; a visitor is asked to sign in', async () => {
    const platform = createPlatform()
    // Picks a comment with more than three replies, so that the thread is long enough for the
    // button that opens the rest.
    const thread = platform
      .rows(comments)
      .find(({ id }) => platform.rows(comments).filter(({ pid }) => pid === id).length > 3)!
    await openApp({ route: `/office/comments/comments?commentId=${thread.id}`, platform })
    await sees('查看原动态')
    await tap('点赞评论')
    expect(route()).toBe('login/applogin/index')
    const detail = `/office/detail/detail?contentId=${thread.momentsId}`
    await openApp({ route: detail, user: 1003, platform })
    // Fired by hand, as scrolling to the end would do it, to bring in more comments before the
    // button is looked for.
    topPage()!.fire('reachBottom')
    await tap(/^查看全部\d条回复$/)
    await settled()
    expect(seen()).not.toMatch(/查看全部\d条回复/)
  })
})

describe('writing', () => {
  test('a post carries topic, vote, products and place; the draft outlives every picker', async () => {
    const platform = await openApp({ route: '/pages/interactive/index', user: 1001 })
    // The editor is opened on top of this page because publishing is expected to lead back to it.
    navigateTo('/office/news/news?newsType=1')
    await settled()
    await tap('发布帖子')
    expect(toast()).toBe('请输入内容')
    topPage()!.setData({ desc: '<p>春天的第一张桌布</p>' })

    await tap('话题')
    await type('自定义话题', '我家的餐桌')
    await tap(/^创建新话题/)
    await sees('#我家的餐桌')

    await tap('投票')
    await tap('完成')
    expect(toast()).toBe('请输入投票标题')
    await type('请输入投票标题 (最多20个字）', '铺哪一块')
    // A blank option does not count, so these two are refused as one. The next attempt has two
    // filled and one blank: it passes, and the blank is left out of the saved poll.
    topPage()!.setData({ endTime: '2099-01-01', optionList: [{ name: '蓝' }, { name: '' }] })
    await tap('完成')
    expect(toast()).toBe('投票必须超过2个选项')
    topPage()!.setData({ optionList: [{ name: '蓝' }, { name: '' }, { name: '白' }] })
    await tap('完成')
    navigateBack()
    await sees('发起投票')

    await tap('商品')
    await tap('添加')
    await type('搜索商品', '曲奇')
    await sees(/曲奇/)
    await tap('添加')
    await tap(/^完成/)
    await sees('2件商品')

    await tap('位置')
    await tap(/^杭州人民广场/)
    await sees('杭州人民广场')
    expectOutcome('subscription', 'refused')
    await tapTwice('发布帖子')
    await vi.waitFor(() => expect(route()).toBe('pages/interactive/index'), 4000)
    await sees('春天的第一张桌布')

    // Topic and poll are the newest rows of their tables, as both were created on the way. The
    // region has to hold the codes of province, city and district, parted by commas, and the
    // single match proves that the double tap published once.
    const own = platform.rows(posts).filter(({ content }) => content.includes('桌布'))
    expect(own).toMatchObject([
      {
        uid: 1001,
        topicId: platform.rows(postTopics).at(-1)!.id,
        pollId: platform.rows(polls).at(-1)!.id,
        poiName: '杭州人民广场',
        poiRegionalism: expect.stringMatching(/^330000,330100,3301\d\d$/),
      },
    ])
    expect(own[0]!.productIds).toHaveLength(2)
    expect(
      platform
        .rows(polls)
        .at(-1)!
        .options.map(({ name }) => name),
    ).toEqual(['蓝', '白'])
  }, 20_000)

  test('chosen products are the editor’s own; four are too many', async () => {
    const platform = await openApp({ route: '/office/news/news', user: 1001 })
    const some = platform.rows(products).slice(0, 4)
    // Three products are the limit, so the picker offers no 继续添加 until one is deleted.
    topPage()!.setData({ productList: some.slice(0, 3) })
    await tap('商品')
    expect(seen()).not.toContain('继续添加')
    await tap('删除')
    // A deletion reaches the editor below at once, whereas the product added next stays with the
    // picker: after the reload the picker has three and the editor still two.
    expect(pageBelow()!.data.productList).toHaveLength(2)
    await tap('继续添加')
    await tap('添加')
    await tap(/^完成/)
    await loadAnew()
    expect(topPage()!.data.productList).toHaveLength(3)
    expect(pageBelow()!.data.productList).toHaveLength(2)
    // Puts four products straight into the editor, past the limit that the picker keeps, to reach
    // the check at 完成.
    pageBelow()!.setData({ productList: some })
    navigateBack()
    navigateTo('/office/add/add')
    await tap(/^完成/)
    expect(toast()).toBe('最多可添加3个商品')
  })
})

describe('teams', () => {
  test('one is founded, approved, joined, and posted in by members alone', async () => {
    const platform = await openApp({ route: '/office/createTeam/index', user: 1003 })
    await type('请输入团队名称 (10字内)', '阳台种菜组')
    await type('请输入团队简介', '一盆葱也算。')
    await tap('创建队伍')
    expect(toast()).toBe('请上传团队头像')
    topPage()!.setData({ zhiPicUrls: ['https://outside.morvane.test/static/article/herb.png'] })
    await tap('创建队伍')
    await answer('confirm')
    const team = platform.rows(teams).at(-1)!
    expect(team).toMatchObject({ title: '阳台种菜组', auditStatus: 0 })
    // A new team starts with `auditStatus` 0; it is approved from backstage before another user
    // opens its page.
    play(platform, '阳台种菜组', '通过')

    await openApp({ route: `/office/team/index?id=${team.id}`, user: 1001, platform })
    await sees('1成员')
    // 发布 is not offered to someone outside the team and appears after joining. The editor then
    // gets the team's id in its query, as a text.
    expect(seen()).not.toContain('发布')
    await tap('加入')
    await tap('发布')
    expect(topPage()!.query.userGroupId).toBe(String(team.id))
  })

  test('the captain removes members; a refused team opens its editor', async () => {
    const platform = await openApp({ route: '/office/teamInfo/index?id=8801', user: 1011 })
    const members = () => platform.rows(teamMembers).filter(({ teamId }) => teamId === 8801).length
    const before = members()
    await sees('团队成员')
    await tap('移出', 1)
    await answer('confirm')
    expect(members()).toBe(before - 1)

    await openApp({ route: '/office/myTeam/index', user: 1001, platform })
    await tap('我创建的')
    await tap(/^滨江晨跑队/)
    // A team under review answers with a toast, while a refused one leads to its editor together
    // with the reason for the refusal.
    expect(toast()).toBe('团队正在审核中')
    await tap(/^二手书交换角/)
    await sees('不通过原因：请上传清晰的团队头像')
  })

  test('are found by their name, and followed people stand in their list', async () => {
    const platform = await openApp({ route: '/office/search/index?currentTab=3', user: 1003 })
    await type('搜团队', '茶山')
    ;(document.activeElement?.closest('form') ?? document.querySelector('form'))!.requestSubmit()
    await loadAnew()
    await tap('加入')
    await vi.waitFor(() => expect(route()).toBe('office/team/index'), 3000)
    await tap(/^住在茶山附近/)
    fault(platform, { path: '/api/v3/save', kind: 'lost', times: 1 })
    await tap('关注')
    await expect.poll(toast).toContain('网络不给力')
    // Back on the page she reads that it was done, and undoes it.
    topPage()!.fire('show')
    // The captain stands above the members and among them.
    await tap('已关注')
    expect(toast()).toBe('已取消关注')
    // Undoing removes the row instead of marking it, so no deed of type 11 is left for this user.
    expect(platform.rows(deeds).filter(({ type, uid }) => type === 11 && uid === 1003)).toEqual([])
    await tap('关注')
    expect(toast()).toBe('已关注')
    expect(screen().getAllByText('已关注', { selector: 'button' })).toHaveLength(2)
    navigateTo('/office/follow/index')
    await tap(/^茶山阿妹/)
    await sees('获赞')
    // 编辑资料 belongs to one's own profile and must be missing on somebody else's.
    expect(seen()).not.toContain('编辑资料')
  })
})

test('a place shows its posts and teams; a topic its posts in four orders', async () => {
  await openApp({ route: '/topics/home/home?userId=1001', user: 1001 })
  await sees('编辑资料')
  await tap(/杭州人民广场$/)
  await sees('附近的队伍')
  await loadAnew()
  await sees('杭州人民广场2 帖子')
  expect(seen()).toContain('西溪花园邻里团15成员加入')
  navigateTo('/topics/detail/detail?topicId=8602')
  await tap('评论最多')
  await sees('周末快手早餐')
})

keepsBoth({
  'a team of neighbours': {
    route: '/office/createTeam/index?id=8804',
    user: 1001,
    shows: '团队简介',
    // The description changes in the table while the form is open, and the user edits just the
    // title. The saved row must hold both, so saving may not write the old description back.
    // `void` drops the value of the assignment.
    meanwhile: ({ rows }) => void (rows(teams)[3]!.description = '江边见'),
    typed: () => type(/请输入团队名称/, '滨江夜跑队'),
    save: '保存修改',
    confirms: true,
    held: ({ rows }) => rows(teams)[3],
    both: expect.objectContaining({ description: '江边见', title: '滨江夜跑队' }),
  },
})
