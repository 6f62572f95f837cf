/*
 * Closes accounts and signs people out, then checks what is gone, what stays without a name, and
 * what is kept until money has been paid. Most tests prepare rows directly in the tables, send the
 * cancellation as that person, and look at the tables or at public answers afterwards. A shared
 * helper calls the served GET paths to find those that fail once somebody is missing. Money still
 * owed is settled by playing a backstage step after the cancellation.
 */
import { expect, test, vi } from 'vitest'
import { createPlatform } from '@server/index'
import { tokens } from '@server/people'
import type { Post } from '@/records/post'
import type { Review } from '@/records/review'
import { same } from '@/rules/loose'
import { enlists, participants } from '@server/tables/course/contests'
import { payCodes } from '@server/tables/loyalty/payCodes'
import { cards } from '@server/tables/material/cards'
import { memberNotes } from '@server/tables/member/members'
import { reviews } from '@server/tables/order/reviews'
import { OUTSIDE } from '@server/table'
import { keepUpload } from '@server/tables/uploads'
import { settlementCards, withdrawals } from '@server/tables/promotion/withdrawals'
import { certifications } from '@server/tables/store/certifications'
import { play } from '../support/backstage'
import { ask } from './client'

/** What anybody may read: none of it falls over. */
async function fallen(platform: ReturnType<typeof createPlatform>): Promise<string[]> {
  // The closed account's own token may be gone, so the paths are read with a separate one for the
  // manager.
  platform.rows(tokens).push({ token: 'manager', uid: 1005, business: true })
  // Silences the server's error log and records it at once, so that the reason can be put beside
  // the path that answered 500.
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  const found = []
  for (const name of platform.servedNames.filter((each) => each.startsWith('GET'))) {
    // A served name is the method and the path with a space between, so the second part is the
    // path.
    const path = name.split(' ')[1]!
    const { status } = await platform.fetch(
      new Request(`http://127.0.0.1${path}`, { headers: { authorityToken: 'manager' } }),
    )
    if (status === 500) found.push(`${path}: ${log.mock.calls.at(-1)?.[1]}`)
  }
  log.mockRestore()
  return found
}

test.each([1001, 1002, 1003, 1004])(
  'the others go on when %i has closed his account, also after a restart',
  async (person) => {
    const { platform, send } = ask(person)
    expect((await send('/api/cancellation')).code).toBe(0)
    expect(await fallen(platform)).toEqual([])
    // Cloning the state gives the second platform rows of its own, as a restart from saved data
    // would, instead of objects shared with the first.
    const later = createPlatform({ saved: structuredClone(platform.state()) })
    expect(await fallen(later)).toEqual([])
    expect(later.rows(participants).some(({ uid }) => uid === person)).toBe(false)
  },
)

test('who has closed his account is read on without a name and a badge', async () => {
  const { platform, send, get } = ask(1003)
  const [review] = platform.rows(reviews)
  // The review is made hers before the account closes; otherwise there would be nothing on the
  // product page to take the name from.
  Object.assign(review!, { uid: 1003, nickName: '苏雨晴' })
  await send('/api/cancellation')
  // Puts the client's token back without a person, so that `get` goes on reading as a visitor.
  platform.rows(tokens).push({ token: 'known' })
  const { list } = await get<{ list: Post[] }>('/api/v3/moments/page', { limit: 100 })
  const hers = list.find(({ userDTO }) => same(userDTO?.id, 1003))
  expect(hers?.userDTO).toMatchObject({ nickName: '已注销用户', levelGrade: 0 })
  const asked = { bindId: review!.productId, limit: 100 }
  const said = await get<{ list: Review[] }>('/api/sysScore/getList', asked)
  const own = said.list.find(({ id }) => same(id, review!.id))
  expect([own?.nickName, own?.avatar]).toEqual(['已注销用户', undefined])
})

