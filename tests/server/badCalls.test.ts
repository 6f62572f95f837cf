/*
 * Sends the server values of the wrong type, size or nesting and checks that it refuses or absorbs
 * them without failing and without keeping what would spoil its records. The broad test first
 * learns a good call for each path, then spoils one field at a time, and finally reads everything
 * with the spoiled records in place. Smaller tests pin single limits and messages, and the last
 * ones exercise the field readers directly.
 */
import { expect, test } from 'vitest'
import { count, listOf, mobile, money, oneOf, readFields, text } from '@server/fields'
import { occupations } from '@server/tables/store/occupations'
import { ask } from './client'
import { prober } from './prober'

/** In place of what a field is meant to hold. */
const wrong = [
  undefined,
  null,
  7,
  'x'.repeat(3000),
  { a: 1 },
  [null],
  'valueOf',
  [{ id: {}, list: 7, title: 7 }],
  '[null]',
]
const OCCUPATION = '/api/v3/morvane/merchant/occupation'
const CUSTOMER = 1001
const KEEPER = 1002
const MANAGER = 1005
/** What phones report goes through a gateway. */
const report = { uri: '/api/behavior/save', code: 'sys.behavior.service' }
/**
 * A complete report of a visit; the test below replaces one of its fields at a time, so that each
 * wrong value meets otherwise good neighbours.
 */
const visit = {
  uid: CUSTOMER,
  behaviorType: 4,
  type: 1,
  bindId: 2001,
  code: 'a visit',
  parentCode: 'a share',
  shareUid: MANAGER,
  typeName: '商品',
  content: '浏览了商品',
  params: '[]',
  pageUri: 'product/detail/detail',
  readTime: 7,
  play: { payDuration: 7, duration: 9 },
  startTime: '2030-01-01 10:00:00',
}
/** Nobody comes back from these. */
const ENDS = ['POST /api/logout', 'POST /api/cancellation', 'POST /backstage']

test('no path falls over a field of the wrong kind, nor over what others keep of one', async () => {
  const { platform, learn, send, undo, falls } = prober()
  // Paths that end the account or the sign-in are left out, since the calls after them need both.
  const names = platform.servedNames.filter((name) => !ENDS.includes(name))
  const accepted: Parameters<typeof send>[] = []
  for (const name of names.filter((name) => !name.startsWith('GET'))) {
    let good = await learn(name, MANAGER)
    // What the manager cannot get through is tried again as the customer, and `good.person` is
    // then used for the spoiled calls. If neither succeeds, the customer's attempt still supplies
    // the fields.
    if (!good.isDone) good = await learn(name, CUSTOMER)
    for (const field of good.fields)
      for (const value of wrong) {
        // The other fields keep their good values, so a call is not turned down early because of a
        // second mistake.
        const call = [name, good.person, { ...good.values, [field]: value }] as const
        const answer = await send(...call)
        if (!answer.isDone) continue
        // Accepted calls are noted for a second round and undone at once, so that one spoiled
        // record does not influence the next probe.
        accepted.push([...call])
        undo(answer)
      }
  }
  // A table that hardly anything gets through sees nothing.
  expect(accepted.length).toBeGreaterThan(800)
  // To learn how a path is asked undoes what others have kept.
  const asked = []
  for (const name of names.filter((name) => name.startsWith('GET')))
    asked.push(await learn(name, MANAGER))
  // This time nothing is undone: the wrong values pile up in the records, and the reads below have
  // to cope with all of them together.
  for (const call of accepted) await send(...call)
  for (const field of Object.keys(visit))
    for (const value of [...wrong, { toString: 1 }]) {
      // The extra value `{ toString: 1 }` cannot be turned into text: JavaScript finds no callable
      // `toString` and throws a TypeError.
      const body = { ...visit, [field]: value }
      await send('POST /api/v3/application/public', CUSTOMER, { ...report, body })
    }
  for (const { name, values, fields } of asked) {
    // The same read is made as three people, because what a path looks up can depend on who asks.
    for (const person of [CUSTOMER, KEEPER, MANAGER]) await send(name, person, values)
    // Names that every record of the language has, though nobody wrote them.
    for (const field of fields)
      for (const value of ['valueOf', '__proto__'])
        await send(name, MANAGER, { ...values, [field]: value })
  }
  // As a plain object, a failing comparison prints which calls fell instead of just a count.
  expect(Object.fromEntries(falls)).toEqual({})
})

