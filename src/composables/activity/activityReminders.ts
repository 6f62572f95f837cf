import { showToast } from '@/kit/dialogs'
import type { Activity } from '@/records/activity'
import { isLogins } from '@/utils/request'
import { remind } from '@/utils/requestmessage'
import { useAction } from '../action'
import { joinMembers, type useMemberState } from '../member/memberState'
import { useRequest } from '../request'

interface Options {
  added?: string
  cancelled?: string
  /** Where prices are for members only, the others are led to become one in place of a reminder. */
  member?: Pick<ReturnType<typeof useMemberState>, 'showsPrices' | 'isCertified' | 'isAnswered'>
}

/** Lets a customer be reminded of an activity's start, or not any more. */
export function useActivityReminders({
  added = '订阅提醒成功',
  cancelled = '取消提醒成功',
  member,
}: Options = {}) {
  const { postRequest } = useRequest()

  async function addActivityRemind(activity: Activity): Promise<void> {
    const reply = await postRequest('/api/activity/remind', { activityId: activity.id })
    if (!reply.ok) return
    void remind()
    showToast(added)
    activity.isRemind = true
  }

  async function cancelActivityRemind(activity: Activity): Promise<void> {
    const reply = await postRequest('/api/activity/cancel/remind', { id: activity.id })
    if (!reply.ok) return
    showToast(cancelled)
    activity.isRemind = false
  }

  /** What a tap on the reminder label does. */
  const { run: toggleRemind } = useAction(async (activity: Activity) => {
    if (!isLogins(true)) return
    if (member && !member.showsPrices.value && !activity.isRemind) {
      if (!(await member.isAnswered())) return
      if (!member.showsPrices.value) return joinMembers(member.isCertified.value)
    }
    await (activity.isRemind ? cancelActivityRemind : addActivityRemind)(activity)
  })
  return { addActivityRemind, cancelActivityRemind, toggleRemind }
}
