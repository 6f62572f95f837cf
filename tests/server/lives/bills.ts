/*
 * Plays a customer who signs up for events and buys levels, while a manager and an organiser act
 * beside her. Buying only opens a cashier page; payLate later picks any payment there is and pays
 * it, so that levels and places may have changed in between. The function that `watch` returns
 * compares the platform with what it saw the time before and names whatever breaks a rule.
 */
import { isMember } from '@/rules/member/member'
import { contests, enlists, isLiving, lookUps } from '@server/tables/course/contests'
import { memberships } from '@server/tables/member/memberships'
import { strategies } from '@server/tables/member/strategies'
import { payments } from '@server/tables/order/payments'
import type { Kind, World } from './world'

const LIN = 1001
const MANAGER = 1005

/**
 * Only sign-ups with an id above 100000 are watched and called off here, which leaves those with
 * lower ids alone.
 */
const signUps = ({ platform }: World) => platform.rows(enlists).filter(({ id }) => id > 100_000)

/** Opens the cashier page; whether anybody pays there, and when, is another matter. */
async function toPay({ post }: World, id: unknown) {
  // A purchase that was refused has no id, and then no page is opened. The note is the text
  // 'undefined' or 'null' in that case.
  if (id) await post('/api/order/weixin/pay', { id, balance: 0 })
  return String(id)
}

async function signUp(world: World) {
  const { platform, one, post } = world
  const { id: matchId, prices } = one(platform.rows(contests))!
  const answers = { name: '林小满', phone: '13800000001', sex: '2', size: 'M' }
  const fields = Object.entries(answers).map(([code, value]) => ({ code, title: code, value }))
  const asked = { matchId, id: one(prices)!.id, params: JSON.stringify([fields]) }
  const enlistId = await post('/api/v3/enlist/create', asked)
  // Without an enlistId the second call is not sent, and toPay gets the empty value.
  return toPay(world, enlistId && (await post('/api/v3/enlist/launchCrowd', { enlistId })))
}

async function buyLevel(world: World) {
  const { platform, one, post } = world
  const strategyId = one(platform.rows(strategies))!.id
  const made = await post<{ id: number }>('/api/levelStrategy/buyNowStrategy', { strategyId })
  return toPay(world, made?.id)
}

/** Any cashier page that was ever opened may still be open somewhere. */
async function payLate({ platform, one, post }: World) {
  // Payments that are already paid can be drawn too. While there is none, the message still goes
  // out, with `prepay_id=undefined`.
  const bill = one(platform.rows(payments))
  const known = { package: `prepay_id=${bill?.id}`, paySign: bill?.key }
  await post('/outside/messaging/pay', known)
  return bill && `${bill.kind} ${bill.target}`
}

async function getLevel({ platform, one, as, post }: World) {
  const strategyId = one(platform.rows(strategies))!.id
  // The change of level is the manager's deed. The user has to be set back afterwards, or the
  // deeds that follow would be done in the manager's name.
  as(MANAGER)
  await post('/api/levelStrategy/manualChangeLevel', { userId: LIN, strategyId })
  as(LIN)
  return strategyId
}

async function callOff(world: World) {
  const id = world.one(signUps(world))?.id
  await world.post('/api/v3/enlist/cancel', { id, cancelReason: '没空' })
  return id
}

async function comeToTheDoor({ platform, one, get }: World) {
  const { id: matchId } = one(platform.rows(contests))!
  await get('/api/v3/enlist/select', { matchId, mobile: '13800000001' })
  return matchId
}

async function checkIn({ platform, one, post }: World) {
  const id = one(platform.rows(lookUps))?.personId
  const enlistInfos = JSON.stringify([{ code: 'sex', title: '性别', value: '2' }])
  await post('/api/v3/enlist/sign/v2', { id, enlistInfos })
  return id
}

/** Levels and events of 林小满, whose cashier pages stay open for long. */
export const bills: Kind = {
  deeds: {
    signUp: [4, signUp],
    buyLevel: [3, buyLevel],
    payLate: [8, payLate],
    getLevel: [1, getLevel],
    callOff: [2, callOff],
    comeToTheDoor: [3, comeToTheDoor],
    checkIn: [3, checkIn],
    byTheOrganiser: [2, ({ press }) => press(/活动报名/, () => true)],
    timePasses: [1, ({ wait, upTo }) => wait(upTo(12) / 6)],
  },

  watch(world) {
    const { platform } = world
    // Without a membership that holds at this moment the grade is 0, so one that runs out lowers
    // the grade as well.
    const gradeNow = () => {
      const held = platform.rows(memberships).find(({ uid }) => uid === LIN)
      return isMember(held, platform.now()) ? Number(held!.levelGrade) : 0
    }
    let grade = 0
    let paid = 0
    return () => {
      const before = { grade, paid }
      grade = gradeNow()
      const all = platform.rows(payments).filter(({ state }) => state === 'paid')
      paid = all.length
      const paidFor = (id?: number) => all.filter(({ target }) => target === id).length
      // An entry that is falsy keeps its rule, and a text names what broke it. A grade that falls
      // from 2 to 1 while the paid count rises from 3 to 4 gives 'level 2 became 1'; a fall
      // without a new payment is no fault. Money for a sign-up needs a settled place, or a settled
      // sign-up with a refundState.
      return {
        'Nobody pays for a lower level than he has': [
          paid > before.paid && grade < before.grade && `level ${before.grade} became ${grade}`,
        ],
        'Only who has a place is let in': signUps(world).map(
          (each) =>
            each.people.some(({ isIn }) => isIn) &&
            !(each.isSettled && isLiving(each)) &&
            `sign-up ${each.id}`,
        ),
        'Who has paid has a place, or his money is on its way back': signUps(world).map(
          (each) =>
            paidFor(each.orderId) > 0 &&
            !(each.isSettled && (isLiving(each) || each.refundState)) &&
            `sign-up ${each.id}`,
        ),
      }
    }
  },
}
