import { readStored, removeStored, writeStored } from '@/kit/storage'
import { env } from './environment'

/** The environment's name stands before every key: the data of two never meet on one device. */
const keyOf = (key: string) => `${env.NODE_ENV}_${key}`

export const setStorage = (key: string, value: unknown): void => writeStored(keyOf(key), value)

/** What was stored, in its own kind; "" when there is nothing. */
export const getStorage = <T = any>(key: string): T => readStored(keyOf(key))

export const removeStorage = (key: string): void => removeStored(keyOf(key))