test('a title that is a number is read as text, so that the factory can look for it', async () => {
  const { platform, send } = ask(1001)
  const application = { logo: 'http://127.0.0.1/static/logo/1.png', title: 7, parentCode: 'HM0013' }
  // The nested address makes `send` choose JSON, and only so does 7 arrive as a number; a form
  // would already carry it as text.
  expect((await send(OCCUPATION, { ...application, address: { address: 1 } })).msg).toBe('success')
  expect(platform.rows(occupations).at(-1)).toMatchObject({ title: '7', address: { address: '1' } })
})

test('a list is no id, so that no long one is read for each record', async () => {
  const { send } = ask(CUSTOMER)
  // `String([5001])` is "5001", so a comparison by text would find the order for the list as well.
  const partsOf = async (id: unknown) => (await send('/api/order/deliverExtend', { id })).msg
  expect([await partsOf(5001), await partsOf([5001])]).toEqual(['success', '订单不存在'])
})

/**
 * `deep(2)` gives `{"fileList":[[]]}`. The text is built by repetition, since `JSON.stringify`
 * would itself overflow the stack on thousands of levels.
 */
const deep = (levels: number) => `{"fileList":${'['.repeat(levels)}${']'.repeat(levels)}}`

// The second case wraps the nested JSON in a string, so the limit has to hold for text that is
// parsed later, too. Nine levels still pass, which keeps the limit from hitting ordinary uploads.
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
  // An answer carries its text either in `msg` or in `message`, so whichever is there gets
  // compared.
  expect(msg ?? message).toBe(said)
  expect(() => JSON.stringify(platform.state())).not.toThrow()
})

const long = 'x'.repeat(20_000)

// The long text is tried as a value and, for `/api/recordShare`, as a field name. That is why the
// whole state is searched as text afterwards instead of single columns.
test.each([
  ['/api/v3/application/public', { ...report, body: { behaviorType: 5, bindId: long } }],
  ['/api/browse', { type: long }],
  ['/api/recordShare', { [long]: 1 }],
  ['/api/v3/save', { behavior: 4, pid: long }],
  ['/api/v3/save', { behavior: 4, callId: long }],
])('%s keeps no long text that a visitor reports', async (path, sent) => {
  const { platform, send } = ask()
  expect((await send(path, sent)).code).toBe(500)
  expect(JSON.stringify(platform.state())).not.toContain(long)
})

// In these addresses the percent sign is not followed by two hex digits, and `decodeURIComponent`
// throws a URIError on that. It has to end in a 400, not in a failure of the server.
test.each(['/static/100%.png', '/outside/packaging/%.pdf', '/api/getWeiXinJsApiInfo?url=%'])(
  '%s holds a sign that stands for nothing, and is told so',
  async (address) => {
    const { platform, headers } = ask()
    const response = await platform.fetch(new Request(`http://127.0.0.1${address}`, { headers }))
    expect([response.status, await response.text()]).toEqual([400, '{"message":"地址有误"}'])
  },
)

test('nobody fills the feed with the name of a place', async () => {
  const { send } = ask(1001)
  // 101 characters, one more than the message allows.
  const post = { content: '茶', poiName: '山'.repeat(101) }
  expect((await send('/api/v3/moments/save', post)).msg).toBe('最多输入100个字')
})

test('no picture writes out what its address says', async () => {
  const { platform } = ask()
  // `constructor` is a name that plain objects inherit, so a bare lookup by folder could find
  // something there. The tag behind it must not come back in the picture.
  const address = `/static/constructor/${encodeURIComponent('<svg onload="alert(1)">')}`
  const response = await platform.fetch(new Request(`http://127.0.0.1${address}`))
  expect(await response.text()).not.toContain('alert')
})

/**
 * Each reader carries the message it refuses with, and `readFields` returns an object of the same
 * shape with converted values.
 */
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
  // Money comes out in hundredths, so '9.9' turns into 990. The name is trimmed, the phone number
  // becomes text, and `more` and `x`, which the form does not list, are dropped.
  expect(readFields({ data: { ...good, more: 1 } }, form)).toEqual({
    name: '小满',
    tel: '13800000001',
    price: 990,
    pieces: 3,
    kind: 2,
    rows: [{ id: 7 }],
  })
})

// Each case spoils one field of `good`, which passes as it is. '1.005' fails for its third decimal
// and the long name for its fifth character. The last list has 500 + 1 empty rows and is refused
// for its length, not for the missing ids, so the length is checked before the rows.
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
  [{ rows: `[${'{},'.repeat(500)}{}]` }, '最多提交500项'],
])('%j is refused: %s', (wrong, message) => {
  expect(() => readFields({ data: { ...good, ...wrong } }, form)).toThrow(message)
})
