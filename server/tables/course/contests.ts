/*
 * Builds contests, sign-ups and participants from demo data, and holds the rules that a sign-up
 * goes through until its contest is over. A payment finds its sign-up by `orderId`, asks `stepsOf`
 * whether it can still be paid, and ends in `settle`, which passes it on as approved or as waiting
 * for approval. What depends on the clock isn't stored: `stepsOf` and `stateOf` work it out on
 * each call. They compare times as text, so `dateText` has to give texts that sort in the order of
 * time.
 */
import type {
  Contest,
  ContestCategory,
  ContestPrice,
  Participant,
  PersonField,
} from '@/records/contest'
import { alignedTo, CANCELLED, columnsOf, valueOf } from '@/rules/course/contests'
import { cents, yuan } from '@/rules/money'
import { contestRows, type ContestRow } from '../../demo/course/contests'
import { people } from '../../people'
import { dateText, type Platform } from '../../platform'
import { OUTSIDE, refuse, table } from '../../table'
import { payable } from '../order/payments'

/**
 * `state` isn't kept, since it changes with the clock; `stateOf` works it out from the four times
 * below.
 */
export interface KeptContest extends Omit<Contest, 'state' | 'isEnlist' | 'browse'> {
  categoryId: number
  /** Between these two a customer can sign up. */
  enlistStartTime: string
  enlistEndTime: string
  startTime: string
  endTime: string
  address: string
  lat?: number
  lng?: number
  isAutoConfirm: number
  /** JSON text: what is asked of everybody who takes part. */
  params: string
  prices: ContestPrice[]
}

/**
 * Ids follow the position, 8191 for the first title to 8194 for the last, so a title put in
 * between renumbers those after it.
 */
export const contestCategories = table<ContestCategory>('contestCategories', () =>
  ['茶会雅集', '手作体验', '户外出行', '挑战比赛'].map((title, index) => ({
    id: 8191 + index,
    title,
  })),
)

const DAY = 86_400_000
const HOUR = 3_600_000

/**
 * `required` comes as a number, a boolean or text, so whoever reads it can't compare it with one
 * type alone.
 */
const questions: Record<string, PersonField> = {
  name: { title: '姓名', code: 'name', required: 1 },
  phone: { title: '手机号', code: 'phone', required: true },
  cardNo: { title: '身份证号', code: 'cardNo', required: '1' },
  sex: { title: '性别', code: 'sex', required: 0 },
  size: { title: 'T恤尺码', code: 'size', required: 1 },
}

export const contests = table<KeptContest>(
  'contests',
  ({ now }) => {
    // `setHours` returns the milliseconds of local midnight, so the times of a contest don't
    // depend on the hour at which the rows are built.
    const today = new Date(now()).setHours(0, 0, 0, 0)
    // Hours past 24 run into the next day: `at(2, 25)` is 1:00 three days from today. Negative
    // days lie in the past.
    const at = (days: number, hour = 0) => dateText(today + days * DAY + hour * HOUR)
    const held = (row: ContestRow): KeptContest => {
      const { id, categoryId, title, brief, pic, address, days, hour, lasts = 3, asks = [] } = row
      // The position makes the price id: contest 8101 has 81010, 81011 and so on. An eleventh
      // entry would get 81020, the first price of contest 8102. At least one entry is needed, as
      // the first gives the contest its own `money` and `vipMoney`.
      const prices = row.entries.map(
        ([name, personCount, money, vipMoney, marketMoney], index) => ({
          id: id * 10 + index,
          title: name,
          personCount,
          money,
          vipMoney,
          marketMoney,
        }),
      )
      // With `days` 5, `hour` 14 and the usual 3 hours, the contest runs from 14:00 to 17:00 in
      // five days. Sign-up opened 16 days ago and closes at midnight as day 4 begins, or at 17:00
      // on day 5 if it is open to the end.
      const endTime = at(days, hour + lasts)
      return {
        id,
        categoryId,
        title,
        brief,
        address,
        pic: `${OUTSIDE}/static/article/${pic}.png`,
        lat: row.place?.[0],
        lng: row.place?.[1],
        money: prices[0]!.money,
        vipMoney: prices[0]!.vipMoney,
        enlistStartTime: at(days - 21),
        enlistEndTime: row.isOpenToTheEnd ? endTime : at(days - 1),
        startTime: at(days, hour),
        endTime,
        isAutoConfirm: row.isReviewed ? 0 : 1,
        params: JSON.stringify({
          columnList: ['name', 'phone', ...asks].map((code) => questions[code]),
        }),
        prices,
      }
    }
    return contestRows.map(held)
  },
  { daily: true },
)

