import { same } from '@/rules/loose'
import { formerAccounts } from '../../formerAccounts'
import { people, tokens } from '../../people'
import { area, type Call, type Platform } from '../../platform'
import type { Table } from '../../table'
import { messagingAccounts, pushDevices } from '../../tables/account/accounts'
import { addresses } from '../../tables/account/addresses'
import { companies } from '../../tables/account/companies'
import { pushSwitches } from '../../tables/account/pushSwitches'
import { relatives } from '../../tables/account/relatives'
import { reminders } from '../../tables/activity/offers'
import {
  callOff,
  enlists,
  participants,
  REFUND_ASKED,
  stepsOf,
  type KeptSignUp,
} from '../../tables/course/contests'
import { payCodes } from '../../tables/loyalty/payCodes'
import { cards } from '../../tables/material/cards'
import { memberNotes } from '../../tables/member/members'
import { memberships } from '../../tables/member/memberships'
import { businessMessages } from '../../tables/member/messages'
import { staff } from '../../tables/member/staff'
import { team } from '../../tables/member/team'
import { orders } from '../../tables/order/orders'
import { isOver } from '../../tables/order/orderState'
import { cancel, payments } from '../../tables/order/payments'
import { favourites, footprints } from '../../tables/product/noted'
import { applications, customerNotes } from '../../tables/promotion/distribution'
import { settlementCards, withdrawals } from '../../tables/promotion/withdrawals'
import { certifications } from '../../tables/store/certifications'
import { dropFiles } from '../../tables/uploads'

/** What tells of one person alone goes with him; orders stay with their stores, posts with their readers. */
const owned: Table<{ uid?: number }>[] = [
  tokens,
  formerAccounts,
  messagingAccounts,
  pushDevices,
  pushSwitches,
  addresses,
  relatives,
  companies,
  participants,
  payCodes,
  memberNotes,
  memberships,
  customerNotes,
  applications,
  favourites,
  footprints,
  reminders,
  businessMessages,
  team,
]
for (const table of owned) table.ownerOf = ({ uid }) => uid
cards.ownerOf = ({ userId }) => userId
staff.ownerOf = ({ id }) => id
certifications.ownerOf = ({ bindType, bindId }) => same(bindType, 1000) && Number(bindId)

/** Takes rows out, and answers them. */
function without<T>(rows: T[], isGone: (row: T) => boolean): T[] {
  const gone = rows.filter(isGone)
  if (gone.length) rows.splice(0, rows.length, ...rows.filter((row) => !gone.includes(row)))
  return gone
}

/** Signing out ends the token that was sent, and what was given to it. */
function endToken({ rows, request }: Call) {
  const sent = request.headers.get('authorityToken')
  const ended = rows(tokens).find(({ token }) => token === sent)
  without(rows(pushDevices), ({ equipmentCode }) => equipmentCode === ended?.equipmentCode)
  without(rows(tokens), ({ token, by }) => token === sent || by === sent)
}

/** A bank card is needed until what its owner has asked for is paid out; so is a sign-up that he has called off. */
function dropSettled(platform: Platform) {
  const { rows } = platform
  const isHere = (uid: number) => rows(people).some(({ id }) => id === uid)
  const isAwaited = (uid: number) =>
    rows(withdrawals).some((row) => row.uid === uid && row.state === 1)
  dropFiles(platform, [
    ...without(rows(settlementCards), ({ uid }) => !isHere(uid) && !isAwaited(uid)),
    ...without(
      rows(enlists),
      ({ uid, refundState }) => !isHere(uid) && refundState !== REFUND_ASKED,
    ),
  ])
}

const isUnderReview = ({ enlistState }: KeptSignUp) => enlistState === 1

export default area(({ post, platform }) => {
  post('/api/logout', (call) => call.visitor && endToken(call))

  /** Closing an account frees its phone, and his places at events that he could still call off. */
  post('/api/cancellation', ({ rows, user, own }) => {
    for (const signUp of own(enlists))
      if (isUnderReview(signUp) || stepsOf(platform, signUp).mayCancel)
        callOff(signUp, '账号已注销')
    const drop = <T>(table: Table<T>) =>
      without(rows(table), (row) => table.ownerOf?.(row) === user.id)
    const gone = [
      ...owned.flatMap(drop),
      ...drop(cards),
      ...drop(certifications),
      ...drop(staff),
      ...without(rows(people), ({ id }) => id === user.id),
    ]
    dropFiles(platform, gone)
    // Nobody gets his share of what is still open: it stays with the store.
    for (const order of rows(orders))
      if (!isOver(order, platform))
        order.earners = order.earners?.filter(({ uid }) => uid !== user.id)
    for (const payment of rows(payments)) if (payment.uid === user.id) cancel(payment)
    dropSettled(platform)
  })
  platform.chores.push(dropSettled)
})
