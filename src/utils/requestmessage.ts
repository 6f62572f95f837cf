import { requestSubscription } from '@/kit/messaging'
import type { Loose } from '@/records/loose'
import { same } from '@/rules/loose'
import { getRequest, getStorage, setStorage } from './request'

/**
 * Asks, before an action, whether the platform may report on it by a service notice. Every question
 * ends with the notices that the user has accepted, none perhaps, and the page goes on.
 */

interface Template {
  bsusinessType: Loose
  /** Empty when the tenant sends no such notice. */
  sendTemplateId?: string
}

/** The tenant's templates: those kept are used at once, and renewed for the next question. */
async function templates(): Promise<Template[]> {
  const kept = getStorage<Template[] | ''>('tmplIds')
  const fetched = getRequest<Template[] | null>('/api/wxmes/querylist').then((reply) => {
    if (reply.ok && reply.data) setStorage('tmplIds', reply.data)
    return (reply.ok && reply.data) || []
  })
  return kept || fetched
}

async function ask(ids: (string | undefined)[]): Promise<string[]> {
  const wanted = [...new Set(ids)].filter((id): id is string => !!id)
  if (!wanted.length) return []
  const answer = await requestSubscription(wanted)
  return answer.ok ? wanted.filter((id) => answer.data[id] === 'accept') : []
}

const idsOf = (known: Template[], types: Loose[]) =>
  types.flatMap((type) =>
    known.filter((each) => same(each.bsusinessType, type)).map((each) => each.sendTemplateId),
  )

/** Asks for the notices of these kinds of business. */
export const getsendTemplateId = async (types: Loose[]) => ask(idsOf(await templates(), types))

/** Notices on orders, the most wanted first: the platform asks for few at a time. */
const ORDERS = [3, 4, 6, 5, 7]
const PRESCRIPTION = 9
const PRESCRIPTION_CHECKED = 11
const POINTS = 24

async function askOnOrders(most: number, first: Loose[] = []): Promise<string[]> {
  const known = await templates()
  const sent = ORDERS.filter((type) => idsOf(known, [type]).some(Boolean))
  return ask(idsOf(known, [...first, ...sent.slice(0, most)]))
}

/** An order by mail. */
export const distribution = () => askOnOrders(3)
/** An order that is picked up, delivered within the city, or given back. */
export const selfRaising = distribution
export const jisda = distribution
export const refund = distribution
/** Reminders of activities, bookings and draws. */
export const remind = distribution
export const remindActivity = distribution
export const remindLuckDraw = distribution

export const prescribingAudit = () => getsendTemplateId([PRESCRIPTION, PRESCRIPTION_CHECKED])
/** An order with a prescription: "1" when it is still to be checked. */
export const recipel = (kind: Loose) =>
  same(kind, 1) ? prescribingAudit() : askOnOrders(2, [PRESCRIPTION])
export const remindIntegral = () => getsendTemplateId([POINTS])

async function askByCode(templateId: string): Promise<string[]> {
  const reply = await getRequest<string>('/api/v3/msg/getProgramTemplate', { templateId })
  return reply.ok ? ask([reply.data]) : []
}

/** A registration at the clinic. */
export const registeredSuccess = () => askByCode('SM_REGISTERED')
export const appointmentSuccess = () => askByCode('SM_APPOINTMENT')
