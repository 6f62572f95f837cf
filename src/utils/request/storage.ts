import { readStored, removeStored, writeStored } from '@/kit/storage'
import { env } from './environment'

/** The environment's name stands before every key: the data of two never meet on one device. */
export const storedAs = (key: string): string => `${env.NODE_ENV}_${key}`

export const setStorage = (key: string, value: unknown): void => writeStored(storedAs(key), value)

/** What was stored, in its own kind; "" when there is nothing. */
export const getStorage = <T = any>(key: string): T => readStored(storedAs(key))

export const removeStorage = (key: string): void => removeStored(storedAs(key))