/** Somebody who takes part, with what he has answered. */
export interface Named {
  id: number
  phone: string
  fields: PersonField[]
  /** He has checked in. */
  isIn?: boolean
}

/** Its money is to be paid back by the organiser. */
export const REFUND_ASKED = 39

export interface KeptSignUp {
  id: number
  uid: number
  matchId: number
  priceId: number
  personCount: number
  /** In cents, for all of them. */
  money: number
  people: Named[]
  enlistTime: string
  /** 1 to be approved, 2 approved, 3 refused, 10 cancelled. */
  enlistState: number
  /** Paid, or known to be free. */
  isSettled: boolean
  /**
   * The payment handler finds the sign-up by this.
   */
  orderId?: number
  /** `REFUND_ASKED`, then 43 once it is paid back. */
  refundState?: number
  reason?: string
  cancelReason?: string
}

/**
 * Each code has to be a key of `questions`; any other would leave an answer with a value but no
 * title or code.
 */
const answers = (values: Record<string, string>): PersonField[] =>
  Object.entries(values).map(([code, value]) => ({ ...questions[code]!, value }))

export const enlists = table<KeptSignUp>(
  'enlists',
  (platform) =>
    [
      { id: 8201, uid: 1001, matchId: 8102 },
      { id: 8202, uid: 1003, matchId: 8101 },
    ].map(({ id, uid, matchId }) => {
      // The contest and the person have to be among the rows already, as nothing here checks for a
      // missing one.
      const contest = platform.rows(contests).find((each) => each.id === matchId)!
      const { realName = '', mobile = '' } = platform.rows(people).find((each) => each.id === uid)!
      const [price] = contest.prices
      return {
        id,
        uid,
        matchId,
        priceId: price!.id,
        personCount: Number(price!.personCount),
        money: cents(price!.vipMoney),
        people: [
          { id: id * 10, phone: mobile, fields: answers({ name: realName, phone: mobile }) },
        ],
        enlistTime: platform.daysAgo(1.2),
        enlistState: 2,
        isSettled: true,
      }
    }),
  { stays: true },
)

export interface KeptParticipant extends Participant {
  uid: number
  realName: string
  mobile: string
}
/**
 * Name and mobile stand twice, as plain fields and within the JSON text of `params`, so a change
 * has to reach both.
 */
export const participants = table<KeptParticipant>(
  'participants',
  () =>
    [
      { id: 8251, uid: 1001, realName: '林小满', mobile: '13800000001' },
      { id: 8252, uid: 1001, realName: '周素琴', mobile: '13900000051' },
      { id: 8253, uid: 1003, realName: '苏雨晴', mobile: '13800000003' },
    ].map((row) => ({
      ...row,
      params: JSON.stringify(answers({ name: row.realName, phone: row.mobile })),
    })),
  { ownerOf: ({ uid }) => uid },
)

/** Whom somebody has looked up at the door: only these he can check in. */
export const lookUps = table<{ token: string; personId: number }>('contestLookUps')

/**
 * A missing contest ends in `refuse`, so callers needn't check for undefined.
 */
export const contestOf = ({ rows }: Pick<Platform, 'rows'>, id: number): KeptContest =>
  rows(contests).find((contest) => contest.id === id) ?? refuse('活动不存在或已下架')

/**
 * Those waiting for approval count as living, just like the approved.
 */
export const isLiving = ({ enlistState }: KeptSignUp): boolean =>
  enlistState !== CANCELLED && enlistState !== 3

