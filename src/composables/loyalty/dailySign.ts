import { showToast } from '@/kit/dialogs'
import type { Loose } from '@/records/loose'
import { useAction } from '../action'
import { useRequest } from '../request'

interface Signed {
  /** Days in a row. */
  continuityDay: Loose
  /** Points just given. */
  IntegralChange: Loose
}

/** Signs the customer in for the day's points; answers whether he was. */
export function useDailySign() {
  const { postRequest } = useRequest()
  let isSigned = false
  const { run, busy } = useAction(async () => {
    const reply = await postRequest<Signed | null>('/api/integral/sign')
    isSigned = reply.ok && !!reply.data
    if (!reply.ok || !reply.data) return
    showToast(`连续签到${reply.data.continuityDay}天,获得${reply.data.IntegralChange}积分`)
  })
  async function sign(): Promise<boolean> {
    isSigned = false
    await run()
    return isSigned
  }
  return { sign, busy }
}
