/*
 * Follows a business card from its making through its editors to the people who scan it, like it
 * and send it on. Many tests open the app a second time on the same platform, so that what one
 * user did can be read in the pages of another. Edits are compared with the card's row, while
 * views, likes and forwards are looked up in the deeds and behaviours. The closing keepsBoth call
 * describes a change on the platform that meets one typed into the open editor.
 */
import { waitFor } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { createPlatform } from '@server/index'
import { codes } from '@server/tables/codes'
import { behaviours } from '@server/tables/material/behaviour'
import { cards } from '@server/tables/material/cards'
import { deeds } from '@server/tables/material/deeds'
import { navigateBack, topPage } from '@/kit/pages'
import { getStorage } from '@/utils/request'
import {
  comeBack,
  fault,
  openApp,
  route,
  screen,
  seen,
  sees,
  signIn,
  tap,
  tapTwice,
  toast,
  type,
} from '../support/app'
import { keepsBoth } from '../support/meanwhile'

test('whoever has no card makes one, once, from what is known of him', async () => {
  const platform = await openApp({ route: '/card/index/index', user: 1002 })
  await waitFor(() => expect(route()).toBe('card/not/not'))
  await tap('创建一张电子名片')
  await sees('0/30')
  await tap('确认创建')
  expect(toast()).toBe('请填写你的服务寄语')
  await type('一句话描述,30字以内', '一盒一心意')
  // Takes over the known phone number, which is why phone and wechat are equal in the row below.
  await tap('微信同号')
  await type('请填写邮箱地址', 'zhou@morvane.test')
  await tap('常用职位')
  // No job is chosen yet, so this confirm must be refused and leave the picker open for the choice
  // that follows.
  await tap('确定')
  expect(toast()).toBe('请选择职位')
  await tap('门店店长')
  await tap('确定')
  await tapTwice('确认创建')
  expect(toast()).toBe('名片创建成功')
  // On an array toMatchObject compares the length too, so a second card from the double tap would
  // fail here.
  expect(platform.rows(cards).filter(({ userId }) => userId === 1002)).toMatchObject([
    {
      realName: '周启明',
      phone: '13800000002',
      wechat: '13800000002',
      companyName: 'Morvane云平台',
      job: '门店店长',
      msg: '一盒一心意',
    },
  ])
  // The default limit of waitFor is one second. The way back to the card gets three, as the
  // success message is shown first.
  await waitFor(() => expect(route()).toBe('card/index/index'), { timeout: 3000 })
  await sees('点击添加图片')
})

test('each editor begins with what the last one has saved, also after a reload', async () => {
  const platform = await openApp({ route: '/card/index/index', user: 1004 })
  const own = () => platform.rows(cards)[0]!
  const [, second, third] = own().pictures!.split(',')
  // Each round deletes the first picture: 1,2,3 becomes 2,3 and then 3. An editor that began with
  // the old list would save 2,3 a second time.
  for (const left of [`${second},${third}`, third]) {
    await tap('更换图片')
    await tap('删除第1张图片')
    await tap('保存')
    expect(own().pictures).toBe(left)
    expect(route()).toBe('card/index/index')
  }
  expect(screen().getAllByAltText(/^第\d张图片$/)).toHaveLength(1)

  await tap('编辑名片')
  await type('请填写职位', '首席茶客')
  await tap('保存')
  navigateBack()
  await sees('首席茶客')

  // The text is saved unchanged, so the row must keep this brief along with the picture and the
  // job from the two editors before.
  const { brief } = own()
  await openApp({ platform, route: '/card/editDesc/editDesc?id=3101', user: 1004 })
  await sees('做了八年包装')
  await tap('保存')
  expect(toast()).toBe('保存成功')
  expect(own()).toMatchObject({ brief, pictures: third, job: '首席茶客' })
})

