import type { CheckIn } from '@/records/contest'
import { same } from '@/rules/loose'
import { getStorage, isAuth, removeStorage, setStorage } from '@/utils/request'

/** What was looked up at the door of a contest counts there alone, and for the user who did it. */
interface LookedUp extends CheckIn {
  matchId: string
  uid: ReturnType<typeof isAuth>
}

export const keepCheckIn = (matchId: string, found: CheckIn): void =>
  setStorage('signInfo', { ...found, matchId, uid: isAuth() })

export function keptCheckIn(matchId: string): CheckIn | undefined {
  const kept = getStorage<LookedUp | ''>('signInfo') || undefined
  return same(kept?.matchId, matchId) && kept?.uid === isAuth() ? kept : undefined
}

export const forgetCheckIn = (): void => removeStorage('signInfo')
