import type { Signer } from '@/records/contract'
import type { User } from '@/records/user'
import { isOn, same } from '@/rules/loose'
import { isIdentityNumber } from '@/rules/person'
import { area, type Call } from '../../platform'
import { packagingContractFile } from '../../steps/packaging/contract'
import {
  buyingStore,
  contractFile,
  contractOfOrder,
  contractOn,
  contractRecord,
  firstKept,
  isBuyer,
  keeps,
  sign,
  signingRole,
  templateOf,
  drawnName,
} from '../../steps/store/signing'
import { refuse } from '../../table'
import type { KeptOrder } from '../../tables/order/keptOrder'
import { orders } from '../../tables/order/orders'
import { isCancelled } from '../../tables/order/orderState'
import {
  certificationOf,
  certifications,
  type Bound,
  type KeptCertification,
} from '../../tables/store/certifications'
import { contracts, type KeptContract } from '../../tables/store/contracts'

const USER = 1000
const STORE = 1001

/** The store that the call names, when its user may act for it. */
function ownStore(call: Call): number {
  const id = call.number('bindId')
  if (!same(call.data.bindType, STORE) || !keeps(call, call.user, id))
    refuse('您没有管理该商家的权限')
  return id
}

/** Whom the call names; whoever acts for all stores names none, and means the first that he keeps. */
function named(call: Call): Bound {
  const { data, visitor } = call
  const bindType = Number(data.bindType)
  if (data.bindId) return { bindType, bindId: data.bindId }
  if (bindType !== STORE) return { bindType, bindId: visitor?.id ?? '' }
  const store = firstKept(call, call.user) ?? refuse('您没有管理的门店')
  return { bindType, bindId: store.id }
}

const owns = (call: Call, user: User, { bindType, bindId }: Bound): boolean =>
  same(bindType, STORE) ? keeps(call, user, bindId) : same(bindId, user.id)

/** The same, where only the user himself or a store that he keeps will do. */
function ownSubject(call: Call): Bound {
  const subject = named(call)
  return owns(call, call.user, subject) ? subject : refuse('您没有管理该商家的权限')
}

/** Whose names stand under this side of a contract: a store's, or those of who buys for himself. */
function signatory(call: Call, { orderId, merchantId }: KeptContract, side: number): Bound {
  const order = call.rows(orders).find(({ id }) => id === orderId)
  if (!order) return { bindType: STORE, bindId: merchantId! }
  const store = side === 1 ? order.merchantId : buyingStore(call, call.user, order)
  return store ? { bindType: STORE, bindId: store } : { bindType: USER, bindId: call.user.id }
}

/** An order, for its buyer and for those who act for its seller. */
function sidesOf(call: Call, orderId: unknown) {
  const order = call.rows(orders).find(({ id }) => same(id, orderId as number))
  if (!order) return refuse('订单不存在')
  const buys = isBuyer(call, call.user, order)
  const sells = keeps(call, call.user, order.merchantId)
  return buys || sells ? { order, buys, sells } : refuse('订单不存在')
}

/** Whether the user of this call may sign for this side of a contract. */
function maySign(call: Call, contract: KeptContract, side: number): boolean {
  if (contract.orderId) {
    const { buys, sells } = sidesOf(call, contract.orderId)
    return side === 1 ? sells : buys
  }
  return side === 2 && contract.merchantId === ownStore(call)
}

export default area(({ get, post, once, platform }) => {
  /** Everybody may see a company's licence; papers of people are for those who act for the store. */
  get('/api/v3/morvane/authorize', (call): Partial<KeptCertification> | undefined => {
    const found = certificationOf(call, named(call))
    if (!found) return undefined
    const { visitor } = call
    const isOwn = !!visitor && owns(call, visitor, found)
    if (isOwn || !same(found.bindType, STORE)) return isOwn ? found : undefined
    const { id, bindType, bindId, type, state, company } = found
    const { title, license, creditCode } = company ?? {}
    return { id, bindType, bindId, type, state, company: company && { title, license, creditCode } }
  })

  /** One certification for each user and store: what comes again takes the place of the former. */
  post('/api/v3/morvane/authorize', (call) => {
    const { data, rows, newId } = call
    const subject = ownSubject(call)
    const { type, title, user: person, company } = data as KeptCertification
    if (!person?.name) refuse('请填写真实姓名')
    const sent = { type, title, user: person, company, state: 1, failedMsg: undefined }
    const known = certificationOf(call, subject)
    if (known) Object.assign(known, sent)
    else rows(certifications).push({ id: newId(), ...subject, ...sent })
  })

  platform.roles.push({
    title: '审核实名认证',
    rows: ({ rows }) =>
      rows(certifications)
        .filter(({ state }) => same(state, 1))
        .map((row) => ({
          text: `认证：${row.company?.title || row.user?.name || row.bindId}`,
          steps: {
            通过: () => Object.assign(row, { state: 2, failedMsg: undefined }),
            不通过: () => Object.assign(row, { state: 3, failedMsg: '照片不清晰，请重新上传' }),
          },
        })),
  })

  /** How far it is, for its own user or store: nothing until somebody applies. */
  get('/api/v3/morvane/authorize/state', (call) => {
    const subject = named(call)
    return owns(call, call.user, subject) ? certificationOf(call, subject)?.state : undefined
  })

  post('/api/v3/morvane/authorize/donor', (call) => {
    const { name, idNumber } = (call.data.authorize ?? {}) as Partial<Signer>
    const found = certificationOf(call, ownSubject(call)) ?? refuse('请先完成实名认证')
    if (!name || !isIdentityNumber(idNumber ?? '')) return refuse('请填写正确的授权人信息')
    found.authorize = { name, idNumber: idNumber! }
  })

  get('/api/v3/morvane/contract', (call) =>
    contractRecord(contractOn(call, templateOf(call.text('code')), { merchantId: ownStore(call) })),
  )

  get('/api/v3/morvane/contract/order', (call) => {
    // Every order's page asks, also at a store that only hands something of it over.
    const isBound = ({ id, chipContract }: KeptOrder) =>
      same(id, call.data.orderId) && chipContract !== undefined
    if (!call.rows(orders).some(isBound)) return undefined
    const contract = contractOfOrder(platform, sidesOf(call, call.data.orderId).order)
    return contract && contractRecord(contract)
  })

  once('/api/v3/morvane/contract', (call) => {
    const { rows, user, text, number, data } = call
    const side = number('type') === 1 ? 1 : 2
    const contract = rows(contracts).find(({ code }) => code === text('code'))
    if (!contract || !maySign(call, contract, side)) return refuse('您不能签署该合同')
    const order = rows(orders).find(({ id }) => id === contract.orderId)
    if (order && isCancelled(order)) refuse('订单已取消，无需签订合同')
    const { user: certified, authorize: donor } =
      certificationOf(call, signatory(call, contract, side)) ?? {}
    if (isOn(data.isDonor) && !donor) refuse('请填写授权人信息')
    sign(platform, contract, side, {
      by: certified?.name ?? user.realName ?? user.nickName ?? '',
      uploadId: drawnName(call),
      donor: isOn(data.isDonor) ? donor : undefined,
    })
  })

  platform.app.get('/outside/contract/:key/:file', async ({ req, notFound }) => {
    const contract = platform.rows(contracts).find(({ key }) => key === req.param('key'))
    if (!contract) return notFound()
    const file =
      (await packagingContractFile(platform, contract)) ?? (await contractFile(platform, contract))
    return new Response(new Uint8Array(file), {
      headers: { 'content-type': 'application/pdf' },
    })
  })

  platform.roles.push(signingRole)
})
