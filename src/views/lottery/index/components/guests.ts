/*
 * Loads the participants, winners and own tries of a draw into the page's shared `data`, through
 * the one function that it returns. The draw is passed in on each call, but its id is read from
 * `data`, which must hold it by then.
 */
import { useRequest } from '@/composables/request'
import type { Draw, DrawGuest, OwnDraw } from '@/records/draw'
import type { Loose } from '@/records/loose'
import { readDate } from '@/rules/dates'
import { same } from '@/rules/loose'

export interface Guests {
  list?: DrawGuest[] | null
  total?: Loose
}

export const guestFields = () => ({
  joined: {} as Guests,
  winners: {} as Guests,
  /** The user's own tries. */
  userRecordList: [] as OwnDraw[],
})

/** Asks who takes part in a draw, and who has won: nobody yet while its day is ahead. */
export function useGuests(data: ReturnType<typeof guestFields> & { id: Loose }) {
  const { getRequest } = useRequest()
  const path = '/api/v3/activity/multi'

  return async ({ luckType, luckTime }: Draw): Promise<void> => {
    const luckDrawId = data.id
    // Only type 2 can be ahead: if its `luckTime` is an hour away, the winners aren't asked for;
    // other types ask at once.
    const isAhead = same(luckType, 2) && readDate(luckTime).getTime() > Date.now()
    const [joined, winners, own] = await Promise.all([
      getRequest<Guests | null>(`${path}/luckDrawRecord`, { luckDrawId, page: 1, limit: 100 }),
      isAhead
        ? undefined
        : getRequest<Guests | null>(`${path}/luckDrawRecord`, { luckDrawId, isWin: 1 }),
      getRequest<OwnDraw[] | null>(`${path}/luckDrawUserRecord`, { luckDrawId }),
    ])
    // A failed or skipped request leaves the former value standing, while a successful but empty
    // reply clears it.
    if (joined.ok) data.joined = joined.data ?? {}
    if (winners?.ok) data.winners = winners.data ?? {}
    if (own.ok) data.userRecordList = own.data ?? []
  }
}
