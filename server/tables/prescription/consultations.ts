import { same } from '@/rules/loose'
import { orderStates as S } from '@/rules/order/order'
import type { Platform } from '../../platform'
import { OUTSIDE, table } from '../../table'
import { chatMessages, say } from '../chat'
import type { KeptOrder } from '../order/keptOrder'
import { stateOf } from '../order/orderState'
import { doctors } from './doctors'

/** What a customer has said about his illness for one order. Only he and the doctor read it. */
export interface KeptConsultation {
  orderId: number
  uid: number
  /** 1 left, 2 form sent, 3 questions left, 4 handed to the doctor. */
  state: number
  said: Record<string, string>
  /** Once it was handed over: the talk with the doctor, and when it began. */
  talk?: { id: string; doctorId: number; since: number }
  /** Texts of the patient, as his app reported them. */
  texts: string[]
  /** How far the scripted doctor has come; whoever plays him takes over for good. */
  line: number
  isPlayed?: boolean
}
export const consultations = table<KeptConsultation>('consultations', () => [], {
  stays: true,
  onceBy: ({ orderId }) => [orderId],
})

export const patientName = (uid: number): string => `patient-${uid}`

export function canPrescribe(order: KeptOrder, records: Pick<Platform, 'rows'>): boolean {
  const state = stateOf(order, records)
  return [S.toPrescribe, S.notPrescribed, S.prescriptionRefused].some((each) => each === state)
}

const consultationOf = ({ rows }: Platform, { id }: KeptOrder) =>
  rows(consultations).find(({ orderId }) => orderId === id)

type Said = Partial<Pick<Parameters<typeof say>[1], 'text' | 'sizes' | 'voice' | 'seconds'>>

/** The doctor writes to the patient of an order. */
export function doctorSays(platform: Platform, order: KeptOrder, ...said: Said[]): void {
  const { talk } = consultationOf(platform, order) ?? {}
  const doctor = platform.rows(doctors).find(({ id }) => same(id, talk?.doctorId))
  if (!talk || !doctor) return
  for (const message of said)
    say(platform, { from: doctor.uuid, to: patientName(order.uid), talk: talk.id, ...message })
}

export function takeOver(platform: Platform, order: KeptOrder): void {
  const consultation = consultationOf(platform, order)
  if (consultation) consultation.isPlayed = true
}

/** The doctor has decided: there is a prescription to be checked, or the reason why there is none. */
export function decide(platform: Platform, order: KeptOrder, reasons?: string): void {
  takeOver(platform, order)
  order.prescription = reasons ? S.notPrescribed : S.prescriptionChecked
  order.orderDrugUser = { reasons }
  const last = reasons ? `抱歉，这次不能为您开方：${reasons}` : '处方开好了，祝您早日康复！'
  doctorSays(platform, order, { text: last }, { text: '__end__' })
}

const TURN = 3000
/** His place in the doctor's queue; 1 when it is his turn. */
export const placeInQueue = (now: number, since: number): number =>
  Math.max(1, 3 - Math.floor((now - since) / TURN))

/** What the doctor says by himself, each when the patient has answered or kept silent for long. */
const pill = `${OUTSIDE}/static/product/pill_mint.png`
const lines: Said[][] = [
  [{ text: '您好，您的资料我看过了。这次不舒服有多久了？' }],
  [{ text: '好的。近期有没有发热，或在服用其他药物？' }],
  [
    { text: '明白了，用法用量发给您。' },
    { sizes: [pill, pill] },
    { voice: `${OUTSIDE}/static/sound/dosage_6.wav`, seconds: 6 },
  ],
]
const SILENCE = 20_000

const hasAnswered = ({ rows }: Platform, { uid, talk }: KeptConsultation): boolean => {
  const last = rows(chatMessages)
    .filter((message) => message.talk === talk?.id && message.text !== '__refresh__')
    .at(-1)
  return last?.from === patientName(uid)
}

/** Lets the doctor go on with an order that is being talked over. */
export function carryOn(platform: Platform, order: KeptOrder): void {
  const consultation = consultationOf(platform, order)
  const { talk, line, isPlayed } = consultation ?? {}
  if (!consultation || !talk || line === undefined || isPlayed) return
  const waited = platform.now() - talk.since
  if (placeInQueue(platform.now(), talk.since) > 1 || waited < 2 * TURN) return
  if (line && !hasAnswered(platform, consultation) && waited < line * SILENCE) return
  const said = lines[line]
  consultation.line++
  if (said) doctorSays(platform, order, ...said)
  else decide(platform, order)
}
