/*
 * Tests the functions that carry every request of the app. The first half replaces fetch by one
 * fixed answer, to see what exactly goes out and how a reply is read. The second half puts the
 * simulated platform behind them and follows the tokens: who gets one, what happens when it
 * lapses, and when the sign-in page opens. Tokens live in the storage under a key for each kind of
 * caller, and emptying the platform's token table makes all of them invalid at once.
 */
import { expect, test, vi } from 'vitest'
import { tokens } from '@server/people'
import { createPlatform } from '@server/index'
import type { Platform } from '@server/platform'
import { dialogs } from '@/kit/dialogs'
import {
  currentUser,
  getRequest,
  getRequestShared,
  getStorage,
  postRequest,
  setStorage,
  uploadFile,
} from '@/utils/request'
import { connect, fault, hasStarted, openApp, routes, signIn, toast } from './support/app'

const HOME = 'pages/index/index'
const SIGN_IN = 'login/applogin/index'
const TENANT = 'mvtenant0000001'
const FORM = 'application/x-www-form-urlencoded'
const JSON_TEXT = 'application/json;charset=UTF-8'

const called = (platform: Platform, path: string) =>
  platform.calls.filter((call) => call.path === path).length

/** A server that answers everything like this; the answered list fills with what was sent. */
function answerAll(text: string, status = 200) {
  // Handed back at once while still empty; the stub below goes on filling the same list.
  const sent: {
    address: string
    method?: string
    headers?: HeadersInit
    body?: BodyInit | null
  }[] = []
  vi.stubGlobal('fetch', async (address: string, { method, headers, body }: RequestInit) => {
    sent.push({ address, method, headers, body })
    // Made anew for each call, since the body of a response can be read only once.
    return new Response(text, { status })
  })
  return sent
}

/**
 * Of these, the empty text, 0 and false are sent. A blank, null, undefined and the word undefined
 * are left out.
 */
const loose = { a: '', b: ' ', c: null, d: 0, e: false, f: 'undefined', g: undefined }

// The path decides encoding and token: v3 paths speak JSON and the others a form; /manage/v3/
// takes the business token, while /manage/baiduAI/ keeps the user's. A query already in the path,
// as in the first row, is continued with & instead of a second question mark.
test.each([
  [getRequest, '/api/order/list?x=1', FORM, 'user', '&a=&d=0&e=false', undefined],
  [getRequest, '/api/v3/get', JSON_TEXT, 'user', '?a=&d=0&e=false', undefined],
  [postRequest, '/api/order/check', FORM, 'user', '', 'a=&d=0&e=false'],
  [postRequest, '/manage/v3/x', JSON_TEXT, 'business', '', '{"a":"","d":0,"e":false}'],
  [postRequest, '/manage/baiduAI/x', FORM, 'user', '', 'a=&d=0&e=false'],
  [getRequest, '/area/list', FORM, 'user', '?a=&d=0&e=false', undefined],
])('%o %s goes out as its path wants it', async (call, path, type, token, query, body) => {
  setStorage('AUTH_TOKEN', 'user')
  setStorage('B_AUTH_TOKEN', 'business')
  const sent = answerAll('{"code":0}')
  await call(path, loose)
  const headers = { 'content-type': type, appId: TENANT, authorityToken: token }
  const method = call === getRequest ? 'GET' : 'POST'
  // What changes something has an id of its own.
  const mark = method === 'GET' ? '' : '?callId=ID'
  // The id differs from call to call, so it is replaced by a fixed word before comparing.
  const address = sent[0]!.address.replace(/(callId=)\w+$/, '$1ID')
  expect([{ ...sent[0], address }]).toEqual([
    { address: path + query + mark, method, headers, body },
  ])
})

const LOST = '网络不给力，请稍后重试'
// A reply has to be sorted by more than its code. The message tells gone and barred from plainly
// refused, while 429, 503 and anything unreadable count as lost, where nobody knows what became of
// the call. Text holding an object is unpacked, but text holding a list stays text, and a null
// inside list is dropped.
test.each([
  ['{"code":0,"data":"{\\"a\\":1}"}', 200, { ok: true, data: { a: 1 } }, ''],
  ['{"code":0,"data":"[1]"}', 200, { ok: true, data: '[1]' }, ''],
  ['{"code":0,"data":{"list":[null,{}]}}', 200, { ok: true, data: { list: [{}] } }, ''],
  ['{"code":500,"msg":"库存不足"}', 200, { why: 'refused' }, '库存不足'],
  ['{"code":500,"msg":"订单不存在"}', 200, { why: 'gone' }, '订单不存在'],
  ['{"code":500,"msg":"您没有权限"}', 200, { why: 'barred' }, '您没有权限'],
  ['{"message":"资料不全"}', 400, { why: 'refused' }, '资料不全'],
  ['{}', 403, { why: 'refused' }, '操作没有成功，请稍后重试'],
  ['{"message":"请求过于频繁"}', 429, { why: 'lost' }, '请求过于频繁'],
  ['{"message":"维护中"}', 503, { why: 'lost' }, '维护中'],
  ['{"code":0,"data":"{broken"}', 200, { why: 'lost' }, LOST],
  ...['null', '"text"', '[]', '', '<html>'].map(
    (text) => [text, 200, { why: 'lost' }, LOST] as [string, number, object, string],
  ),
])('the answer %s (%i) ends the call and its mask', async (text, status, reply, told) => {
  setStorage('AUTH_TOKEN', 'user')
  answerAll(text, status)
  expect(await getRequest('/api/x', {}, true)).toMatchObject(reply)
  // There is one place for notices, so a mask still up would show here as another kind, and after
  // a success there must be none.
  expect([dialogs.notice?.kind, toast()]).toEqual(told ? ['toast', told] : [undefined, ''])
})

