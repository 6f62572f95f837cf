/*
 * Checks how recorded behaviours become forwards, visits, rankings and report pages. Most tests
 * write rows straight into the behaviours table or send them through the public endpoint, then
 * read the result from the spread functions, from an endpoint or from the screen. Links between
 * people rest on the share code, the parent code, the writer and the time of a row. The last test
 * covers the pure functions that put figures into words.
 */
import { expect, test } from 'vitest'
import { createPlatform } from '@server/index'
import { tokens } from '@server/people'
import { spreadBy, spreadOf } from '@server/steps/material/spread'
import { behaviours } from '@server/tables/material/behaviour'
import type { KeptBehaviour } from '@server/tables/material/keptBehaviour'
import { navigateBack } from '@/kit/pages'
import { interactionIndex, linesOf, behaviourFigures } from '@/rules/material/reportParts'
import { learners, secondsText } from '@/rules/material/subjects'
import { ask } from '../server/client'
import { beAtNoonInJune, fault, loadAnew, openApp, route, seen, sees, tap } from '../support/app'

const article = { type: 8, bindId: 'sc303' }
/**
 * Fills in a plain visit to the article, type 4, dated on a fixed morning. The record is spread
 * last, so what a test gives wins over these defaults.
 */
const did = (record: Partial<KeptBehaviour>): KeptBehaviour => ({
  ...article,
  id: 0,
  behaviorType: 4,
  uid: '',
  code: '',
  parentCode: '',
  createDate: '2024-01-05 09:30:00',
  ...record,
})

test('a share belongs under the visit that its sender had made before, and counts all who came by it', () => {
  const platform = createPlatform()
  platform.rows(behaviours).push(
    // The salesperson's page reports itself.
    did({ type: 14, behaviorType: 5, uid: 1004, code: 'A' }),
    did({ code: 'guest', parentCode: 'A', readTime: 5 }),
    did({ code: 'guest', parentCode: 'A', uid: 1001, readTime: 7 }),
    // Sent from the share sheet: it names no parent. The chat card comes twice.
    did({ behaviorType: 5, uid: 1001, code: 'B' }),
    did({ behaviorType: 5, uid: 1001, code: 'B' }),
    did({ uid: 1003, code: 'C', parentCode: 'B' }),
  )
  // A2 reading of the chain: 1001 visited by A before sending B, so B is placed under A although
  // it names no parent. Its two equal rows make one forward.
  const spread = spreadOf(platform, article)
  expect(spread.forwards.map(({ code, parent }) => [code, parent])).toEqual([
    ['A', ''],
    ['B', 'A'],
  ])
  // Only A is passed in, yet 1003, who came by B, is counted too. The two rows of the code guest
  // are one visitor, known as 1001 once he is named, with 5 + 7 = 12 seconds.
  const { visits } = spreadBy(spread, [spread.forwards[0]!])
  expect(visits.map(({ who, readTime }) => [who, readTime])).toEqual([
    ['1001', 12],
    ['1003', 0],
  ])
})

test('who sends something on again has forwarded it again; who comes counts for the last one before', async () => {
  const seller = ask(1004)
  const { rows } = seller.platform
  // The first token is made a business one before the staff path is asked.
  Object.assign(rows(tokens)[0]!, { business: true })
  const subject = { type: 8, bindId: 'sc304' }
  const send = (time: string) =>
    did({ ...subject, behaviorType: 5, uid: 1004, code: 'A', createDate: `2024-01-05 ${time}` })
  const come = (code: string, time: string) =>
    did({ ...subject, code, parentCode: 'A', createDate: `2024-01-05 ${time}` })
  // Counted beforehand, so that the check below holds however many forwards the subject already
  // has.
  const before = spreadOf(seller.platform, subject).forwards.length
  // The chat card is asked for twice.
  rows(behaviours).push(send('09:30:00'), send('09:30:01'), come('early', '09:40:00'))
  // All sends share the code A, so only the time can part them. 09:30:00 and 09:30:01 are one
  // forward and 15:00:00 is the second, which makes two more.
  rows(behaviours).push(send('15:00:00'), come('late', '15:10:00'), come('last', '15:20:00'))
  expect(spreadOf(seller.platform, subject).forwards).toHaveLength(before + 2)
  const { list } = await seller.get<{ list: { browse: number }[] }>('/manage/v3/material/share', {
    ...subject,
    shareCode: 'A',
  })
  // The newest forward comes first: late and last belong to 15:00, early to the morning.
  expect(list.map(({ browse }) => browse)).toEqual([2, 1])
})

