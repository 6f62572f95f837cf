/*
 * Shows a promoter his account, takes his withdrawals and keeps the bank card that the money goes
 * to. A filed card starts unchecked, and where the configuration demands a card, a withdrawal is
 * refused until the card role has approved it. The payout role lists withdrawals in state 1 and
 * moves them to 2 or 3. Both roles change the kept rows in place, so later calls see the new
 * state.
 */
import { same } from '@/rules/loose'
import { cents, yuan } from '@/rules/money'
import { readFields, text } from '../../fields'
import { personOf } from '../../people'
import { area, type Call } from '../../platform'
import { earningsOf, pending, sumOf } from '../../steps/promotion/books'
import { movementsOf, taken, withdraw, withdrawable } from '../../steps/promotion/withdrawals'
import { refuse } from '../../table'
import { configuration } from '../../tables/config'
import {
  settlementCards,
  withdrawals,
  type SettlementCard,
} from '../../tables/promotion/withdrawals'
import { fileStationAccount, stationAccount } from '../../tables/store/stations'

/**
 * Both codes must be 1, as the approval step below sets them; having no card counts as unchecked
 * too.
 */
const isChecked = (card?: SettlementCard) => card?.state === 1 && card.settlementState === 1
const ownCard = ({ rows, user }: Call) => rows(settlementCards).find(({ uid }) => uid === user.id)

export default area(({ get, post, once, platform }) => {
  get('/api/rrLogs/profit', (call) => {
    const { id } = call.user
    const own = earningsOf(call, id)
    return {
      ktx: yuan(withdrawable(call, id)),
      profit: yuan(sumOf(own)),
      ytx: yuan(taken(call, (row) => row.uid === id && !row.storeId, true)),
      djs: yuan(sumOf(pending(own))),
      yxf: yuan(0),
    }
  })

  once('/api/withdraw', (call) => {
    const { user, data, rows } = call
    // Counts on a first configuration row: with an empty table the destructuring would throw.
    const { CONFIG_WITHDRAW_Min, withdraw_wechat_small } = rows(configuration)[0]!
    // A missing, zero or non-numeric setting makes the card necessary, because `Number` then gives
    // NaN or 0.
    const needsCard = !Number(withdraw_wechat_small)
    if (needsCard && !isChecked(ownCard(call))) refuse('请先添加正确的银行卡信息')
    // The minimum is at least 100 cents, whatever is configured: 0.5 yuan still gives 100, while
    // 10 yuan gives 1000.
    withdraw(platform, { uid: user.id }, data.money, {
      able: withdrawable(call, user.id),
      least: Math.max(1_00, cents(String(CONFIG_WITHDRAW_Min ?? 0))),
    })
  })

  const states: Record<number, string> = { 1: '提现申请', 2: '提现到银行卡', 3: '提现退回' }
  get('/api/withdraw/list', (call) => {
    // Movements without a withdrawal become an empty array, which `flatMap` drops; the others take
    // the balance of their movement along.
    const own = movementsOf(call, call.user.id).flatMap(({ withdrawal, balance }) =>
      withdrawal ? { ...withdrawal, balance } : [],
    )
    return call.page(own.toReversed()).map(({ money, balance, ...row }) => ({
      ...row,
      remark: states[row.state],
      money: yuan(money),
      balance: yuan(balance),
    }))
  })

  platform.roles.push({
    title: '提现打款',
    rows: ({ rows }) =>
      rows(withdrawals)
        .filter(({ state }) => state === 1)
        .map((row) => ({
          text: `${personOf({ rows }, row.uid).nickName} 提现${yuan(row.money)}元，编号${row.id}`,
          steps: {
            // Once the state leaves 1 the row no longer passes the filter above, so neither step
            // is offered again.
            打款: () => void (row.state = 2),
            拒绝: () => Object.assign(row, { state: 3, reason: '银行卡信息与实名信息不符' }),
          },
        })),
  })

  // The card that money goes to

  // A station's account goes by the same paths.
  get('/api/v3/settlement/info', (call) => {
    if (same(call.data.type, 3)) return stationAccount(call)
    const card = ownCard(call)
    if (!card) return null
    const { state, settlementState, errMsg, fields } = card
    return { ...fields, channelList: [{ state, settlementState, errMsg }] }
  })

  // The values are kept under these names: the info route sends them back as they are, and the
  // card role reads `legalCertName` and `cardNo`.
  const cardFields = {
    legalCertName: text('姓名不能为空'),
    legalCertId: text('身份证号不能为空'),
    legalCertIdExpires: text('身份证有效期不能为空'),
    cardName: text('姓名不能为空'),
    bankCode: text('请选择开户银行'),
    bankUrl: text('请上传银行卡正面照'),
    cardNo: text('请输入银行卡号'),
    legalMp: text('请输入银行预留手机号'),
    provCode: text('请选择所在地区'),
    areaCode: text('请选择所在地区'),
    address: text('请填写详细地址'),
    fileJson: text('请上传身份证照片', 2000),
  }
  post('/api/v3/settlement/create', (call) => {
    if (same(call.data.bindType, 3)) return fileStationAccount(call)
    // The fields are read before the old card is removed, so a refused input leaves that card in
    // place.
    const card = { uid: call.user.id, fields: readFields(call, cardFields) }
    const cards = call.rows(settlementCards)
    const place = cards.findIndex(({ uid }) => uid === card.uid)
    // For a first card `findIndex` gives -1, and `splice(-1, 1)` would take out the last card in
    // the table, which is somebody else's.
    if (place >= 0) cards.splice(place, 1)
    // Filing again starts from 0, so even an approved card has to be checked anew.
    cards.push({ ...card, state: 0, settlementState: 0 })
  })
  post('/api/bank/save', (call) => {
    void call.user
    readFields(call, {
      title: text('请输入开户银行'),
      card: text('请输入银行卡的卡号'),
      name: text('请输入持卡人的姓名'),
      identity: text('请输入您的身份证号'),
    })
  })

  platform.roles.push({
    title: '核对收款银行卡',
    rows: ({ rows }) =>
      rows(settlementCards)
        .filter(({ state }) => state === 0)
        .map((card) => ({
          text: `${card.fields.legalCertName}，尾号${String(card.fields.cardNo).slice(-4)}`,
          steps: {
            通过: () => Object.assign(card, { state: 1, settlementState: 1 }),
            // State 2 takes the card off this list, and it stays unusable until its owner files it
            // again.
            不通过: () =>
              Object.assign(card, { state: 2, settlementState: 4, errMsg: '姓名与卡号不一致' }),
          },
        })),
  })
})
