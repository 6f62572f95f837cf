import { waitFor } from '@testing-library/dom'
import { afterEach, expect, test } from 'vitest'
import { createPlatform } from '@server/index'
import { behaviours } from '@server/tables/material/behaviour'
import { cards } from '@server/tables/material/cards'
import { staff } from '@server/tables/member/staff'
import { topPage } from '@/kit/pages'
import { setStorage } from '@/utils/request'
import { closeApp, openApp, route, seen, sees, tap } from '../support/app'

afterEach(closeApp)

const ARTICLE = '/material/content/index?ccode=sc301&rootCode=native_content'

/** 陈立 comes from the business centre, which has told the app who he is there. */
async function openAsStaff(route: string, platform = createPlatform()) {
  const own = platform.rows(staff).find(({ id }) => id === 1004)
  setStorage('userInfoB', own)
  return openApp({ platform, route, user: 1004 })
}

const forwards = (platform: ReturnType<typeof createPlatform>, code: string) =>
  platform
    .rows(behaviours)
    .filter(({ behaviorType, bindId }) => Number(behaviorType) === 5 && bindId === code)

test('an article is sent on as a card that leads customers to it and back to the sender', async () => {
  const platform = await openAsStaff(ARTICLE)
  await sees('Morvane云平台 上传于')
  await sees('13800000004')
  const before = platform.rows(behaviours).length
  const card = await topPage()!.shareCard('share')
  expect(card!.path).toMatch(
    /^\/martial\/content\/index\?ccode=sc301&rootCode=native_content&appId=mvtenant0000001&userId=1004&parentCode=\w+$/,
  )
  const code = card!.path!.split('parentCode=')[1]
  await waitFor(
    () =>
      expect(platform.rows(behaviours).slice(before)).toMatchObject([
        { behaviorType: 5, type: 14, code, typeName: '素材详情' },
        { behaviorType: 5, type: 14, code, client: 'app', source: '1' },
      ]),
    { timeout: 3000 },
  )
  await tap('一键转发')
  await sees('生成海报')
})

test('his next forward goes on with his own chain', async () => {
  const platform = createPlatform()
  await openAsStaff(ARTICLE, platform)
  await tap('一键转发')
  await tap('生成海报')
  await waitFor(() => expect(forwards(platform, 'sc301').at(-1)?.uid).toBe(1004))
  const last = forwards(platform, 'sc301').at(-1)!.code
  await openAsStaff(ARTICLE, platform)
  await tap('一键转发')
  await tap('生成海报')
  await waitFor(() =>
    expect(forwards(platform, 'sc301').slice(-2)).toMatchObject([{ code: last }, { code: last }]),
  )
})

test.each([1001, undefined])('the business is asked nothing for customer %s', async (user) => {
  const platform = await openApp({ route: ARTICLE, user })
  await sees('一枚小标签')
  expect(route()).toBe('material/content/index')
  expect(seen()).not.toContain('编辑')
  expect(platform.calls.map(({ path }) => path).join()).not.toContain('/manage/v3/material')
})

test('whoever has no card yet is led to make one', async () => {
  const platform = createPlatform()
  platform.rows(cards).length = 0
  await openAsStaff(ARTICLE, platform)
  await tap('编辑')
  expect(route()).toBe('card/not/not')
})