test('records read alike, whichever server has written them', async () => {
  setStorage('AUTH_TOKEN', 'user')
  const record = {
    none: null,
    rows: [null, { none: null, id: '7', isOpen: '0', orderType: '-1', money: '7', code: '7' }],
    // No number gives these back as they came.
    others: [{ id: '9007199254740993', type: '01', state: '', userId: 'u7', status: '1.0' }],
  }
  const { others } = record
  // The null field is gone, but the null among the rows keeps its place. Ids, flags and types
  // become numbers, whereas money and code stay text even when they look like one.
  const rows = [null, { id: 7, isOpen: 0, orderType: -1, money: '7', code: '7' }]
  const json = JSON.stringify(record)
  // The record comes once as an object and once as text inside the JSON; both have to read the
  // same.
  for (const data of [json, JSON.stringify(json)]) {
    answerAll(`{"code":0,"data":${data}}`)
    const reply = await getRequest('/api/x')
    expect(reply.ok && reply.data).toStrictEqual({ rows, others })
  }
})

test('calls that wait for a token share one, which never replaces that of a user', async () => {
  const platform = createPlatform()
  connect(platform)
  // Slow enough for the user to sign in while both calls still wait for the visitor's token.
  fault(platform, { path: '/api/access_token', kind: 'slow', ms: 20 })
  const waiting = [getRequest('/api/config'), getRequest('/api/customer/list')]
  signIn(platform, 1001)
  const token = getStorage('AUTH_TOKEN')
  expect((await Promise.all(waiting)).map(({ ok }) => ok)).toEqual([true, true])
  expect([called(platform, '/api/access_token'), getStorage('AUTH_TOKEN')]).toEqual([1, token])
})

test('calls refused together open one sign-in page, a late refusal signs out nobody', async () => {
  const platform = await openApp({ user: 1001 })
  await hasStarted(platform)
  setStorage('app_permission', '["app.btn"]')
  platform.rows(tokens).length = 0
  fault(platform, { path: '/api/user/save', kind: 'slow', ms: 50 })
  // Not awaited: it leaves with the token of 1001, and its refusal comes 50 milliseconds later,
  // after somebody else has signed in.
  const late = postRequest('/api/user/save', { nickName: '小满' })
  await Promise.all([postRequest('/api/order/check'), postRequest('/api/order/cancelPay')])
  expect(routes()).toEqual([HOME, SIGN_IN])
  expect([currentUser(), getStorage('app_permission')]).toEqual([undefined, ''])

  signIn(platform, 1002)
  expect(await late).toMatchObject({ why: 'signedOut' })
  // The refusal belongs to the former user's token, so 1002 stays signed in and no further page is
  // opened.
  expect([currentUser()?.id, routes().length]).toEqual([1002, 2])
})

test('a visitor whose token has ended gets a new one, unasked, also while the app is open', async () => {
  setStorage('AUTH_TOKEN', 'of last year')
  const platform = await openApp()
  expect(await getRequest('/api/config')).toMatchObject({ ok: true })
  // The first lapse was met at the start of the app; this one happens while it runs. A visitor has
  // no account to sign in to, so neither may open the sign-in page.
  platform.rows(tokens).length = 0
  expect(await getRequest('/api/config')).toMatchObject({ ok: true })
  expect(routes()).toEqual([HOME])
})

test('an upload that is refused leads to the sign-in page, one that fails says so', async () => {
  const platform = await openApp({ user: 1001 })
  await hasStarted(platform)
  // A failed upload is told by a toast and leaves the user signed in. It lasts for one call, so
  // the second upload meets the missing token.
  fault(platform, { path: '/api/upload', kind: 'fail', times: 1 })
  await uploadFile('/api/upload', 'data:image/png;base64,AAAA')
  expect(toast()).toBe('文件上传失败')
  platform.rows(tokens).length = 0
  await uploadFile('/api/upload', 'data:image/png;base64,AAAA')
  expect([routes(), currentUser()]).toEqual([[HOME, SIGN_IN], undefined])
})

test('under the sharing tenant only a lapse after an accepted call opens the sign-in page', async () => {
  const platform = await openApp({ user: 1001 })
  await hasStarted(platform)
  const lapse = () => {
    platform.rows(tokens).length = 0
    return getRequestShared('/api/config')
  }
  // A token that has not been accepted since the start proves no earlier sign-in, so its refusal
  // merely removes it. After the accepted call below, the same lapse does lead to the sign-in
  // page.
  setStorage('S_AUTH_TOKEN', 'old')
  await lapse()
  expect([routes(), getStorage('S_AUTH_TOKEN')]).toEqual([[HOME], ''])
  expect(await getRequestShared('/api/config')).toMatchObject({ ok: true })
  await lapse()
  expect(routes()).toEqual([HOME, SIGN_IN])
})
