import { ofWindow, readStored, removeStored, writeStored } from '@/kit/storage'
import { env } from './environment'

/** The environment's name stands before every key: the data of two never meet on one device. */
export const storedAs = (key: string): string => `${env.NODE_ENV}_${key}`

export function setStorage(key: string, value: unknown): void {
  if (isOfActing(key)) keepActing({ ...acting(), [key]: value })
  else writeStored(storedAs(key), value)
}

/** What was stored, in its own kind; "" when there is nothing. */
export const getStorage = <T = any>(key: string): T =>
  isOfActing(key) ? ((acting()[key] ?? '') as T) : readStored(storedAs(key))

export const removeStorage = (key: string): void =>
  isOfActing(key) ? setStorage(key, undefined) : removeStored(storedAs(key))

/**
 * The store that its user acts for belongs to the window: what he sees there is what he changes,
 * whatever he opens in another one. A new window begins with the store that was chosen last.
 */
const ofActing = ['inMerchantId', 'merchant', 'manage_merchant'] as const
type Acting = Partial<Record<string, unknown>>
const isOfActing = (key: string): boolean => ofActing.some((each) => each === key)

const actor = () => `${getStorage('appId')} ${getStorage('userInfos').id}`

const write = (acting?: Acting) =>
  ofWindow.write(storedAs('acting'), acting && { actor: actor(), acting })

function acting(): Acting {
  const kept = ofWindow.read(storedAs('acting'))
  if (kept.actor === actor()) return kept.acting
  const last = ofActing.map((key) => [key, readStored(storedAs(key))] as const)
  const chosen = Object.fromEntries(last.filter(([, value]) => value !== ''))
  if (Object.keys(chosen).length) write(chosen)
  return chosen
}

function keepActing(acting: Acting): void {
  const isNone = ofActing.every((key) => acting[key] === undefined)
  write(isNone ? undefined : acting)
  for (const key of ofActing) writeStored(storedAs(key), acting[key])
}