test('a visitor takes nobody else’s like back, and is one visitor whatever names he gives', async () => {
  const visitor = ask(1005)
  const { rows } = visitor.platform
  // Reports go through the public endpoint, which takes the real path as uri and the record as
  // body.
  const report = (uri: string, body: object) =>
    visitor.send('/api/v3/application/public', { uri, code: 'sys.behavior.service', body })
  const like = { type: 8, bindId: 'sc304', behaviorType: 3, uid: 1001 }
  // This like names 1001 but was written by somebody else. The visitor's reports below name 1001
  // too, so only the writer tells the two apart.
  rows(behaviours).push(did({ ...like, writer: 1 }))
  await report('/api/behavior/remove', like)
  expect(rows(behaviours)).toHaveLength(1)
  await report('/api/behavior/save', like)
  // Takes away the visitor's own like just saved; the other one is the row that remains.
  await report('/api/behavior/remove', like)
  expect(rows(behaviours)).toHaveLength(1)

  Object.assign(rows(tokens)[0]!, { business: true })
  rows(behaviours).push(did({ bindId: 'sc304', behaviorType: 5, uid: 1005, code: 'A' }))
  // Four names, the last of them empty, and four codes, all sent by the same visitor. They must
  // add up to one visit and one person reached.
  for (const uid of [1001, 1002, 1003, ''])
    await report('/api/behavior/saveBrowse', {
      ...like,
      uid,
      behaviorType: 4,
      code: `visit${uid}`,
      parentCode: 'A',
    })
  // Reads the visitor's own place in the ranking, so it can be compared before and after more
  // reports.
  const place = async () => {
    const path = '/manage/v3/material/statics/impact/rank'
    return (await visitor.get<{ data: object }>(path, { bindId: 'sc304', type: 8 })).data
  }
  expect(await place()).toMatchObject({ browse: 1, reach: 1 })

  // Nor do many links of one day, or the link of somebody else.
  rows(behaviours).push(did({ bindId: 'sc304', behaviorType: 5, uid: 1004, code: 'B' }))
  rows(behaviours).push(did({ bindId: 'sc304', code: 'his', uid: 1001, parentCode: 'B' }))
  // B already belongs to 1004, and the visitor now reports it as his own along with three new
  // codes.
  const links = ['B', 'C', 'D', 'E']
  for (const code of links)
    await report('/api/behavior/save', { ...like, behaviorType: 5, uid: 1005, code })
  for (const parentCode of links)
    await report('/api/behavior/saveBrowse', {
      ...like,
      behaviorType: 4,
      code: `by${parentCode}`,
      parentCode,
    })
  // The share count is 2: the row A from before, and one for all the sends reported here. The
  // visits by those links add nothing.
  expect(await place()).toMatchObject({ share: 2, browse: 1, reach: 1 })
})

test('one visitor puts nobody first among the officers', async () => {
  const { platform, send, get } = ask()
  // Asks for up to 50 officers and picks out 1003; the result is undefined when he is not among
  // them.
  const figures = async () => {
    const path = '/api/v3/brand/recommend/officer/rank'
    const { list } = await get<{ list: { uid: number; share: number; browse: number }[] }>(path, {
      limit: 50,
    })
    return list.find(({ uid }) => uid === 1003)
  }
  const before = await figures()
  // Five materials, each visited and forwarded once, make ten reports from one visitor.
  for (const behaviorType of [4, 5])
    for (let number = 0; number < 5; number++)
      await send('/api/v3/application/public', {
        uri: '/api/behavior/save',
        code: 'sys.behavior.service',
        body: { behaviorType, type: 1, bindId: number, uid: 1003, shareUid: 1003, code: number },
      })
  // All ten rows are stored, so the limit lies in the counting: share and browse each rise by one
  // and the other figures stay as they were.
  expect(platform.rows(behaviours)).toHaveLength(10)
  expect(await figures()).toEqual({
    ...before,
    share: before!.share + 1,
    browse: before!.browse + 1,
  })
})

test('a salesperson reads what came of his forward, and goes from the list to its visitors', async () => {
  await openApp({ route: '/material/myShare/myShare', user: 1004 })
  await sees('一枚小标签')
  await tap('访客雷达')
  expect(route()).toBe('material/recordDetail/index')
  await sees(/雷达数据\d+条/)
  await tap('行为记录')
  await sees('分享了《')
  await tap('下级记录')
  expect(route()).toBe('material/recordChildren/index')
  await sees('浏览了《')
  // Two steps back, from the visitors to the record and from there to the list, where the report
  // button is.
  navigateBack()
  navigateBack()
  await tap('流量报表')
  await sees('我转发的数据')
  await tap('影响力排名 >')
  await sees('按曝光次数排名')
  await sees('陈立')
})

test('whoever read as a guest and signed in later is known by name, with what he tapped, in each report', async () => {
  const platform = createPlatform()
  // The guest rows carry no uid. Writer 7 is the only thing they share with the later row of 1001,
  // since that one has another code and no parent.
  const guest = { writer: 7, bindId: 'sc304', parentCode: 'A', shareUid: 1004 }
  const createDate = platform.daysAgo(0)
  platform
    .rows(behaviours)
    .push(
      did({ bindId: 'sc304', behaviorType: 5, uid: 1004, code: 'A', createDate }),
      did({ ...guest, code: 'B', createDate }),
      did({ ...guest, code: 'B', behaviorType: 14, type: 1, bindId: '2001', createDate }),
      did({ ...guest, code: 'B', behaviorType: 15, type: 21, bindId: '9100', createDate }),
      did({ writer: 7, type: 14, bindId: '', code: 'C', uid: 1001, createDate }),
    )
  const report = 'code=sc304&shareCode=A'
  await openApp({ platform, route: `/material/recordDetail/index?${report}`, user: 1004 })
  await sees('林小满')
  await sees('点击了《明前特级龙井')
  await tap('业务记录')
  await sees('填写了表单')
  // No row may be left without a name, neither in the behaviour tab nor in the business one.
  expect(seen()).not.toContain('未知用户')
  await openApp({ platform, route: '/member/userLogs/userLogs', user: 1004 })
  await sees('来自陈立的分享')
  await sees('林小满')
})

