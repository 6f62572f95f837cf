/*
 * Takes a buyer from choosing a kind of packaging through agreement, forms, upload and preview to
 * one stored request, and covers who or what can stop him on the way. toForm and describeBox carry
 * the shared steps and depend on the page stack: the first ends on the form page, the second
 * starts there and ends after pressing save. What was filled in outlives leaving the page, until
 * it is sent or another user signs in. Faults are set just before the step that they are meant to
 * hit.
 */
import { expect, test } from 'vitest'
import { createPlatform } from '@server/index'
import { addresses } from '@server/tables/account/addresses'
import { packagingRequests } from '@server/tables/packaging/requests'
import { currentPages, navigateBack, topPage } from '@/kit/pages'
import {
  answer,
  dialog,
  fault,
  openApp,
  route,
  routes,
  seen,
  sees,
  settled,
  signIn,
  tap,
  tapTwice,
  toast,
  type,
} from '../support/app'
import { chooses } from '../support/files'

const SU = 1003

async function toForm(platform = createPlatform()) {
  await openApp({
    route: '/order/packageType/index',
    query: { merchantId: 13, organizationType: 5 },
    user: SU,
    platform,
  })
  // The banner must be requested exactly once. Since the platform records all its calls, a
  // platform on which this page was opened before would fail here.
  expect(platform.calls.filter(({ path }) => path === '/api/banner')).toHaveLength(1)
  await tap(/^智能包装定制/)
  await tap('同意并使用')
  await sees('定制产品')
  return platform
}

/**
 * Starts on the form page and ends with the tap on save, whether or not the input is accepted.
 * With a count like '五百' the editor stays open, so the caller can correct the field and save
 * again.
 */
async function describeBox(name: string, count: string) {
  await tap('添加')
  await tap(/^\*?包装类型/)
  await tap('彩盒(覆膜)')
  await tap('保存')
  await sees('覆膜方式')
  await type(/产品名称/, name)
  await type(/定制数量/, count)
  await type(/成品尺寸/, '300×200×80')
  await tap(/^\*?材质/)
  await tap('其他')
  await type('请输入', '竹纸')
  await tap('保存')
  await tap('盒盖内侧')
  await tap('开口封签')
  await tap('保存')
}

test('a buyer describes his boxes, looks at something else, and sends one request', async () => {
  const platform = await toForm()
  expect(routes()).toEqual(['order/packageType/index', 'order/package/index'])
  await describeBox('龙井礼盒', '五百')
  expect(toast()).toBe('定制数量格式错误，请填写数字')
  await type(/定制数量/, '500')
  await tap('保存')
  await sees(/No\.1.*材质竹纸.*芯片位置盒盖内侧,开口封签/)

  // Leaving and entering again loses nothing: the box just saved has to be there when the form is
  // reopened.
  navigateBack()
  await tap(/^智能包装定制/)
  await tap('同意并使用')
  await sees('龙井礼盒')
  await tap('预览并确认')
  expect(toast()).toBe('请填写设计与交付')

  // The new row borrows the remaining fields of an existing address and gets its own id, owner and
  // house, so that the pattern below finds this one.
  platform.rows(addresses).push({
    ...platform.rows(addresses)[0]!,
    id: 503,
    uid: SU,
    house: '文三路 90 号 6 幢',
  })
  // The drawing comes from a page of its own, the address from the address book.
  await tap(/^设计与交付/)
  const [moment] = topPage()!.data.columnList
  // The time is written straight into the page's data, without going through a control on the
  // screen.
  moment.submitValue = '2033-05-20 14:30'
  await tap('授权微信地址')
  await tap(/文三路 90 号 6 幢$/)
  await tap('上传文件')
  await sees('支持文件格式为：pdf,doc,docx,zip')
  chooses(new File(['%PDF'], '刀版图.pdf', { type: 'application/pdf' }))
  await tap('上传文件')
  await sees('刀版图.pdf')
  // Hits the first reading of the uploaded files after the return from the upload page. The
  // failure is reported, yet the file isn't lost: the preview further down still names it.
  fault(platform, { path: '/api/v3/file/multiTerminal', kind: 'fail', times: 1 })
  await tap('返回APP')
  await sees('刚上传的文件没有加载出来')
  await tap('保存')

  await tap(/^企业信息/)
  await sees('企业名称')
  // The company's name is already filled in although nobody has typed it in this test.
  expect(topPage()!.data.columnList[0].submitValue).toBe('晴川文化有限公司')
  await tap('保存')
  await tap('预览并确认')
  await sees('刀版图.pdf')
  await tap('提交定制需求，获取报价')
  expect(toast()).toBe('请阅读并同意协议')
  await tap(/^以上所填写项目/)
  // Counted before the first attempt, because that attempt already stores the request even though
  // it looks like a failure to the buyer. Counting after it would hide a duplicate.
  const before = platform.rows(packagingRequests).length

  // The answer gets lost on its way back: the second try finds the same request.
  fault(platform, { path: '/api/v3/morvane/customized/submit', kind: 'fail', times: 1 })
  await tap('提交定制需求，获取报价')
  await answer('confirm')
  expect(route()).toBe('order/packagePreview/index')
  await tapTwice('提交定制需求，获取报价')
  await answer('confirm')
  expect(platform.rows(packagingRequests)).toHaveLength(before + 1)
  expect(platform.rows(packagingRequests).at(-1)).toMatchObject({
    uid: SU,
    merchantId: 13,
    state: 1,
  })
  // The form and the preview have left the stack, so going back from the sent request can't lead
  // to submitting it a second time.
  expect(routes()).toEqual(['order/packageType/index', 'order/packageDetail/index'])

  navigateBack()
  await tap(/^智能包装定制/)
  await tap('同意并使用')
  await sees('定制产品')
  expect(seen()).not.toContain('龙井礼盒')
})

