import type { Loose } from '@/records/loose'
import { formatTimeComm } from '@/utils/util'
import { getStorage, postRequest, setStorage } from './client'

type Value = Loose | null

/** What somebody did, on which page, with what; fields left out get their defaults. */
export interface BehaviourRecord {
  /** A code of `behaviorType`; pages send kinds of their own too. */
  behaviorType?: Value
  /** What it was done to: a code of `bindType`. */
  type?: Value
  bindId?: Value
  uid?: Value
  /** Who brought the visitor. */
  shareUid?: Value
  /** Names this visit or share; the next share names it as its parent. */
  code?: string
  parentCode?: Value
  typeName?: Value
  content?: Value
  /** JSON text. */
  params?: Value
  pageUri?: string
  /** In whole seconds. */
  readTime?: Value
  /** Of a video, in seconds. */
  play?: { payDuration?: number; duration?: number }
  client?: string
  source?: string
}

const LETTERS = 'ABCDEFGHJKMNPQRSTWXYZabcdefhijkmnprstwxyz2345678'

export function creatBehaviorCode(): string {
  let code = ''
  while (code.length < 6) {
    // Bytes above the last whole round of letters would favour the first ones.
    const [byte] = crypto.getRandomValues(new Uint8Array(1))
    if (byte! < 256 - (256 % LETTERS.length)) code += LETTERS[byte! % LETTERS.length]
  }
  return code + Date.now()
}

const now = () => formatTimeComm(new Date(), 'Y-M-D h:m:s')

/** A visit begins. */
export const initAction = (): void => setStorage('startTime', now())

const common = {
  type: 3,
  bindId: '',
  uid: '',
  shareUid: '',
  code: '',
  parentCode: '',
  typeName: '',
  content: '',
  pageUri: '',
  readTime: '',
}

/** The record with exactly these fields; a code is made when it has none. */
function filled(record: BehaviourRecord, defaults: BehaviourRecord): BehaviourRecord {
  const given = Object.keys(defaults).map((key) => {
    const field = key as keyof BehaviourRecord
    return [field, record[field] === undefined ? defaults[field] : record[field]]
  })
  return { ...Object.fromEntries(given), code: record.code || creatBehaviorCode() }
}

export function saveBrowse(record: BehaviourRecord): void {
  postRequest('/api/behavior/saveBrowse', {
    ...filled(record, { ...common, params: '', play: {} }),
    behaviorType: 4,
    startTime: getStorage('startTime'),
    endTime: now(),
  })
}

/** Answers the record's code at once; nobody waits for the server. */
export function saveBehavior(record: BehaviourRecord): string {
  const defaults = { ...common, behaviorType: 4, params: '', client: '', source: '' }
  const sent = filled(record, defaults)
  postRequest('/api/behavior/save', { ...sent })
  return sent.code!
}

export function removeBehavior(record: BehaviourRecord): string {
  const sent = filled(record, { ...common, behaviorType: 4 })
  postRequest('/api/behavior/remove', { ...sent })
  return sent.code!
}
