import { expect, test, vi } from 'vitest'
import { count, listOf, mobile, money, oneOf, readFields, text } from '@server/fields'
import { people, tokens } from '@server/people'
import { ask } from './client'

/** Each goes into every field at once. */
const values = [null, '', 'x', -1, 1e99, true, {}, [null], [{}], '[null]', '{', '[{"a":1}]']
const fields =
  'id ids type code page limit text title name mobile orderId productId skuId quantity merchantId bindType bindId money state list data body jsonStr start end lat lng'.split(
    ' ',
  )
const bodies = [
  'null',
  '[]',
  '{',
  ...values.map((value) =>
    JSON.stringify(Object.fromEntries(fields.map((field) => [field, value]))),
  ),
]

test('no path falls over, whatever it is sent, and what it keeps harms no other', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  const { platform } = ask()
  platform.rows(tokens).push({ token: 'business', uid: 1005, business: true })
  const fallen = new Set<string>()
  for (const name of platform.servedNames) {
    const [method = '', path = ''] = name.split(' ')
    if (path === '/backstage') continue
    for (const body of bodies) {
      const isRead = method === 'GET'
      const query = isRead ? new URLSearchParams({ id: body, type: body, page: body }) : ''
      const { status } = await platform.fetch(
        new Request(`http://127.0.0.1${path}?${query}`, {
          method,
          headers: { authorityToken: 'business', 'content-type': 'application/json' },
          body: isRead ? undefined : body,
        }),
      )
      if (status === 500) fallen.add(`${name} with ${body}: ${log.mock.calls.at(-1)?.[1]}`)
    }
  }
  log.mockRestore()
  expect([...fallen]).toEqual([])
  expect(platform.rows(people).length).toBeGreaterThan(5)
})

const deep = (levels: number) => `{"fileList":${'['.repeat(levels)}${']'.repeat(levels)}}`

test.each([
  ['nested without end', deep(8000), '提交的内容层级过多'],
  ['nested without end, as text', JSON.stringify(deep(8000)), '提交的内容层级过多'],
  ['larger than a megabyte', `"${'x'.repeat(1_100_000)}"`, '提交的内容过大，请删减后再试'],
  ['like others', deep(9), 'success'],
])('what a visitor sends %s leaves the records fit to be saved', async (_, file, said) => {
  const { platform, headers } = ask()
  const response = await platform.fetch(
    new Request('http://127.0.0.1/api/v3/file/multiTerminal', {
      method: 'POST',
      headers: { ...headers, 'content-type': 'application/json' },
      body: `{"fileId":"1","file":${file}}`,
    }),
  )
  const { msg, message } = await response.json()
  expect(msg ?? message).toBe(said)
  expect(() => JSON.stringify(platform.state())).not.toThrow()
})

test.each(['/static/100%.png', '/outside/packaging/%.pdf', '/api/getWeiXinJsApiInfo?url=%'])(
  '%s holds a sign that stands for nothing, and is told so',
  async (address) => {
    const { platform, headers } = ask()
    const response = await platform.fetch(new Request(`http://127.0.0.1${address}`, { headers }))
    expect([response.status, await response.text()]).toEqual([400, '{"message":"地址有误"}'])
  },
)

const form = {
  name: text('请填写姓名', 4),
  tel: mobile(),
  price: money('请填写价格'),
  pieces: count('请填写数量'),
  kind: oneOf([1, 2], '请选择类型'),
  rows: listOf({ id: count('请选择商品') }, '请选择商品'),
}
const good = {
  name: ' 小满 ',
  tel: 13800000001,
  price: '9.9',
  pieces: '3',
  kind: '2',
  rows: '[{"id":"7","x":1}]',
}

test('fields come as their types', () => {
  expect(readFields({ data: { ...good, more: 1 } }, form)).toEqual({
    name: '小满',
    tel: '13800000001',
    price: 990,
    pieces: 3,
    kind: 2,
    rows: [{ id: 7 }],
  })
})

test.each([
  [{ name: ' ' }, '请填写姓名'],
  [{ name: '欧阳小小满' }, '最多输入4个字'],
  [{ name: {} }, '请填写姓名'],
  [{ tel: '1380000000' }, '请填写正确的手机号'],
  [{ price: '-1' }, '请填写价格'],
  [{ price: '1.005' }, '请填写价格'],
  [{ pieces: 1.5 }, '请填写数量'],
  [{ pieces: null }, '请填写数量'],
  [{ kind: 3 }, '请选择类型'],
  [{ rows: '[]' }, '请选择商品'],
  [{ rows: [null] }, '请选择商品'],
])('%j is refused: %s', (wrong, message) => {
  expect(() => readFields({ data: { ...good, ...wrong } }, form)).toThrow(message)
})
