import { computed, ref } from 'vue'
import { showToast } from '@/kit/dialogs'
import { onShow, thisPage } from '@/kit/page'
import { redirectTo } from '@/kit/pages'
import type { Loose } from '@/records/loose'
import { same } from '@/rules/loose'
import {
  checkPaySuccess,
  getStorage,
  isAuth,
  isPaidNow,
  payOrder,
  receipt,
  type Door,
  type Reply,
} from '@/utils/request'
import { useAction } from '../action'
import { useTurns } from '../latest'

/** Whose share has led to an order; nobody's own. */
export function sharerOfOrder(): Loose | undefined {
  const sharer = getStorage<Loose>('pidCode')
  return sharer && !same(sharer, isAuth()) ? sharer : undefined
}

/**
 * An order that its page makes once. From the first answer on the page holds its id and goes on with
 * the same order, never with a second one, also when the phone has loaded the app anew. A page that no
 * longer knows then what was ordered gives `open`: the order's own page tells how it stands.
 */
export function useSavedOrder(
  save: () => Promise<Reply<Loose>>,
  goOn: (id: Loose) => Promise<unknown>,
  open?: (id: Loose) => void,
) {
  const orderId = ref<Loose>()
  const kept: { former?: Loose; end: () => void } = thisPage().keep(
    'order',
    () => orderId.value ?? kept.former,
  )
  if (open) onShow(() => void (kept.former && open(kept.former)))
  else {
    orderId.value = kept.former
    delete kept.former
  }
  let last = -Infinity
  const { run, busy } = useAction(async () => {
    if (!orderId.value) {
      const reply = await save()
      if (!reply.ok) {
        last = -Infinity
        if (reply.why === 'lost' && !reply.message) showToast('网络不给力，订单还没有提交，请重试')
        return
      }
      orderId.value = reply.data
    }
    await goOn(orderId.value)
  })
  /** What the order says can no longer be changed: it is being saved, or it is made. */
  const isFixed = computed(() => busy.value || !!orderId.value)
  /** A tap soon after another one is a slip, unless that one was refused. */
  function submit(): void {
    const now = performance.now()
    if (now - last <= 3000) return
    last = now
    void run()
  }
  return { orderId, isFixed, busy, submit, forget: kept.end }
}

/** The page of an order that is told of by none of its own. */
export const openOrder = (id: Loose) => redirectTo('/mine/orderDet/orderDet', { id })

const UNKNOWN = '网络不给力，暂时无法确认支付结果'

interface Order {
  /** Saves the order; the answer is its id. */
  save: () => Promise<Reply<Loose>>
  /** What the wallet gives. */
  balance?: () => Loose
  /** A `receipt` is paid at a counter, by phone. */
  door?: () => Door
  paid: (id: Loose) => void
  unpaid: (id: Loose) => void
  /** In place of both, where the phone has loaded the app anew and the page can't go on by itself. */
  open?: (id: Loose) => void
}

/**
 * An order that is paid on the page that makes it, until it is paid. Where its buyer may choose anew
 * instead, `unpaid` lets it go.
 */
export function useHeldOrder({ save, balance, door = () => 'order', paid, unpaid, open }: Order) {
  const page = thisPage()
  const takeTurn = useTurns()
  /** The money may have been given, though the server has not heard of it: nobody pays anew. */
  const isUnconfirmed = ref(false)

  const { orderId, isFixed, busy, submit, forget } = useSavedOrder(save, async (id) => {
    latest = id
    takeTurn()
    if (isUnconfirmed.value) return check(id)
    const isReceipt = door() === 'receipt'
    const end = await (isReceipt ? receipt(id) : payOrder(id, { balance: balance?.() }))
    isUnconfirmed.value = end === 'unconfirmed'
    if (end === 'paid') settle(true, id)
    // The next tap orders anew.
    if (end === 'gone') await giveUp()
  })
  const former = orderId.value
  /** The order that was made last; whoever was let go may have paid it all the same. */
  let latest = former

  /** Each showing asks anew: a check that hangs keeps nobody waiting who has paid since. */
  async function check(id: Loose): Promise<void> {
    const isMine = takeTurn()
    const isPaid = (await checkPaySuccess(id, door())) || (await isPaidNow(id, door()))
    if (!isMine()) return
    isUnconfirmed.value = isPaid === undefined
    if (isPaid === undefined) showToast(UNKNOWN)
    else settle(isPaid, id)
  }
  onShow(() => void (latest && !busy.value && check(latest)))

  /** Where the order goes on; a page that was left meanwhile leads nowhere any more. */
  function settle(isPaid: boolean, id: Loose): void {
    if (!page.isTop) return
    if (open && id === former) return open(id)
    if (!isPaid) return unpaid(id)
    latest = undefined
    forget()
    paid(id)
  }

  /** Why nothing of the order can be changed any more. */
  const notice = computed(() =>
    orderId.value ? '订单已提交，内容不能再修改，请完成支付' : undefined,
  )

  /** The next tap makes another order. */
  function letGo(): void {
    orderId.value = undefined
    isUnconfirmed.value = false
  }

  /** Before another order takes its place the server has to say that the former one isn't paid. */
  async function giveUp(): Promise<boolean> {
    const id = orderId.value
    const isPaid = id ? await isPaidNow(id, door()) : false
    if (isPaid === undefined) showToast(UNKNOWN)
    else if (isPaid) settle(true, id!)
    else letGo()
    return isPaid === false
  }

  /** Goes on with an order that was made before the page was opened, unless the server knows it as paid. */
  async function takeUp(id: Loose): Promise<boolean | undefined> {
    orderId.value = id
    const isPaid = await isPaidNow(id, door())
    isUnconfirmed.value = isPaid === undefined
    if (isPaid) letGo()
    return isPaid
  }

  return { orderId, notice, isFixed, busy, isUnconfirmed, submit, letGo, giveUp, takeUp }
}
