/*
 * Lets customers join prize draws, lists who has joined and records where a prize goes. Joining
 * creates a row, and prizeOf leads from that row to its prize. The records tell a prize just when
 * isDrawn holds for the draw, so the lists ask that first. The grid is a draw of its own kind
 * here: it plays the first row of the draws table.
 */
import type { DrawGuest, OwnDraw } from '@/records/draw'
import { isOn } from '@/rules/loose'
import { NO_PRIZE } from '@/rules/loyalty/draws'
import { personOf } from '../../people'
import { area, type Call } from '../../platform'
import { refuse } from '../../table'
import { addresses } from '../../tables/account/addresses'
import {
  drawOf,
  draws,
  handOutCoupons,
  isDrawn,
  join,
  joins,
  prizeOf,
  prizes,
  type KeptJoin,
} from '../../tables/loyalty/draws'

/**
 * Not winning is a prize too, of type NO_PRIZE, so a row's having a prize says nothing yet. The
 * list of guests asks this after it knows that the draw is open.
 */
const isWon = (call: Call, row: KeptJoin) => prizeOf(call, row).type !== NO_PRIZE

/** Until it is drawn a record tells neither its prize nor whether one is sent. */
function ownRecord(call: Call, row: KeptJoin): OwnDraw {
  const { id, createDate, addressId, isRedeemed } = row
  const draw = call.rows(draws).find((each) => each.id === row.drawId)!
  // isDraw is 0 before the drawing, 1 after it and 2 once the prize is redeemed. Returning here
  // keeps type and title out of the answer.
  if (!isDrawn(call.platform, draw)) return { id, createDate, isDraw: 0 }
  const { type, title, isSend } = prizeOf(call, row)
  // No address may have been chosen yet; userAddress is then undefined. Otherwise just two of its
  // fields are copied.
  const address = call.rows(addresses).find((each) => each.id === addressId)
  return {
    id,
    createDate,
    isDraw: isRedeemed ? 2 : 1,
    type,
    prizeName: type === NO_PRIZE ? '' : title,
    isSend: isSend ? 1 : 0,
    addressId,
    userAddress: address && { address: address.address, house: address.house },
  }
}

export default area(({ get, post, once, platform }) => {
  platform.chores.push(handOutCoupons)

  const path = '/api/v3/activity/multi'
  // drawOf serves as the handler itself: it gets the call, and what it finds is the answer.
  get(`${path}/luckDrawDetail`, drawOf)
  get(`${path}/luckDrawList`, (call) =>
    call
      .rows(prizes)
      .filter(({ drawId }) => drawId === drawOf(call)?.id)
      .map(({ id, pic, title, type }) => ({ id, pic, title, prizeName: title, type })),
  )

  get(`${path}/luckDrawRecord`, (call) => {
    const draw = drawOf(call)
    // Without a draw this is false, so isDrawn isn't asked about nothing.
    const isOpen = !!draw && isDrawn(platform, draw)
    // Asking for winners before the drawing gives an empty list, since isOpen fails first and
    // isWon isn't reached. Otherwise the list would give the winners away.
    const all = call
      .rows(joins)
      .filter((row) => row.drawId === draw?.id)
      .filter((row) => !isOn(call.data.isWin) || (isOpen && isWon(call, row)))
      .toReversed()
    const list = all.map((row): DrawGuest => {
      const guest = personOf(call, row.uid)
      const prizeName = isOpen ? prizeOf(call, row).title : undefined
      return { uid: row.uid, avatar: guest.avatar, nickName: guest.nickName, prizeName }
    })
    // Without a limit the whole list goes out; the total counts all matching rows either way.
    return { list: call.data.limit ? call.page(list) : list, total: list.length }
  })

  /** Without a draw the grid asks how often its customer may still play. */
  get(`${path}/luckDrawUserRecord`, (call) => {
    const own = call.rows(joins).filter(({ uid }) => uid === call.visitor?.id)
    if (!call.data.luckDrawId) {
      // The same first draw is played by luckDraw below, so the two must go on choosing alike.
      // With a frequency of 3 and one play, 2 are left; Math.max keeps the number from falling
      // below 0 when the frequency is lowered later.
      const draw = call.rows(draws)[0]!
      const played = own.filter(({ drawId }) => drawId === draw.id).length
      return { currentQuantity: call.visitor ? Math.max(0, draw.frequency - played) : 0 }
    }
    const records = own
      .filter(({ drawId }) => drawId === drawOf(call)?.id)
      .toReversed()
      .map((row) => ownRecord(call, row))
    // The test of isDraw is needed as well: an undrawn record has no type, and undefined differs
    // from NO_PRIZE, so it would pass as won.
    return isOn(call.data.isWin)
      ? records.filter(({ isDraw, type }) => isDraw && type !== NO_PRIZE)
      : records
  })

  once(`${path}/joinDraw`, (call) => {
    const draw = drawOf(call) ?? refuse('抽奖不存在')
    // The row is made before isDrawn is asked, since joining may be what completes the draw. If it
    // is still open, the empty object tells the customer nothing about his prize.
    const row = join(platform, draw, call.user.id)
    if (!isDrawn(platform, draw)) return {}
    const { type, title } = prizeOf(call, row)
    return { type, title, prizeName: title }
  })
  once(`${path}/luckDraw`, (call) => ({
    id: join(platform, call.rows(draws)[0]!, call.user.id).prizeId,
  }))

  /** Where a prize is sent to. */
  post(`${path}/luckDrawAddress`, (call) => {
    // The row must match by id and by uid, so somebody else's record counts as not found.
    const row = call
      .rows(joins)
      .find(({ id, uid }) => id === call.number('id') && uid === call.user.id)
    const address = call.own(addresses).find(({ id }) => id === call.number('addressId'))
    if (!row || !prizeOf(call, row).isSend) refuse('该奖品不需要收货地址')
    if (!address) refuse('请选择收货地址')
    // Both refusals above have ended the call if row or address is missing, which the exclamation
    // marks rely on.
    row!.addressId = address!.id
  })
})
