import { expect, test } from 'vitest'
import { comments } from '@server/tables/community/comments'
import { posts } from '@server/tables/community/posts'
import { postRequest } from '@/utils/request'
import { fault, openApp } from './support/app'

const COMMENT = '/api/v3/fabulous/save'

test('what is sent again after a lost answer is done once, what is said twice counts twice', async () => {
  const platform = await openApp({ user: 1001 })
  const momentsId = platform.rows(posts)[0]!.id
  const comment = (content: string) => postRequest(COMMENT, { momentsId, type: 3, content })
  const written = () =>
    platform
      .rows(comments)
      .filter(({ uid }) => uid === 1001)
      .map(({ content }) => content)
  const before = written()
  fault(platform, { path: COMMENT, kind: 'lost', times: 1 })
  expect(await comment('好茶')).toMatchObject({ ok: false })
  expect(await comment('好茶')).toMatchObject({ ok: true, data: { content: '好茶' } })
  expect(written()).toEqual([...before, '好茶'])

  await comment('好茶')
  await Promise.all([comment('谢谢'), comment('谢谢')])
  expect(written()).toEqual([...before, '好茶', '好茶', '谢谢', '谢谢'])
})
