/*
 * Checks who may sign a contract, in which order the sides do it, and under which name the
 * signature is kept. A helper posts a signature and returns the platform's message; the tests then
 * read the contract through the API or straight from the table. The last test is about which
 * papers are shown to whom.
 */
import { expect, test } from 'vitest'
import { orders } from '@server/tables/order/orders'
import { contracts } from '@server/tables/store/contracts'
import { uploads } from '@server/tables/uploads'
import type { Certification, Contract } from '@/records/contract'
import { ask } from './client'

const STORE = { bindId: 12, bindType: 1001 }
const SIGNER = 'http://127.0.0.1/static/upload/5.png'

/** Somebody signs; answers what the platform says to it. */
async function sign(person: number, data: object, { platform, headers } = ask(person)) {
  // `person` matters only when no client is passed: it picks the one made by default. With a
  // client given, that client signs, whatever the first argument says. The upload row gives the
  // address in `SIGNER` a picture on record.
  platform.rows(uploads).push({ id: 5, type: 'image/png', content: '' })
  const response = await platform.fetch(
    new Request('http://127.0.0.1/api/v3/morvane/contract', {
      method: 'POST',
      headers: { ...headers, 'content-type': 'application/json' },
      body: JSON.stringify({ ...STORE, code: 'HT230012', type: '2', signer: SIGNER, ...data }),
    }),
  )
  return (await response.json()).msg as string
}

// Each case changes one thing about the last one, the call that succeeds: the person, the side
// given by `type`, the contract, or the drawn signature.
test.each([
  ['a stranger', 1001, {}, '您没有管理该商家的权限'],
  ['the merchant in the name of the platform', 1002, { type: 1 }, '您不能签署该合同'],
  ['the merchant of another store', 1002, { code: 'HT230013' }, '您不能签署该合同'],
  ['the merchant without a drawn name', 1002, { signer: '' }, '请先签名'],
  ['the merchant', 1002, {}, 'success'],
])('%s signs an entry contract: %s', async (_, person, data, said) => {
  expect(await sign(person, data)).toBe(said)
})

test('each side signs in its own certified name, whichever store the call speaks of', async () => {
  const merchant = ask(1002)
  // The refused attempt and the good one run on the same platform, so this also shows that a
  // refusal leaves the contract open for signing.
  expect(await sign(1002, { bindId: 11 }, merchant)).toBe('您不能签署该合同')
  expect(await sign(1002, {}, merchant)).toBe('success')
  const of = (code: string) => merchant.platform.rows(contracts).find((row) => row.code === code)
  expect(of('HT230012')?.second?.by).toBe('周启明')

  const buyer = ask(1001)
  const order = buyer.platform.rows(orders).find(({ chipContract }) => chipContract === 1)!
  const asked = { code: 'xpcg0002', orderId: order.id }
  // The code to sign with is taken from the answer, not from the template code that was asked for.
  const { code } = await buyer.get<Contract>('/api/v3/morvane/contract/order', asked)
  expect(await sign(1001, { code, bindId: 13 }, buyer)).toBe('success')
  const signed = buyer.platform.rows(contracts).find((row) => row.code === code)
  // The call named store 13, yet the signature bears the buyer's certified name.
  expect(signed?.second?.by).toBe('林小满')
})

test('the buyer of chips signs after their seller, and reads the contract with his order', async () => {
  const buyer = ask(1001)
  const order = buyer.platform.rows(orders).find(({ chipContract }) => chipContract === 1)!
  const path = '/api/v3/morvane/contract/order'
  // A function, since the same contract is read before and after signing: `toType` is 1 at first
  // and 2 once the buyer has signed.
  const read = () => buyer.get<Contract>(path, { code: 'xpcg0002', orderId: order.id })
  const { code, toType, uri } = await read()
  expect(toType).toBe(1)
  // Type 1 is the seller's side, so the buyer is refused there and accepted with type 2.
  expect(await sign(1001, { code, type: 1 }, buyer)).toBe('您不能签署该合同')
  expect(await sign(1001, { code, type: 2 }, buyer)).toBe('success')
  expect((await read()).toType).toBe(2)
  const file = await buyer.platform.fetch(new Request(uri!))
  expect((await file.text()).startsWith('%PDF-')).toBe(true)
  // `read` is used here because the refusal is in `msg`, which `get` would drop.
  expect((await ask(1002).read(path, { orderId: order.id })).msg).toBe('订单不存在')
})

test('everybody sees a licence, the papers of people only who acts for their store', async () => {
  const of = (person?: number) => ask(person).get<Certification>('/api/v3/morvane/authorize', STORE)
  // Two separate platforms, one asked by a visitor and one by the store's merchant. Both see the
  // company, only the second the person.
  const [open, own] = [await of(), await of(1002)]
  expect(open.company?.creditCode).toBe('91330106MA2H0012X2')
  expect([open.user, own.user?.name]).toEqual([undefined, '周启明'])
})
