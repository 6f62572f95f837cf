import { computed, ref } from 'vue'
import { showToast } from '@/kit/dialogs'
import { onShow, thisPage } from '@/kit/page'
import type { Loose } from '@/records/loose'
import { isOn, same } from '@/rules/loose'
import { checkPaySuccess, getStorage, isAuth, payOrder, type Reply } from '@/utils/request'
import { throttle } from '@/utils/util'
import { useAction } from '../action'
import { useTurns } from '../latest'
import { useRequest } from '../request'

/** Whose share has led to an order; nobody's own. */
export function sharerOfOrder(): Loose | undefined {
  const sharer = getStorage<Loose>('pidCode')
  return sharer && !same(sharer, isAuth()) ? sharer : undefined
}

/**
 * An order that its page makes once. From the first answer on the page holds its id and goes on with
 * the same order, never with a second one.
 */
export function useSavedOrder(
  save: () => Promise<Reply<Loose>>,
  goOn: (id: Loose) => Promise<unknown>,
) {
  const orderId = ref<Loose>()
  const { run, busy } = useAction(async () => {
    if (!orderId.value) {
      const reply = await save()
      if (!reply.ok) return void (reply.status || showToast('网络不给力，订单还没有提交，请重试'))
      orderId.value = reply.data
    }
    await goOn(orderId.value)
  })
  /** What the order says can no longer be changed: it is being saved, or it is made. */
  const isFixed = computed(() => busy.value || !!orderId.value)
  return { orderId, isFixed, busy, submit: throttle(run, 3000) }
}

interface Order {
  /** Saves the order; the answer is its id. */
  save: () => Promise<Reply<Loose>>
  /** What the wallet gives. */
  balance?: () => Loose
  paid: (id: Loose) => void
  unpaid: (id: Loose) => void
}

/**
 * An order that is paid on the page that makes it, until it is paid. Where its buyer may choose anew
 * instead, `unpaid` lets it go.
 */
export function useHeldOrder({ save, balance, paid, unpaid }: Order) {
  const page = thisPage()
  const { postRequest } = useRequest()
  const takeTurn = useTurns()
  /** The order that was made last; whoever was let go may have paid it all the same. */
  let latest: Loose | undefined

  const { orderId, isFixed, busy, submit } = useSavedOrder(save, async (id) => {
    latest = id
    takeTurn()
    if ((await payOrder(id, { balance: balance?.() })) === 'paid') settle(true, id)
  })

  /** Each showing asks anew: a check that hangs keeps nobody waiting who has paid since. */
  async function check(id: Loose): Promise<void> {
    const isMine = takeTurn()
    const isPaid = (await checkPaySuccess(id)) || (await isPaidAfterAll(id))
    if (!isMine()) return
    if (isPaid === undefined) showToast('网络不给力，暂时无法确认支付结果')
    else settle(isPaid, id)
  }
  onShow(() => void (latest && !busy.value && check(latest)))

  /** The last word after a wait in vain; nothing when the server cannot be reached. */
  async function isPaidAfterAll(id: Loose): Promise<boolean | undefined> {
    const reply = await postRequest<{ isSuccess?: boolean }>('/api/order/check', { id })
    return reply.ok ? isOn(reply.data?.isSuccess) : undefined
  }

  /** Where the order goes on; a page that was left meanwhile leads nowhere any more. */
  function settle(isPaid: boolean, id: Loose): void {
    if (!page.isTop) return
    if (isPaid) paid(id)
    else unpaid(id)
  }

  /** The next tap makes another order. */
  const letGo = () => void (orderId.value = undefined)

  return { orderId, isFixed, busy, submit, letGo }
}