test('whoever comes by a poster counts for it wherever it leads, as does what he buys there', async () => {
  const platform = createPlatform()
  const poster = { bindId: 'hb2780', createDate: platform.daysAgo(20) }
  // The visitors keep the poster's code A as their parent, though two of the rows are bound to
  // something else than the poster.
  const scanned = { ...poster, code: 'B', parentCode: 'A', uid: 1003 }
  platform
    .rows(behaviours)
    .push(
      did({ ...poster, behaviorType: 5, uid: 1004, code: 'A' }),
      did({ ...scanned, type: 1, bindId: '2001' }),
      did(scanned),
      did({ ...scanned, type: 14, bindId: '', code: 'C', uid: 1001 }),
    )
  await openApp({ platform, route: '/material/dataReport/index?code=hb2780', user: 1004 })
  // Three visit rows give 2, because two of them belong to the same reader, 1003, with the same
  // code B.
  await sees('2曝光次数')
  await sees(/[1-9]购买商品/)
})

test("the whole thing's report reads without its header, says what it doesn't know, and hides from customers", async () => {
  const platform = createPlatform()
  fault(platform, { path: '/api/v3/material/library/detail', kind: 'fail' })
  fault(platform, { path: '/manage/v3/material/statics/access', kind: 'fail' })
  await openApp({ platform, route: '/material/dataReport/index?code=sc301', user: 1005 })
  // A total that could not be fetched is shown as a dash, not as zero, and the chart's heading
  // still appears.
  await sees('-转发总数')
  await sees('访问实时数据')

  await openApp({ route: '/material/dataReport/index?code=sc301', user: 1001 })
  await sees('您还没有商家身份')
  expect(seen()).not.toContain('转发总数')
  // The record page must not show a customer the name of a salesperson either.
  await openApp({ route: '/material/singleRecord/index?code=sc301', user: 1001 })
  expect(seen()).not.toContain('陈立')
})

test('the ranking agrees with the report', async () => {
  beAtNoonInJune()
  // The same team has to turn up in the material's own ranking and in the general one.
  await openApp({ route: '/material/dataReport/index?code=sc301&type=8', user: 1005 })
  await sees(/\d+转发人数/)
  await tap('团队排行')
  await sees('渠道销售部')
  await openApp({ route: '/material/rankList/rankList', user: 1004 })
  await sees('本月按曝光次数排名')
  await tap('团队排行')
  await sees('渠道销售部')
  expect(seen()).toContain('转发次数')
})

test('the period of a chart and the order of a ranking hold for the other tabs, and after a reload', async () => {
  await openApp({ route: '/material/dataReport/index?code=sc301&type=8', user: 1005 })
  await tap('筛选')
  await tap('今年')
  await tap('确定')
  await tap('影响力排行')
  await tap('按曝光次数排名')
  await tap('按转发次数')
  await tap('确定')
  // The order was chosen in the tab of persons and must hold for the teams, first after the switch
  // and then after the reload.
  await tap('团队排行')
  await sees('按转发次数排名')
  await loadAnew()
  await sees('按转发次数排名')
  await tap('数据概况')
  // The period chosen at the start has outlived the other tabs and the reload.
  await sees('访问实时数据今年')
})

test('figures in words', () => {
  // Counts are cut down, not rounded: 56789 gives 5w+. From the cases shown, 999 is still written
  // out, and a million gives no number at all.
  expect([0, 999, 1234, 56_789, 123_456, 1_000_000].map(learners)).toEqual(
    ['0', '999', '1k+', '5w+', '12w+', ''].map((count) => `${count}人学习`),
  )
  // Exactly 60 stays in seconds, while 125 becomes 2 minutes and 5 seconds.
  expect([60, 125].map(secondsText)).toEqual(['60秒', '2分5秒'])
  const counts = { thumbs: 1, card: 0, product: 0, service: 0, share: 0 }
  // One interaction on 8 visits is 1 / 8, or 12.50 percent. With no visits the answer is a plain 0
  // and nothing is divided.
  expect(interactionIndex(counts, 8)).toBe('12.50')
  expect(interactionIndex(counts, 0)).toBe('0')
  // For a brochure only the line for customer service is left of the behaviour figures.
  expect(linesOf(behaviourFigures, 8, 'brochure')).toEqual([
    { name: '联系客服', field: 'serviceChart' },
  ])
})
