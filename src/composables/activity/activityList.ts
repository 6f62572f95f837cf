import { onLoad, onShow, usePage } from '@/kit/page'
import { navigateTo, type Query } from '@/kit/pages'
import type { Activity } from '@/records/activity'
import type { Loose } from '@/records/loose'
import { activities, type ActivityKind } from '@/rules/activity/activities'
import { getStorage, type Data } from '@/utils/request'
import { useMemberState } from '../member/memberState'
import { usePagedList } from '../pagedList'
import { useActivityCountdowns } from './activityCountdowns'
import { useActivityReminders } from './activityReminders'

interface Options {
  /** What a tab asks for besides the kind and the store. */
  question?: () => Data
  reminders?: { added: string; cancelled: string }
  /** Coming back to the list leaves it as it was. */
  keepsRows?: boolean
}

/** Rows with the mark of who is reminded. */
export const withReminders = (rows: Activity[]): Activity[] =>
  rows.map((activity) => ({ ...activity, isRemind: !!activity.remindId }))

/** The list of one kind of activity at a store, each row with its countdown and its reminder. */
export function useActivityList(
  kind: ActivityKind,
  { question = () => ({}), reminders, keepsRows }: Options = {},
) {
  const { data } = usePage({ query: {} as Query })
  const member = useMemberState()

  /** The store of the link, else the current one. */
  const storeId = (): Loose | undefined => data.query.merchantId || getStorage('MERCHANT')?.id
  const isPlain = [activities.community, activities.newcomers].includes(kind as never)
  const list = usePagedList<Activity>(
    isPlain ? '/api/activity/list' : '/api/activity/listNew',
    () => ({
      type: kind.type,
      [kind === activities.seckill ? 'storeId' : 'merchantId']: storeId(),
      ...question(),
    }),
    { shape: withReminders },
  )
  useActivityCountdowns(() => list.rows)
  const { toggleRemind } = useActivityReminders({ ...reminders, member })

  onLoad((query) => {
    data.query = { ...query }
    if (keepsRows) void list.reload()
  })
  onShow(() => {
    void member.refresh()
    if (!keepsRows) void list.reload()
  })

  const open = ({ id, productId }: Activity, query: Data = { merchantId: storeId() }) =>
    navigateTo(kind.detail, { acid: id, id: productId, ...query })

  return { data, list, storeId, open, toggleRemind, showsPrices: member.showsPrices }
}