test("nobody writes on another's card, even where somebody else has signed in since", async () => {
  const platform = await openApp({ route: '/card/index/index', user: 1004 })
  await tap('更换图片')
  // The editor was opened by 1004, but the save now goes out as 1002. It must neither alter the
  // open card nor create one for 1002.
  signIn(platform, 1002)
  await tap('保存')
  expect(toast()).toBe('只能修改自己的名片')
  expect(platform.rows(cards)).toHaveLength(1)
})

test('who scans a card belongs to its sender, counts as one visitor, and can send it on', async () => {
  const platform = createPlatform()
  const scene = JSON.stringify({ cardId: 3101, userId: 1004, parentCode: 'P1' })
  // The link carries just the key K1. Card and sender come from the scene stored under it.
  platform.rows(codes).push({ key: 'K1', page: 'card/index/index', scene, userId: 1004 })
  await openApp({ platform, route: '/card/index/index?scene=K1', user: 1001 })
  await sees('保存到通讯录')
  expect(seen()).not.toContain('名片数据')
  expect(getStorage('pidCode')).toBe('1004')

  const done = () =>
    platform.rows(deeds).flatMap(({ type, behavior }) => (Number(type) === 23 ? behavior : []))
  await tap('点赞')
  expect(done()).toEqual([4, 3])
  // Whoever sends the card on becomes the sender in the new path: userId is 1001, no longer the
  // 1004 he came by.
  expect(await topPage()!.shareCard('share')).toMatchObject({
    title: '林小满分享了一张陈立的名片',
    desc: 'Morvane云平台-客户顾问',
    path: '/card/index/index?cardId=3101&appId=mvtenant0000001&userId=1001',
  })
  await waitFor(() => expect(done()).toEqual([4, 3, 6]))
  comeBack()
  await waitFor(() =>
    expect(platform.rows(behaviours).at(-1)).toMatchObject({ type: 7, bindId: 3101 }),
  )

  await openApp({ platform, route: '/member/userLogs/userLogs', user: 1004 })
  await tap('按人展示')
  await sees('林小满138****0001分享了《陈立的名片》')
  expect(seen()).toContain('林小满138****0001点赞了《陈立的名片》')
})

test('a card that was sent on is among the forwards, with whoever came by its link', async () => {
  const platform = await openApp({ route: '/card/index/index', user: 1004 })
  await sees('发名片')
  // The next user opens the very path that the card carries, so the test fails if that link does
  // not lead back to its sender.
  const { path } = (await topPage()!.shareCard('share'))!
  await openApp({ platform, route: path!, user: 1001 })
  await tap('点赞')
  comeBack()
  // The visitor's record has to be in before the app is opened for 1004, or the list of forwards
  // could be read without him.
  await waitFor(() => expect(platform.rows(behaviours).at(-1)).toMatchObject({ uid: 1001 }))
  await openApp({ platform, route: '/material/myShare/myShare', user: 1004 })
  await tap('常用页面')
  await sees('1触达人数1曝光次数')
  await tap('访客雷达')
  await sees('点赞了《陈立的名片》')
})

test('without its code no card goes into the album', async () => {
  const platform = createPlatform()
  // The fault has no times, as it must hold for both ways of saving.
  fault(platform, { path: '/api/program/codev', kind: 'fail' })
  await openApp({ platform, route: '/card/poster/poster?id=3101', user: 1004 })
  for (const way of ['下载名片码', '保存图片']) {
    await tap(way)
    expect(toast()).toBe('海报生成失败，请重试')
  }
  expect(platform.rows(deeds).filter(({ type }) => Number(type) === 23)).toEqual([])
})

// The job changes on the platform while the editor is open, and the WeChat number is typed into
// it. Saving must send on the typed change without putting the old job back.
keepsBoth({
  'a business card': {
    route: '/card/create/create?isEdit=1',
    user: 1004,
    shows: '服务寄语',
    meanwhile: ({ rows }) => void Object.assign(rows(cards)[0]!, { job: '经理', companyLogo: '' }),
    typed: () => type('请填写微信号', 'chenli'),
    held: ({ rows }) => rows(cards)[0],
    both: expect.objectContaining({ job: '经理', wechat: 'chenli' }),
  },
})
