/*
 * Handles a store's payment channels: applying, looking them up, unbinding, asking for another
 * look after a refusal, and applying for splits. Applications made here live in payChannels and
 * those through Huifu in huifuApplications; channelsOf shows both as channels, and the row behind
 * a channel is found by settlementId. Status 0 waits, 1 is passed and 2 is refused. The two roles
 * at the end move rows out of 0, and sending again or reconsidering moves refused ones back. A
 * split can be applied for once its channel has status 1.
 */
import type { LakalaEntry } from '@/records/lakala'
import { readJson, same } from '@/rules/loose'
import type { Role } from '../../backstage'
import { mobile, readFields, readRecord, text } from '../../fields'
import { pdf, typeset } from '../../pdf'
import { area, type Call, type Platform } from '../../platform'
import { OUTSIDE, refuse } from '../../table'
import { askedStores } from '../../tables/member/staff'
import { cardAtHuifu, channelsOf, HUIFU, type Channel } from '../../steps/store/channels'
import { huifuApplications, examineAgain, examinations, stands } from '../../tables/store/huifu'
import { areas, bankAreas, branchesIn, categories } from '../../tables/store/lakalaLists'
import { payChannels, splitApplications, type KeptEntry } from '../../tables/store/payChannels'
import { stores } from '../../tables/store/stores'
import { choiceOf } from '../../lines'

/** The least share in percent that a merchant keeps of what is split. */
const RATIO = 70

/**
 * The keys double as file names under /outside/lakala, so renaming one must go along with the
 * addresses in getParams. The first string is the title, the rest are paragraphs.
 */
const papers: Record<string, [title: string, ...paragraphs: string[]]> = {
  agreement: [
    '开户许可协议',
    '本人（本单位）申请在拉卡拉支付有限公司开立商户账户，并确认所提交的证件、经营信息与结算账户真实、有效。',
    '商户应依法经营，不得将收款服务用于虚假交易或转借他人使用。',
    '商户资料发生变更时，应及时更新并重新提交审核。',
  ],
  attorney: [
    '分账结算委托书',
    `本人（本单位）委托平台按照约定比例对订单收款进行分账结算，商户最低可得比例为${RATIO}%。`,
    '分账指令由平台在订单完成后发起，分账所得结算至商户进件时登记的账户。',
  ],
}

/** The store that a call means; the first of the caller's where it names none. */
const asked = (call: Call): number => askedStores(call)[0] ?? refuse('您没有管理的门店')

/** Papers and account numbers are for those who keep the store. */
function keptOne<T extends { settlementId: number; merchantId: number }>(
  call: Call,
  all: T[],
  id: unknown,
): T | undefined {
  const kept = askedStores(call, '')
  // Both must hold, so an existing id of somebody else's store looks the same as an unknown one.
  return all.find(
    ({ settlementId, merchantId }) => same(settlementId, id as string) && kept.includes(merchantId),
  )
}
/**
 * entryOf gives the kept row itself, for applications made here; channelOf looks among channels of
 * either kind.
 */
const entryOf = (call: Call, id: unknown) => keptOne(call, call.rows(payChannels), id)
const channelOf = (call: Call, id: unknown) =>
  keptOne(call, channelsOf(call, askedStores(call, '')), id)

const answered = (channel?: KeptEntry) => {
  if (!channel) return null
  // The short name isn't a field of the row; it is read back out of the params text that the
  // application was saved with.
  const { name } = readJson<Partial<LakalaEntry>>(channel.params, {})
  return { ...channel, id: channel.settlementId, merShortName: name }
}

