/*
 * Posts two opposite decisions on one withdrawal to the backstage form, while a twin request of
 * the same person and amount waits beside it.
 */
import { expect, test } from 'vitest'
import { withdrawals } from '@server/tables/promotion/withdrawals'
import { withdraw } from '@server/steps/promotion/withdrawals'
import { ask } from './client'

test('of two people who decide the same request the second one reads so, and no other one is decided', async () => {
  const { platform } = ask()
  // Another one of the same person and amount.
  withdraw(platform, { uid: 1002, storeId: 12 }, 120, { able: 1000_00, least: 1 })
  const waiting = () => platform.rows(withdrawals).filter(({ state }) => state === 1)
  // These are the table's own rows, not copies, so their states can be read again after the
  // decisions.
  const [first, second] = waiting()
  const page = await (await platform.fetch(new Request('http://a/backstage'))).text()
  const role = platform.roles.findIndex(({ title }) => title === '提现打款')
  // The label is taken from the page once, before either decision, as with two people who both
  // have the old page open.
  const [row = ''] = page.match(/(?<=name="row" value=")[^"]*提现[^"]*/) ?? []
  const decide = async (step: string) => {
    const body = new URLSearchParams({ role: String(role), row, step })
    const answer = await platform.fetch(new Request('http://a/backstage', { method: 'POST', body }))
    const next = new Request(new URL(answer.headers.get('location')!, 'http://a'))
    // A decision answers with a redirect, which is followed by hand; the alert is on the page
    // behind it, and undefined means there was none.
    return (await (await platform.fetch(next)).text()).match(/(?<=role="alert">)[^<]*/)?.[0]
  }
  expect(await decide('打款')).toBeUndefined()
  expect(await decide('拒绝')).toBe(`“${row}”已有变化，没有执行“拒绝”`)
  expect([first!.state, second!.state]).toEqual([2, 1])
})
