import type { Loose } from '@/records/loose'
import { same } from '@/rules/loose'
import { cents } from '@/rules/money'
import type { Data } from '@/utils/request'
import { forgetEnded } from '@/utils/request/lostCalls'
import { useRequest } from '../request'

interface Withdrawal {
  money: Loose
  state?: Loose
}

const SENT_BACK = 3

/**
 * Asks for money at `path`, once: a request whose answer was lost is the same one, until the platform has
 * sent it back. `list` has the former ones, the newest first.
 */
export function useWithdrawal(path: string, list: string) {
  const { getRequest, postRequest } = useRequest()
  return async (amount: string, sent: Data, asked: Data = {}) => {
    await forgetEnded(path, async () => {
      const query = { ...asked, page: 1, limit: 10 }
      const reply = await getRequest<Withdrawal[] | { list?: Withdrawal[] } | null>(list, query)
      const answer = reply.ok ? reply.data : null
      const rows = (Array.isArray(answer) ? answer : answer?.list) ?? []
      const latest = rows.find(({ money }) => cents(money) === cents(amount))
      return same(latest?.state, SENT_BACK)
    })
    return postRequest(path, sent)
  }
}
