/*
 * Decides who may act for a store or an order, and carries contracts from being drawn up to the
 * finished PDF. A contract is found by its template and subject, or made on first request, and
 * then signed in place, the first side before the second. The record for the app, the platform's
 * list of contracts to sign and the document all read those same two signatures, so what they show
 * follows from `first` and `second` alone.
 */
import type { Contract } from '@/records/contract'
import type { Loose } from '@/records/loose'
import type { User } from '@/records/user'
import { isOn, same } from '@/rules/loose'
import { orderTypes } from '@/rules/orderTypes'
import type { Role } from '../../backstage'
import { pdf, typeset, type Drawing } from '../../pdf'
import { dateText, type Platform, type Call } from '../../platform'
import { OUTSIDE, refuse } from '../../table'
import { runsStore, staff } from '../../tables/member/staff'
import type { KeptOrder } from '../../tables/order/keptOrder'
import { orders } from '../../tables/order/orders'
import {
  contracts,
  contractTemplates,
  PLATFORM,
  type ContractTemplate,
  type KeptContract,
  type Signature,
} from '../../tables/store/contracts'
import { stores, type KeptStore } from '../../tables/store/stores'
import { readUpload, uploads } from '../../tables/uploads'

/** The life of a contract: who may read it, who signs first, and what its document says. */

/** Whether a user may act for a store. */
export const keeps = ({ rows }: Pick<Platform, 'rows'>, user: User, storeId: unknown): boolean =>
  !!user.listMerchant?.some(
    ({ id }) => same(id, storeId as number) && runsStore({ rows }, user.id, id),
  ) || rows(staff).some(({ id, superAdmin }) => id === user.id && isOn(superAdmin))

/** The store that somebody means who names none. */
export const firstKept = (platform: Pick<Platform, 'rows'>, user: User): KeptStore | undefined =>
  platform.rows(stores).find(({ id }) => keeps(platform, user, id))

type Bought = Pick<KeptOrder, 'uid' | 'orderType' | 'shopId'>

/** The store that has ordered packaging: everybody who keeps it looks after the order. */
export const buyingStore = (
  platform: Pick<Platform, 'rows'>,
  user: User,
  { orderType, shopId }: Bought,
): Loose | undefined =>
  same(orderType, orderTypes.packaging) && shopId && keeps(platform, user, shopId)
    ? shopId
    : undefined

/**
 * Either the person who ordered or, for packaging, anybody who keeps the shop that it was ordered
 * for.
 */
export const isBuyer = (platform: Pick<Platform, 'rows'>, user: User, order: Bought): boolean =>
  order.uid === user.id || !!buyingStore(platform, user, order)

/**
 * The given code may be longer than the template's own, as only its beginning has to match. The
 * first match in the list wins, so a template whose code begins like another's must stand before
 * it.
 */
export const templateOf = (code: string): ContractTemplate =>
  contractTemplates.find((each) => code.startsWith(each.code)) ?? refuse('合同模板不存在')

/**
 * Together with the template this tells contracts apart. A field left out has to be missing in the
 * kept contract too: asking with a `merchantId` alone never finds one that also has an `orderId`.
 */
type Subject = Pick<KeptContract, 'merchantId' | 'orderId' | 'requestId'>

/** The contract on one subject; it is drawn up when somebody first asks for it. */
export function contractOn(
  { rows, newId }: Pick<Platform, 'rows' | 'newId'>,
  template: ContractTemplate,
  subject: Subject,
): KeptContract {
  // Compared strictly, so an id given as text would not find the contract kept under the number,
  // and a second one would be drawn up.
  const known = rows(contracts).find(
    (contract) =>
      contract.template === template.id &&
      contract.merchantId === subject.merchantId &&
      contract.orderId === subject.orderId &&
      contract.requestId === subject.requestId,
  )
  // Callers sign the object they get from here, so it has to be the kept one and not a copy.
  if (known) return known
  const code = `HT${newId()}`
  const drawnUp = { code, key: crypto.randomUUID(), template: template.id, ...subject }
  rows(contracts).push(drawnUp)
  return drawnUp
}

/** The chip contract of an order of packaging; most orders have none. */
export function contractOfOrder(platform: Platform, order: KeptOrder): KeptContract | undefined {
  const { id, chipContract, uid, merchantId } = order
  // Undefined means that there is no contract, while 0 gives one that nobody has signed.
  if (chipContract === undefined) return undefined
  const contract = contractOn(platform, templateOf('xpcg'), { orderId: id })
  const date = order.createDate ?? dateText(platform.now())
  // At 1 the seller has signed, at 2 the buyer as well. `??=` fills in only what is missing, so
  // asking again leaves an earlier signature and its date alone.
  if (chipContract > 0) contract.first ??= { by: nameOfStore(platform, merchantId), date }
  if (chipContract > 1) contract.second ??= { by: `客户${uid}`, date }
  return contract
}

/**
 * `toType` tells how far signing has come: 0 nobody, 1 the first side, 2 both, as the second
 * cannot sign before the first.
 */