/** What can still happen to a sign-up: each step asks here. */
export function stepsOf(platform: Platform, signUp: KeptSignUp) {
  const { isSettled, enlistState, people: all } = signUp
  const { enlistEndTime, startTime, endTime } = contestOf(platform, signUp.matchId)
  const now = dateText(platform.now())
  // Whoever has not paid when the sign-up closes has no place.
  const isHeld = isLiving(signUp) && (isSettled || now < enlistEndTime)
  const isAhead = isHeld && now < endTime
  // Once a sign-up isn't held, every step is closed. While a contest runs, a settled and approved
  // sign-up with one person checked in can't be cancelled any more, but the others can still check
  // in.
  return {
    isHeld,
    mayPay: isHeld && !isSettled,
    mayAdd: isAhead,
    mayCancel: isAhead && !all.some(({ isIn }) => isIn),
    mayCheckIn: isAhead && isSettled && enlistState === 2 && now >= startTime,
  }
}

/** Nobody comes; the organiser pays back what was paid. */
export function callOff(signUp: KeptSignUp, cancelReason: string): void {
  // A free sign-up is settled too, so the amount decides whether there is anything to pay back.
  const isPaid = signUp.isSettled && signUp.money > 0
  const refundState = isPaid ? REFUND_ASKED : undefined
  // An undefined `refundState` is written as well and replaces whatever stood there.
  Object.assign(signUp, { enlistState: CANCELLED, cancelReason, refundState })
}

/** Paid, or free: the organiser has it now. */
export function settle(platform: Platform, signUp: KeptSignUp): void {
  // A second call changes nothing; without this, a sign-up that the organiser has approved since
  // would fall back to 1.
  if (signUp.isSettled) return
  signUp.isSettled = true
  signUp.enlistState = contestOf(platform, signUp.matchId).isAutoConfirm ? 2 : 1
}

payable<KeptSignUp>('order', 'contest', {
  find: ({ rows }, id) => rows(enlists).find(({ orderId }) => orderId === id),
  mayPay: ({ uid }, user) => uid === user.id,
  title: () => '活动报名',
  isOff: (signUp) => !isLiving(signUp),
  lapsed: (signUp, platform) => (stepsOf(platform, signUp).mayPay ? undefined : '报名已截止'),
  // In cents, as the sign-up keeps it; 0 says that nothing is left to pay.
  due: ({ isSettled, money }) => (isSettled ? 0 : money),
  paid: settle,
})

/** Somebody's answers as the contest asks for them. */
export function named(platform: Platform, contest: KeptContest, sent: PersonField[]): Named {
  // The phone is read from the aligned fields, so the contest has to ask for it. Those built above
  // do, since their columns start with name and phone.
  const fields = alignedTo(columnsOf(contest), sent)
  return { id: platform.newId(), phone: valueOf(fields, 'phone'), fields }
}

/** A sign-up as its customer reads it. */
export function signUpRecord(platform: Platform, kept: KeptSignUp) {
  const { uid, priceId, people: all, isSettled, ...signUp } = kept
  const contest = contestOf(platform, kept.matchId)
  const { pic, title, address, startTime, endTime, enlistStartTime, enlistEndTime } = contest
  const { isHeld, mayPay, mayCancel } = stepsOf(platform, kept)
  const money = yuan(kept.money)
  // The order matters: `money` and `enlistState` come after the spread and replace the kept
  // values. The amount turns from cents into yuan, and an unpaid sign-up reads as cancelled once
  // sign-up has closed, though its row stays as it was.
  return {
    ...signUp,
    pic,
    title,
    address,
    startTime,
    endTime,
    enlistStartTime,
    enlistEndTime,
    money,
    actualMoney: money,
    state: stateOf(contest, dateText(platform.now())),
    enlistState: isLiving(kept) && !isHeld ? CANCELLED : kept.enlistState,
    payState: mayPay ? 1 : 0,
    cancel: mayCancel ? 1 : 0,
    enlistExtendDTOS: all.map(({ phone, fields }) => ({ phone, params: JSON.stringify(fields) })),
  }
}

/** 1 sign-up not open yet, 2 open, 3 closed, 4 running, 5 over. */
export function stateOf(contest: KeptContest, now: string): number {
  // The end is tested first, so the later lines deal only with contests that aren't over. Where
  // sign-up is open to the end, `enlistEndTime` equals `endTime`, and the contest goes from 2
  // straight to 5, without 3 or 4.
  const { enlistStartTime, enlistEndTime, startTime, endTime } = contest
  if (now >= endTime) return 5
  if (now < enlistStartTime) return 1
  if (now < enlistEndTime) return 2
  return now < startTime ? 3 : 4
}