test('an account takes along what tells of its owner, but for the bank card that money waits for', async () => {
  const { platform, send, get } = ask(1004)
  await get('/api/v3/payment/user/info')
  platform.rows(memberNotes).push({ uid: 1004, remarks: '很会讲价' })
  // A copy of an older withdrawal in state 1, still waiting. It is the reason why the bank card
  // has to outlive the account.
  platform.rows(withdrawals).push({
    ...platform.rows(withdrawals).find(({ uid }) => uid === 1004)!,
    id: 1,
    state: 1,
  })
  await send('/api/cancellation')
  // A row counts as left when the name or the id turns up anywhere in it, whatever the column. The
  // result has one list per table in the order given, so the last one belongs to the bank cards.
  const left = () =>
    JSON.stringify(
      [cards, payCodes, memberNotes, participants, certifications, settlementCards].map((table) =>
        platform.rows<object>(table).filter((row) => /陈立|1004/.test(JSON.stringify(row))),
      ),
    )
  expect(JSON.parse(left())).toMatchObject([[], [], [], [], [], [{ uid: 1004 }]])
  // Once the waiting withdrawal is paid out, nothing needs the card any longer and it has to go as
  // well. The request after it serves only to let the platform answer once more before the look.
  play(platform, '已注销用户 提现', '打款')
  await get('/api/aboutAs')
  expect(JSON.parse(left())).toEqual([[], [], [], [], [], []])
})

test.each([
  ['has called off', 10],
  ['waits to be approved', 1],
  ['has got', 2],
])(
  'who %s a paid place at an event gets his money, though he closes his account',
  async (_, enlistState) => {
    const { platform, send, get } = ask(1001)
    const own = () => platform.rows(enlists).filter(({ uid }) => uid === 1001)
    // `Object.assign` returns the changed row, so this line sets the price, 19.00 in hundredths,
    // and picks the id in one go.
    const [{ id }] = [Object.assign(own()[0]!, { money: 19_00 })]
    // Only calling off goes through the real call; the other states are written straight into the
    // row.
    if (enlistState === 10) await send('/api/v3/enlist/cancel', { id, cancelReason: '没空' })
    else own()[0]!.enlistState = enlistState
    await send('/api/cancellation')
    play(platform, '林小满', '退款')
    await get('/api/aboutAs')
    // The place is removed after the refund, although its owner closed his account before the
    // money went back.
    expect(own()).toEqual([])
  },
)

test('the photos of his papers go with an account; what others see of him stays', async () => {
  const { platform, send } = ask(1001)
  // Both pictures are handed in as papers, but the second is also shown in a review below. That
  // other use is what must save it.
  const [paper, shown] = [
    await keepUpload(platform, 'image/png', [new Uint8Array(9)]),
    await keepUpload(platform, 'image/png', [new Uint8Array(9)]),
  ]
  const address = (id: string) => `${OUTSIDE}/static/upload/${id}.png`
  const papers = { license: address(paper), drugLicense: address(shown) }
  await send('/api/morvaneCompany/submit', { title: '小满茶铺', ...papers })
  platform.rows(reviews)[0]!.buyShow = address(shown)
  await send('/api/cancellation')
  const status = async (id: string) =>
    (await platform.fetch(new Request(`http://127.0.0.1/static/upload/${id}.png`))).status
  expect([await status(paper), await status(shown)]).toEqual([404, 200])
  // Besides the address answering 404, the stored bytes themselves must be gone.
  expect(await platform.files.size(paper)).toBeUndefined()
})

test('signing out ends this sign-in, and what was given to it for a business; no other one', async () => {
  const { platform, send } = ask(1002)
  platform.rows(tokens).push({ token: 'tablet', uid: 1002 })
  await send('/api/v3/switch/account')
  // Three sign-ins: the client's own, the tablet, and the one that switching to the business
  // account added.
  expect(platform.rows(tokens).filter(({ uid }) => uid === 1002)).toHaveLength(3)
  await send('/api/logout')
  // Signing out takes the client's token and the business one that came from it. The tablet
  // belongs to the same person, but was signed in separately and stays.
  expect(platform.rows(tokens).filter(({ uid }) => uid === 1002)).toEqual([
    { token: 'tablet', uid: 1002 },
  ])
})