/** Applying for a payment channel, and what comes of it. */
export default area(({ get, post, once, platform }) => {
  get('/api/lakala/area/all', () => areas)
  get('/api/lakala/bank/area/all', () => bankAreas)
  get('/api/lakala/category/all', () => categories)
  // A blank bank name lets every branch of the area through.
  get('/api/lakala/bank', (call) =>
    branchesIn(call.text('parent')).filter(({ branchBankName }) =>
      branchBankName.includes(call.text('bankName').trim()),
    ),
  )
  get('/api/lakala/getParams', () => ({
    agreement: `${OUTSIDE}/outside/lakala/agreement.pdf`,
    attorney: `${OUTSIDE}/outside/lakala/attorney.pdf`,
    ratio: RATIO,
  }))
  platform.app.get('/outside/lakala/:file', ({ req, notFound }) => {
    // 'agreement.pdf' becomes 'agreement', which must be a key of papers; anything else is
    // answered as not found.
    const paper = choiceOf(papers, req.param('file').replace(/\.pdf$/, ''))
    if (!paper) return notFound()
    const [title, ...paragraphs] = paper
    const lines = typeset([
      [title, 22, 0],
      ...paragraphs.map((line): [string, number, number] => [line, 12, 16]),
      ['签字（盖章）：', 14, 80],
      ['日期：', 14, 30],
    ])
    return new Response(new Uint8Array(pdf(lines)), {
      headers: { 'content-type': 'application/pdf' },
    })
  })

  post('/manage/v3/network/access', (call) => {
    const contact = readFields(call, {
      name: text('请填写商户简称'),
      phone: mobile('请填写正确的联系人手机号'),
    })
    const settlement = readJson<Record<string, unknown>>(call.data.settlement, {})
    // Called for its checks alone: the settlement is stored below as it was sent, with fields not
    // listed here as well.
    readRecord(settlement, {
      legalCertName: text('姓名不能为空'),
      legalCertId: text('身份证号不能为空'),
      bankName: text('请选择开户行'),
      cardNo: text('请填写银行卡号'),
    })
    const { attachFile, bizContent, supplierId, id } = call.data
    // One text holds the whole application, so comparing it with the kept text tells whether
    // anything has changed.
    const params = JSON.stringify({ ...contact, settlement, attachFile, bizContent })
    // The 0 is never used to look up or store: with an id the entry is either found or refused.
    const storeId = id ? 0 : asked(call)
    // An application whose answer was lost comes again without an id: a store has one.
    const known = id
      ? (entryOf(call, id) ?? refuse('该进件信息不存在'))
      : call.rows(payChannels).find(({ merchantId }) => merchantId === storeId)
    // An unknown application is added. A known one is rewritten and waits again if its text
    // differs or it was refused. The same text sent twice leaves status 0 or 1 alone, so a
    // repeated request can't undo an approval.
    if (!known)
      call.rows(payChannels).push({
        settlementId: call.newId(),
        merchantId: storeId,
        supplierId,
        settleStatus: 0,
        params,
      })
    else if (known.params !== params || known.settleStatus === 2)
      Object.assign(known, { params, settleStatus: 0, errorMsg: undefined })
  })
  // This path also fits the :id route below, so keep it ahead of that one.
  get('/manage/v3/network/access/info', (call) => {
    const kept = askedStores(call, '')
    // An entry saved without a supplierId is matched by its store's id instead.
    return answered(
      call
        .rows(payChannels)
        .find(
          ({ merchantId, supplierId = merchantId }) =>
            kept.includes(merchantId) && same(supplierId, call.text('supplierId')),
        ),
    )
  })
  get('/manage/v3/network/access/:id', (call) => {
    const { id } = call.data
    // Huifu applications are tried first; an id not found there is looked up among the entries
    // made here.
    const atHuifu = keptOne(call, call.rows(huifuApplications), id)
    if (!atHuifu) return answered(entryOf(call, id))
    // A store's wallet asks here for its card, whoever runs the channel.
    const { accountStatus, errorMsg, merShortName } = channelOf(call, id)!
    const params = JSON.stringify({ settlement: cardAtHuifu(atHuifu) })
    return { id, settleStatus: accountStatus, errorMsg, merShortName, params }
  })

  // Covers one store, the first one asked for, and not all of the caller's.
  get('/manage/v3/pay/channel/list', (call) =>
    channelsOf(call, [asked(call)]).map(({ settlementId, accountStatus }) => ({
      id: settlementId,
      settlementId,
      settleStatus: accountStatus,
    })),
  )
  get(
    '/manage/v3/pay/channel/info',
    (call) => channelOf(call, call.data.settlementId || call.data.id) ?? null,
  )
  once('/manage/v3/pay/channel/unbinding', (call) => {
    const channel =
      channelOf(call, call.data.settlementId || call.data.id) ?? refuse('该支付渠道不存在')
    // An application that still waits or was refused can't be removed this way.
    if (channel.accountStatus !== 1) refuse('该支付渠道尚未绑定')
    // The channel type decides which table holds the row.
    const all: { settlementId: number }[] =
      channel.channelType === HUIFU ? call.rows(huifuApplications) : call.rows(payChannels)
    // Cuts the row out of the table itself. It has to be there: an index of -1 would make splice
    // take the last row.
    all.splice(
      all.findIndex(({ settlementId }) => settlementId === channel.settlementId),
      1,
    )
  })
  once('/api/v3/merchant/settled/reconsider', (call) => {
    const storeId = asked(call)
    // Looks at both kinds of channel at once, so the call is refused only if neither has a
    // refusal.
    const refused = channelsOf(call, [storeId]).filter(({ accountStatus }) => accountStatus === 2)
    if (!refused.length) refuse('没有需要复议的申请')
    for (const entry of call.rows(payChannels))
      if (entry.merchantId === storeId && entry.settleStatus === 2)
        Object.assign(entry, { settleStatus: 0, errorMsg: undefined })
    // Examinations that passed keep their result; just the failed ones start again.
    for (const application of call.rows(huifuApplications))
      if (application.merchantId === storeId)
        examinations
          .filter((review) => stands(application, review, 'failed'))
          .forEach((review) => examineAgain(application, review))
  })

  // Tied to the channel and not to the store, so each channel has its own split application.
  const splitOf = (call: Call, channel?: Channel) =>
    call.rows(splitApplications).find(({ settleId }) => same(settleId, channel?.settlementId))
  get('/manage/v3/pay/split/apply/info', (call) => {
    const channel = channelOf(call, call.data.settleId)
    // Null stands both for a channel the caller can't reach and for one without an application.
    return (channel && splitOf(call, channel)) ?? null
  })
  post('/manage/v3/pay/split/apply/saveOrUpdate', (call) => {
    const channel = channelOf(call, call.data.settleId) ?? refuse('该支付渠道不存在')
    if (channel.accountStatus !== 1) refuse('支付渠道审核通过后才能开通分账')
    // Carries no id, so assigning it over a known application keeps that one's id. State 0 and the
    // cleared message send it to the reviewer again, even if it had been decided.
    const application = {
      ...readFields(call, { mobile: mobile('请填写正确的联系手机号'), splitFile: text() }),
      settleId: channel.settlementId,
      splitLowestRatio: RATIO,
      state: 0,
      failedMsg: undefined,
    }
    const known = splitOf(call, channel)
    if (known) Object.assign(known, application)
    else call.rows(splitApplications).push({ id: call.newId(), ...application })
  })

  // Both roles are consts declared below, so this callback must not run before the module has been
  // evaluated.
  platform.roles.push(entryRole, splitRole)
})

