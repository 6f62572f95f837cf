/*
 * Uploads are made to fail, and the forms must neither lose the picture silently nor send
 * themselves without it. The first test runs the same steps through ten forms that take pictures.
 * The second follows a single cover picture through failure, retry, giving up and a new choice.
 */
import { expect, test } from 'vitest'
import { dialogs } from '@/kit/dialogs'
import { answer, fault, openApp, screen, sees, settled, tap, toast } from './support/app'
import { chooses, picture } from './support/files'

test.for([
  ['a post', '/office/news/news', 1001, '发布帖子'],
  ['a team', '/office/createTeam/index', 1003, '创建队伍'],
  ['a material', '/material/circleCreate/index', 1004, '保存'],
  ['a brochure', '/material/pagesCreate/index', 1004, '保存'],
  ['a business card', '/card/imgList/index', 1004, '保存'],
  ['an album', '/business/shop/photo/index', 1002, '保存'],
  ['a product', '/businessProduct/addProduct/addProduct?type=1', 1002, '保存为草稿'],
  ['a review', '/mine/comments/comments?id=5009', 1003, '发表评价'],
  ['a refund', '/mine/refund/applyRefund/applyRefund?id=5023&isrefund=1', 1001, '提交申请'],
  ['a consultation', '/prescription/Consultation/index?orderId=5029', 1003, '提交'],
] as const)('%s is not sent while a chosen picture is missing', async ([, route, user, send]) => {
  const platform = await openApp({ route, user })
  fault(platform, { path: '/api/upload', kind: 'fail' })
  // A form may have several such buttons; the first is enough.
  const [add] = await screen().findAllByRole('button', { name: /^(上传图片|添加品牌图|封面图)/ })
  chooses(picture())
  add!.click()
  await settled()
  // Where a sheet has opened, its first entry is taken. Forms that open none go straight on.
  dialogs.sheet?.settle(0)
  await sees('上传失败')
  // Calls are counted from here, so the POST requests made before pressing the button do not
  // disturb the check.
  const known = platform.calls.length
  screen().getByRole('button', { name: send }).click()
  await settled()
  expect(toast()).toBe('有1张图片上传失败，请重试或删除')
  expect(platform.calls.slice(known).filter(({ method }) => method === 'POST')).toEqual([])
})

test('a single picture that did not arrive is tried again, or let go by whoever chose it', async () => {
  const platform = await openApp({ route: '/office/diary/diary', user: 1001 })
  // Two failures cover the first upload and the retry that confirm starts. Cancel then gives the
  // picture up and the field is empty again; the third upload finds the fault used up and
  // succeeds.
  fault(platform, { path: '/api/upload', kind: 'fail', times: 2 })
  chooses(picture())
  await tap('请上传封面图')
  await answer('confirm')
  await answer('cancel')
  await sees('请上传封面图')
  chooses(picture())
  await tap('请上传封面图')
  expect(await screen().findByAltText('封面图')).toBeTruthy()
})