test('what did not arrive is asked for again, and nothing is saved over it', async () => {
  const platform = await toForm()
  await describeBox('龙井礼盒', '500')
  navigateBack()
  // An empty form shown after a failed load could be saved over the stored one. The page therefore
  // has to report the failure, and the box must still be there on the next entry.
  fault(platform, { path: '/api/v3/morvane/customized/form', kind: 'fail', times: 1 })
  await tap(/^智能包装定制/)
  await tap('同意并使用')
  await sees('表单没有加载出来')
  navigateBack()
  await tap(/^智能包装定制/)
  await tap('同意并使用')
  await sees('龙井礼盒')

  fault(platform, { path: '/api/v3/morvane/customized/column', kind: 'fail', times: 1 })
  await tap('添加')
  await sees('需要填写的内容没有加载出来')
  await tap('重试')
  await sees('产品名称')
  expect(routes().at(-1)).toBe('order/packageInfo/index')
})

test('the next person on this phone starts with empty forms', async () => {
  const platform = await toForm()
  await describeBox('龙井礼盒', '500')
  navigateBack()
  // Changes the user while the app stays open, without a fresh openApp, so anything still
  // remembered from the first buyer would show up.
  signIn(platform, 1005)
  await tap(/^智能包装定制/)
  await tap('同意并使用')
  await sees('定制产品')
  expect(seen()).not.toContain('龙井礼盒')
})

test.each([
  ['普通包装定制', 13, 5],
  ['芯片定制', 14, 7],
])('%s asks where the goods go', async (kind, merchantId, organizationType) => {
  const query = { merchantId, organizationType }
  await openApp({ route: '/order/packageType/index', query, user: SU })
  await tap(new RegExp(`^${kind}`))
  await tap('同意并使用')
  await tap(/^收货信息/)
  await tap('保存')
  // Saving without an address is refused for these kinds too, each with its own merchant and
  // organisation type in the query.
  expect(toast()).toMatch(/收货地址/)
})

// Each user stands at another stage of certification: none yet, refused, and under review. All
// three are stopped at the agreement, before any form, and led to the same page.
test.each([
  [1001, '请先完成个人/企业认证后再进行定制'],
  [1002, '您的认证信息未通过审核，请重新认证且审核通过后再进行定制'],
  [1004, '您的认证信息正在审核中，请审核通过后再进行定制'],
])('%s is told what is missing before he types anything', async (user, text) => {
  const query = { type: 'zn', merchantId: 13 }
  await openApp({ route: '/order/agree/index', query, user })
  await tap('同意并使用')
  expect(dialog()?.content).toBe(text)
  await answer('confirm')
  expect(route()).toBe('auth/personal/index')
})

test('a sub-page that lost the page below in a reload gives way', async () => {
  // Opens the editor of one form directly, without the form page beneath it that it belongs to. It
  // can't work alone, so the home page is expected to take its place.
  await openApp({ route: '/order/packageInfo/index?id=1&formIndex=0', user: SU })
  await settled()
  expect(currentPages().map((page) => page.route)).toEqual(['pages/index/index'])
})