/**
 * An unknown store gives an empty name instead of failing the whole list.
 */
const nameOf = (platform: Platform, id: unknown) =>
  platform.rows(stores).find((store) => same(store.id, id as number))?.title ?? ''

/**
 * The steps write straight into the kept row, so the merchant's next look at the entry shows the
 * outcome.
 */
const entryRole: Role = {
  title: '拉卡拉：审核商户进件',
  rows: (platform) =>
    platform
      .rows(payChannels)
      .filter(({ settleStatus }) => settleStatus === 0)
      .map((channel) => ({
        text: `${nameOf(platform, channel.merchantId)}的进件`,
        steps: {
          通过: () => void (channel.settleStatus = 1),
          // Status 2 opens two ways back to 0: sending the application again, even unchanged, or
          // asking for reconsideration.
          驳回: () =>
            void Object.assign(channel, {
              settleStatus: 2,
              errorMsg: '商户门头照与注册名称不一致，请重新拍摄',
            }),
        },
      })),
}

const splitRole: Role = {
  title: '平台：审核分账申请',
  rows: (platform) =>
    platform
      .rows(splitApplications)
      .filter(({ state }) => same(state, 0))
      .map((application) => ({
        text: `${application.mobile}的分账申请`,
        steps: {
          通过: () => void (application.state = 1),
          // The applicant reads failedMsg through the info route, and a new submission clears it.
          驳回: () =>
            void Object.assign(application, { state: 2, failedMsg: '结算委托书缺少签字' }),
        },
      })),
}