export const contractRecord = (contract: KeptContract): Contract => ({
  code: contract.code,
  toType: contract.second ? 2 : contract.first ? 1 : 0,
  uri: `${OUTSIDE}/outside/contract/${contract.key}/${contract.code}.pdf`,
  template: { id: contract.template },
})

export const nameOfStore = ({ rows }: Platform, storeId: unknown) =>
  rows(stores).find(({ id }) => same(id, storeId as number))?.title ?? ''

/** Merchants sign after the platform has; an order's seller signs before its buyer. */
export function sign(
  platform: Platform,
  contract: KeptContract,
  side: number,
  signature: Omit<Signature, 'date'>,
): void {
  // Both checks come before the write and rely on `refuse` not returning; otherwise a signature
  // could be replaced. A `side` other than 1 is stored as the second.
  if (side === 1 ? contract.first : contract.second) refuse('您已签署过该合同')
  if (side === 2 && !contract.first) refuse('请等待对方先签署')
  contract[side === 1 ? 'first' : 'second'] = { ...signature, date: dateText(platform.now()) }
}

/**
 * Refused when the platform has signed already, so call it once for a contract.
 */
export const signForPlatform = (platform: Platform, contract: KeptContract): void =>
  sign(platform, contract, 1, { by: PLATFORM })

export const signingRole: Role = {
  title: '平台：签署商家合同',
  // Contracts on an order carry no `merchantId` and so stay out. Signing sets `first`, which takes
  // a contract off this list the next time it is read.
  rows: (platform) =>
    platform
      .rows(contracts)
      .filter(({ first, merchantId }) => !first && merchantId)
      .map((contract) => ({
        text: `${nameOfStore(platform, contract.merchantId)}：${titleOf(contract)}`,
        steps: { 签署: () => signForPlatform(platform, contract) },
      })),
}

/**
 * A contract keeps only its template's id, so a template has to stay in the list as long as
 * contracts refer to it.
 */
const templateIn = ({ template }: KeptContract) =>
  contractTemplates.find(({ id }) => id === template)!
const titleOf = (contract: KeptContract) => templateIn(contract).title

/** What a contract says beside its standing clauses, and between whom. */
interface Wording {
  /**
   * In the order of signing: the first name belongs to the side that signs first.
   */
  parties: [string, string]
  clauses: string[]
}

/** The document as it stands now, with the names that were drawn under it. */
export async function contractFile(
  platform: Platform,
  contract: KeptContract,
  wording?: Wording,
): Promise<Buffer> {
  const { title, clauses: standing, sides = ['甲方', '乙方'] } = templateIn(contract)
  // Added clauses follow the standing ones and go on with their numbers: after 5 standing clauses
  // the first added one is number 6.
  const clauses = [...standing, ...(wording?.clauses ?? [])]
  const { orderId, merchantId, first, second } = contract
  const order = platform.rows(orders).find(({ id }) => id === orderId)
  // Names given by the caller go first; then an order's seller and buyer; without an order, the
  // platform and the store.
  const parties =
    wording?.parties ??
    (order
      ? [nameOfStore(platform, order.merchantId), `订单${order.id}的买方`]
      : [PLATFORM, nameOfStore(platform, merchantId)])
  // The date is cut to its first ten characters, which leaves the day without the time.
  const signed = (signature?: Signature) => {
    if (!signature) return '尚未签署'
    const donor = signature.donor ? `（授权人 ${signature.donor.name}）` : ''
    return `${signature.by}${donor}  ${signature.date.slice(0, 10)}`
  }
  const lines = typeset([
    [title, 20],
    [`合同编号：${contract.code}`, 10, 6],
    [`${sides[0]}：${parties[0]}`, 12, 18],
    [`${sides[1]}：${parties[1]}`, 12],
    ...clauses.map((clause, index): [string, number, number] => [
      `${index + 1}. ${clause}`,
      12,
      index ? 8 : 24,
    ]),
    [`${sides[0]}签署：${signed(first)}`, 12, 40],
    [`${sides[1]}签署：${signed(second)}`, 12, 70],
  ])
  // Relies on the two signing lines being the last ones typeset: a line added after them would
  // move the drawn names to the wrong place.
  const names = lines.slice(-2).map(({ y }) => y)
  const drawings: Drawing[] = []
  // The index comes from the side, not from the pictures found. If only the second side has drawn
  // a name, it still lands by the second line.
  for (const [index, signature] of [first, second].entries()) {
    const picture = await readUpload(platform, signature?.uploadId)
    if (!picture) continue
    const png = await new Response(picture.read(0, picture.size - 1)).arrayBuffer()
    drawings.push({ png: Buffer.from(png), x: 330, y: names[index]! - 40, width: 110 })
  }
  return pdf(lines, drawings)
}

/** The drawn name that the app has uploaded. */
export function drawnName({ rows, text }: Call): string {
  // Only the end of the address counts, and only the id is taken from it. The id must also belong
  // to a kept upload, or signing is refused.
  const [, id = ''] = /\/static\/upload\/([\w-]+)\.png$/.exec(text('signer')) ?? []
  return rows(uploads).some((upload) => same(upload.id, id)) ? id : refuse('请先签名')
}
