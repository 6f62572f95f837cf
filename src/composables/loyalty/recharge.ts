import { showToast } from '@/kit/dialogs'
import { onShow, thisPage } from '@/kit/page'
import type { Loose } from '@/records/loose'
import { pollPayment, type Data } from '@/utils/request'
import { balancePay } from '@/utils/route'
import { useAction } from '../action'
import { useRequest } from '../request'

interface Recharge {
  /** An offer or an amount; none where its user has been told what stands against it. */
  order: () => Data | false
  /** Told where the platform makes no order of it. */
  failure: string
  /** The money was given: `isLate` where that was known only when its user came back. */
  paid: (isLate: boolean) => unknown
  /** Perhaps it was given; the user has been told so. */
  unconfirmed: () => unknown
}

/** Puts money into the wallet. What is not confirmed is asked about until it is, also after a reload. */
export function useRecharge({ order, failure, paid, unconfirmed }: Recharge) {
  const page = thisPage()
  const { postRequest } = useRequest()
  let logsId = page.keep<Loose>('recharge', (): Loose | undefined => logsId).former

  const { run: recharge, busy } = useAction(async () => {
    const sent = order()
    if (!sent || (await hasArrived())) return
    const reply = await postRequest<Loose>('/api/rrLogs/rechargeDecision', sent)
    if (!reply.ok) return
    if (!reply.data) return showToast(failure)
    logsId = reply.data
    const end = await balancePay(logsId, '4')
    if (end !== 'unconfirmed') logsId = undefined
    if (end === 'paid') await paid(false)
    if (end !== 'unconfirmed') return
    showToast('充值结果确认中，请稍后查看余额')
    await unconfirmed()
  })

  /** Whether the former one is paid after all; its user is told. */
  async function hasArrived(): Promise<boolean> {
    const asked = logsId
    if (!asked) return false
    const poll = { every: 300, answers: 5, text: '载入中...' }
    const data = { logsId: asked }
    const isPaid = await pollPayment({ path: '/api/rrLogs/check', data, ...poll })
    // Its showing and a tap may both have asked.
    if (isPaid && logsId === asked) {
      logsId = undefined
      await paid(true)
    }
    return isPaid
  }
  const ask = () => void (!busy.value && page.isTop && hasArrived())
  onShow(ask)
  // A part of the page that comes when it has been shown.
  if (page.isLoaded) ask()

  return { recharge, busy }
}
