/*
 * Turns a recharge card's number and password into wallet balance, once per card.
 */
import { same } from '@/rules/loose'
import { yuan } from '@/rules/money'
import { area } from '../../platform'
import { rechargeCards } from '../../tables/loyalty/rechargeCards'
import { changeWallet } from '../../tables/loyalty/wallet'

/**
 * The client gets 0 for success, not for failure.
 */
const CREDITED = 0
const REFUSED = 1

export default area(({ once, platform }) => {
  once('/api/rrLogs/activationCard', ({ rows, data, user }) => {
    const card = rows(rechargeCards).find(({ id }) => same(id, data.cardId))
    // An unknown card, a used one and a wrong password get the same answer, so the caller doesn't
    // learn which it was.
    if (!card || card.uid || card.password !== data.cardPW) return REFUSED
    // The owner's id marks the card as used.
    card.uid = user.id
    changeWallet(platform, user.id, card.amount, { logType: 7, note: '充值卡', orderId: card.id })
    return CREDITED
  })

  platform.roles.push({
    title: '充值卡',
    rows: ({ rows }) =>
      rows(rechargeCards).map(({ id, password, amount, uid }) => ({
        text: `卡号 ${id}，密码 ${password}，${yuan(amount)} 元${uid ? '，已激活' : ''}`,
        steps: {},
      })),
  })
})
