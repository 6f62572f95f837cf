import { ref } from 'vue'
import { navigateTo } from '@/kit/pages'
import type { Activity } from '@/records/activity'
import type { Loose } from '@/records/loose'
import type { ActivityKind } from '@/rules/activity/activities'
import { same } from '@/rules/loose'
import { askTwice } from '@/utils/request'
import { isRefusal } from '@/utils/request/reply'
import { useLatest } from '../latest'
import { useRequest } from '../request'

/** What the answer to "does he take part" says. */
interface Participation {
  state?: Loose
  id?: Loose
}

type Offered = Pick<Activity, 'id' | 'actId' | 'productId' | 'skuId'>

/** What a customer does in a group-buy or a bargain: he starts one, takes part, and buys his one piece. */
export function useOwnParty({ type, orderType }: ActivityKind) {
  const { getRequest, postRequest } = useRequest()
  /** The id of the one that he has started on this offer. */
  const own = ref<Loose>()

  const ask = useLatest(({ id, actId, productId }: Offered, isAwaited: boolean) =>
    getRequest<Participation | null>(
      '/api/activity/participationActivity',
      { acpId: id, actId, productId, type, initOrPart: 1 },
      isAwaited,
    ),
  )
  /**
   * Answers whether there is an answer now, if only a refusal; whoever waits for it (`isAwaited`) has been
   * told why not.
   */
  async function askOwn(offered: Offered, isAwaited = false): Promise<boolean> {
    const reply = await askTwice(() => ask(offered, isAwaited))
    own.value = reply.ok && same(reply.data?.state, 1) ? reply.data!.id : undefined
    return reply.ok || isRefusal(reply)
  }

  /** Answers whether he has helped this one, or nothing where the question failed. */
  async function hasHelped(
    { id, actId, productId }: Offered,
    superiorId: Loose,
    isAwaited = false,
  ): Promise<boolean | undefined> {
    const asked = { acpId: id, actId, productId, type, initOrPart: 2, superiorId }
    const reply = await getRequest<Participation | null>(
      '/api/activity/participationActivity',
      asked,
      isAwaited,
    )
    return reply.ok ? same(reply.data?.state, 1) : undefined
  }

  /** Starts one, and answers its id; or helps the one that `superiorId` names, and answers how much. */
  async function create(acpId: Loose, superiorId?: Loose): Promise<Loose | undefined> {
    const reply = await postRequest<Loose | null>(
      '/api/activity/createActivityPurchaseRecords',
      { acpId, type, superiorId },
      true,
    )
    return (reply.ok && reply.data) || undefined
  }

  /**
   * One piece at the price of this group or bargain. `pay` brings the buyer back to this page. Answers
   * whether he may still have it.
   */
  async function buyOne(
    { id, productId, skuId }: Offered,
    aprId: Loose,
    { merchantId, shopId }: { merchantId?: Loose; shopId?: Loose },
    pay?: 1,
  ): Promise<boolean> {
    const store = merchantId ? { merchantId, shopId: shopId || undefined } : {}
    const bought = { skuId, quantity: 1, productId, aprId, activityId: id, ...store }
    const reply = await postRequest<string>('/api/purchase/direct/buy', bought, true)
    if (!reply.ok) return false
    navigateTo('/product/subOrder/subOrder', {
      ids: reply.data,
      orderType,
      aprId,
      activityId: id,
      pay,
      ...store,
    })
    return true
  }

  return { own, askOwn, hasHelped, create, buyOne }
}
