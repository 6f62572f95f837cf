import { ref, toValue, type MaybeRefOrGetter } from 'vue'
import type { Loose } from '@/records/loose'
import type { RankedRow } from '@/records/spread'
import { currentTenant, type Data } from '@/utils/request'
import { useFilter } from '../filter'
import { useTurns } from '../latest'
import { usePagedList } from '../pagedList'
import { useRequest } from '../request'

/** By what people and teams are ranked. */
export const orders = [
  { value: 0, label: '按转发次数', field: 'share' },
  { value: 1, label: '按曝光次数', field: 'browse' },
  { value: 2, label: '按触达人数', field: 'reach' },
  { value: 3, label: '按拉新人数', field: 'person' },
  { value: 4, label: '按锁客人数', field: 'lock' },
]

/** Whom the rankings of one report show, and in which order; each choice is kept by itself. */
export const useSubjectFilters = () => ({
  people: useFilter({ own: { userType: -1 }, preset: `${currentTenant()}tjcy_ShaiData` }),
  order: useFilter({ own: { orderFieldIndex: 1 }, preset: `${currentTenant()}tjpm_ShaiData` }),
})
export type SubjectFilters = ReturnType<typeof useSubjectFilters>

/** Who has brought most by sharing, and the user's own place, or that of his team. */
export function useRanking(byTeam: MaybeRefOrGetter<boolean>, query: () => Data) {
  const { getRequest } = useRequest()
  const own = ref<{ row: RankedRow; rank: number }>()
  const path = () => `/manage/v3/material/statics/impact/${toValue(byTeam) ? 'dept/rank' : 'rank'}`
  const list = usePagedList<RankedRow>(path, query)
  const takeTurn = useTurns()

  /** Another ranking: its own place comes with it. */
  async function restart() {
    const isMine = takeTurn()
    own.value = undefined
    void list.restart()
    const reply = await getRequest<{ data?: RankedRow | null; rank?: Loose }>(path(), {
      ...query(),
      page: 1,
      limit: 1,
    })
    if (isMine() && reply.ok && reply.data?.data)
      own.value = { row: reply.data.data, rank: Number(reply.data.rank) || 0 }
  }
  return { list, own, restart }
}
