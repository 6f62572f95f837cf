/*
 * Opens a shared film and a card behind a code, and compares the screen with the records that the
 * visit leaves. In the second test visitor and owner use the same platform, so the owner's visit
 * can be measured against the one view already there.
 */
import { waitFor } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { createPlatform } from '@server/index'
import { behaviours } from '@server/tables/material/behaviour'
import { cards } from '@server/tables/material/cards'
import { codes } from '@server/tables/codes'
import { deeds } from '@server/tables/material/deeds'
import { comeBack, openApp, route, screen, seen, sees, settled, tap } from '../support/app'

test('a shared film comes first; likes and collects are records of their own, and the author has a card', async () => {
  const platform = await openApp({
    route: '/martial/video/index?ccode=sc2821&userId=1004',
    user: 1001,
  })
  await sees('清晨六点的茶山')
  // The film from the link is put first and must not turn up again in the list after it.
  expect(screen().getAllByText('清晨六点的茶山')).toHaveLength(1)
  await tap('点赞')
  await tap('收藏')
  await waitFor(() =>
    expect(
      platform
        .rows(behaviours)
        .filter(({ bindId }) => bindId === 'sc2821')
        .map(({ behaviorType }) => behaviorType),
    ).toEqual([3, 2]),
  )
  await tap('@陈立')
  expect(route()).toBe('card/index/index')
})

test('a card from a code counts one view, and turns into the view of its owner', async () => {
  const platform = createPlatform()
  platform.rows(codes).push({ key: 'K1', page: 'share/card/index', scene: '3101', userId: 1004 })
  await openApp({ platform, route: '/share/card/index?scene=K1', user: 1001 })
  await sees('1380000000')
  // Coming back to the page is no new visit, so the one view, behavior 4, stays the only deed of
  // type 23.
  comeBack()
  await settled()
  const views = () => platform.rows(deeds).filter(({ type }) => Number(type) === 23)
  expect(views().map(({ behavior }) => behavior)).toEqual([4])
  // On this page likes leave no deed of type 23, so the count stays at 1 after both taps.
  await tap('点赞')
  await tap('点赞')
  expect(views()).toHaveLength(1)
  expect(seen()).not.toContain('名片数据')

  await openApp({ platform, route: '/share/card/index?cardId=3101', user: 1004 })
  await sees('名片数据')
  expect(views()).toHaveLength(1)
  expect(platform.rows(cards)).toHaveLength(1)
})
