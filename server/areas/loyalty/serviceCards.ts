/*
 * Shows a customer's service cards and lets a card that is on offer pass to somebody else. Each
 * row is a single use, and stateOfUse is asked for its state whenever it is needed. The count, the
 * groups and the page of one purchase start from the same selection, so they agree with each
 * other. A gift keeps the row and changes its owner and code.
 */
import type { CardGroup, CardItem, CardVisit } from '@/records/serviceCard'
import { same } from '@/rules/loose'
import { personOf } from '../../people'
import { area, type Call } from '../../platform'
import { newCode, stateOfUse } from '../../steps/loyalty/serviceCards'
import { redeemUse } from '../../steps/order/deliveries'
import { refuse } from '../../table'
import { cardUses, type CardUse } from '../../tables/loyalty/serviceCards'

function asked(call: Call): CardUse[] {
  // Without a state all of the caller's uses are returned.
  const { state } = call.data
  return call.own(cardUses).filter((use) => !state || same(stateOfUse(call, use), state))
}

/**
 * Finds a use whoever owns it; the callers decide what a stranger may see or do.
 */
const find = ({ rows, number }: Call): CardUse =>
  rows(cardUses).find(({ id }) => id === number('id')) ?? refuse('次卡不存在')

function item(call: Call, use: CardUse): CardItem {
  const state = stateOfUse(call, use)
  const isOwn = use.uid === call.visitor?.id
  // A stranger sees a use just while it is on offer, or when it has a giver, which stays after the
  // gift, so the link still opens then. Otherwise he gets the same message as for an unknown id,
  // which doesn't tell him that the card exists.
  if (!isOwn && state !== 4 && use.giver === undefined) refuse('次卡不存在')
  const { id, uid, code, expireTime, useTime, writeMerchant, useUser, giver } = use
  const { merchantName, pic, title, specs, money } = use
  // The code goes to the owner alone. For others the spread receives false, which adds no fields,
  // so they don't learn when or where it was used either.
  return {
    id,
    state,
    code: isOwn ? code : undefined,
    expireTime,
    exspireTime: expireTime,
    ...(isOwn && { useTime, writeMerchant, useUser }),
    giveUser: giver,
    uid,
    showProduct: { merchantName, pic, title, specs, money, quantity: 1 },
  }
}

export default area(({ get, once, platform }) => {
  get('/api/v3/secondary/card/count', (call) => (call.visitor ? asked(call).length : 0))

  get('/api/v3/secondary/card/polymerization', (call) => {
    // Three uses with the same orderProductId become one group with quantity 3. Picture, title and
    // expiry come from the first of them, and the Map keeps the groups in the order in which they
    // first appeared.
    const groups = new Map<number, CardGroup>()
    for (const { orderProductId, pic, title, expireTime } of asked(call)) {
      const known = groups.get(orderProductId)
      if (known) known.quantity = Number(known.quantity) + 1
      else {
        const about = { productPic: pic, proudctName: title, expireTime, quantity: 1 }
        groups.set(orderProductId, { orderProductId, ...about })
      }
    }
    // The total counts groups, not single uses, and isn't cut by paging.
    return { list: call.page([...groups.values()]), total: groups.size }
  })

  get('/api/v3/secondary/card/page', (call) => {
    const visits = asked(call).filter(({ orderProductId }) =>
      same(orderProductId, call.data.orderProductId),
    )
    const list = visits.map(({ id, title, expireTime }): CardVisit => ({
      id,
      proudctName: title,
      expireTime,
    }))
    return { list: call.page(list), total: list.length }
  })

  get('/api/v3/secondary/card/detail', (call) => item(call, find(call)))

  /** With a code of its own: whoever has a picture of the former one has nothing any more. */
  once('/api/v3/secondary/card/give/receive', (call) => {
    const use = find(call)
    if (use.uid === call.user.id) refuse('不能领取自己赠送的次卡')
    // Just a use on offer, state 4, can be taken. Clearing offeredAt below ends the offer together
    // with the change of owner.
    if (stateOfUse(call, use) !== 4) refuse('次卡已被领取或已退回')
    Object.assign(use, { uid: call.user.id, offeredAt: undefined, code: newCode(platform) })
  })

  const nameOf = (uid: number) => personOf(platform, uid).nickName
  platform.roles.push({
    title: '服务次卡',
    // Shows one usable use per purchase. The third argument is the list already filtered by state,
    // so a used first row doesn't hide a later one that can still be used.
    rows: ({ rows }) =>
      rows(cardUses)
        .filter((use) => stateOfUse(platform, use) === 1)
        .filter(
          ({ orderProductId }, index, all) =>
            all.findIndex((use) => use.orderProductId === orderProductId) === index,
        )
        .map((use) => ({
          text: `${nameOf(use.uid)}的${use.title}（${use.code}）赠送链接：/mine/give/index?type=1&id=${use.id}`,
          steps: {
            核销一次: () =>
              redeemUse(platform, use, {
                writeMerchant: use.merchantName ?? '',
                useUser: '周启明',
              }),
            // Sets the two fields that put a use on offer; void drops the object that
            // Object.assign returns.
            转赠: () => void Object.assign(use, { offeredAt: platform.daysAgo(0), giver: use.uid }),
          },
        })),
  })
})
