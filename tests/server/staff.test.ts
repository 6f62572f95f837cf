/*
 * Checks what members of staff may do and read, and what becomes of their rights when they are
 * hired, dismissed, merged with another account or gone. `start` opens a client, turns one
 * application into a store and returns `as`, which decides for whom the following requests are
 * sent. The tests send requests through the client, but also read and edit the platform's tables
 * directly, and merge accounts without a request. Rows are live: an edit made to one counts for
 * the calls after it.
 */
import { expect, test } from 'vitest'
import type { Order } from '@/records/order'
import type { User } from '@/records/user'
import { people, tokens } from '@server/people'
import { mergeAccount } from '@server/steps/account/merging'
import { gradeOf } from '@server/steps/promotion/applications'
import { approve } from '@server/steps/store/entry'
import { runsStore, staff } from '@server/tables/member/staff'
import { seatsTaken, team } from '@server/tables/member/team'
import { applications } from '@server/tables/promotion/distribution'
import { occupations } from '@server/tables/store/occupations'
import { ask } from './client'

const SU = 1003
const SHEN = 1005
const EMPLOYEES = 2

/** Whoever may hire; and 苏雨晴, who has a store of her own. */
function start() {
  const client = ask(SHEN)
  const { platform } = client
  const known = platform.rows(tokens).find(({ token }) => token === 'known')!
  known.business = true
  approve(
    platform,
    platform.rows(occupations).find(({ uid }) => uid === SU)!,
  )
  // The token's row is changed in place, so the request headers stay the same while the person
  // behind them becomes another. A switch lasts until the next one.
  return { ...client, as: (uid: number) => Object.assign(known, { uid, business: true }) }
}

test('a merchant who is hired keeps her store and her rights there, also when she leaves again', async () => {
  const { platform, send, get, as } = start()
  const records = () => platform.rows(staff).filter(({ id }) => id === SU)
  const storesOfHers = async () => {
    as(SU)
    const stores = await get<{ merchantTitle: string }[]>('/manage/v3/unified/merchant')
    // The dismissal further down has to be sent by the one who hired her, so the helper switches
    // back after its single request.
    as(SHEN)
    return stores.map(({ merchantTitle }) => merchantTitle)
  }
  // A deep copy is needed: the rows may be changed in place by the hiring, and the comparison at
  // the end would then hold a row against itself.
  const alone = structuredClone(records())
  const form = { realName: '苏雨晴', mobile: '13800000003', code: '1234', userId: SU }
  expect(
    (await send('/manage/user/code/save', { ...form, merchantIds: 11, roleIds: '725' })).msg,
  ).toBe('success')
  expect(await storesOfHers()).toEqual(['晴川手作', 'Morvane云平台旗舰店'])
  // There is one record with both roles joined in its `roleName`, not a second record for the
  // second store.
  expect(records()).toMatchObject([{ roleName: '客服、店长' }])
  expect(records()[0]!.permissions).toEqual(
    expect.arrayContaining(['merchant:page', 'user_mark_permission']),
  )

  // The place exists after the hiring, so it is looked up here; the deletion goes by the id of
  // this place, not by her uid.
  const place = platform.rows(team).find(({ uid }) => uid === SU)!
  await send('/manage/user/delete', { ids: place.id })
  expect(await storesOfHers()).toEqual(['晴川手作'])
  expect(records()).toEqual(alone)
  expect(platform.rows(people).find(({ id }) => id === SU)?.isStaff).toBe(true)
})

test.each([
  ['works in', 1004, false],
  ['runs', 1002, true],
])(
  'whoever has a store by one account and %s another by a newer one does so by both',
  async (_, newer, runs) => {
    const { platform, get, as } = start()
    const person = (id: number) => platform.rows(people).find((each) => each.id === id)!
    person(newer).listMerchant = [{ id: 11, title: 'Morvane云平台旗舰店' }]
    mergeAccount(platform, person(newer), person(SU))
    as(SU)
    // The merged account now lists two stores. Hers is the one whose id is not 11, as 11 came over
    // from the newer account.
    const { id } = person(SU).listMerchant!.find((store) => store.id !== 11)!
    expect(runsStore(platform, SU, id)).toBe(true)
    // Being listed is not the same as running: both cases end with two stores, but 1004 merely
    // works in store 11 and gives false, while 1002 gives true.
    expect(runsStore(platform, SU, 11)).toBe(runs)
    expect(await get('/manage/v3/unified/merchant')).toHaveLength(2)
  },
)

test('of two promoters who are one the higher level stays', () => {
  const { platform } = start()
  const person = (id: number) => platform.rows(people).find((each) => each.id === id)!
  const told = { title: '', phone: '', address: '', isAccepted: true }
  person(SU).isDistriUser = person(1004).isDistriUser = 2
  platform.rows(applications).push({ uid: SU, level: 1, ...told }, { uid: 1004, level: 2, ...told })
  // The account named last is the one that remains. It had level 1 itself and reads 2 afterwards.
  mergeAccount(platform, person(1004), person(SU))
  expect(gradeOf(platform, SU)).toBe(2)
})

test('whoever of the staff closes his account frees his seat', async () => {
  const { platform, send, as } = start()
  const before = seatsTaken(platform, EMPLOYEES)
  as(1004)
  await send('/api/cancellation')
  expect(seatsTaken(platform, EMPLOYEES)).toBe(before - 1)
})

test('who pays somebody reads the real name of staff alone', async () => {
  const { platform, get } = ask()
  // The two names must differ, or a real name handed out as the nickname would go unnoticed.
  const isCustomer = (person: User) => !person.isStaff && person.realName !== person.nickName
  const { id, nickName } = platform.rows(people).find(isCustomer)!
  expect(await get('/api/user/getInfo', { userId: id })).toEqual({ nickName })
  expect(await get('/api/user/getInfo', { userId: 1002 })).toMatchObject({ realName: '周启明' })
})

test('whoever runs no store reads none of its pick-up codes', async () => {
  const { platform, get, as } = start()
  const keeper = platform.rows(staff).find(({ id }) => id === 1002)!
  as(keeper.id)
  const codes = async () => {
    const bought = await get<Order[]>('/api/order/vipList', { uid: SU, limit: 100 })
    return bought.filter(({ code }) => code).length
  }
  expect(await codes()).toBeGreaterThan(0)
  // The right is taken out of the keeper's own row and the same request is sent again, so the
  // missing codes can be due to nothing but that right.
  keeper.permissions = keeper.permissions.filter((right) => right !== 'merchant:page')
  expect(await codes()).toBe(0)
})
