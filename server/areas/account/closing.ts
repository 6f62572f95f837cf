import { people, tokens } from '../../people'
import { area, type Call, type Platform } from '../../platform'
import { tables } from '../../table'
import { pushDevices } from '../../tables/account/accounts'
import {
  callOff,
  enlists,
  REFUND_ASKED,
  stepsOf,
  type KeptSignUp,
} from '../../tables/course/contests'
import { orders } from '../../tables/order/orders'
import { isOver } from '../../tables/order/orderState'
import { cancel, payments } from '../../tables/order/payments'
import { settlementCards, withdrawals } from '../../tables/promotion/withdrawals'
import { dropFiles } from '../../tables/uploads'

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
    const gone = [...tables.values()].flatMap((table) =>
      table.ownerOf ? without(rows(table), (row) => table.ownerOf!(row) === user.id) : [],
    )
    dropFiles(platform, [...gone, ...without(rows(people), ({ id }) => id === user.id)])
    // Nobody gets his share of what is still open: it stays with the store.
    for (const order of rows(orders))
      if (!isOver(order, platform))
        order.earners = order.earners?.filter(({ uid }) => uid !== user.id)
    for (const payment of rows(payments)) if (payment.uid === user.id) cancel(payment)
    dropSettled(platform)
  })
  platform.chores.push(dropSettled)
})
