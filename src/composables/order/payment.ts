import { computed, reactive } from 'vue'
import { showToast } from '@/kit/dialogs'
import { onShow, thisPage } from '@/kit/page'
import { redirectTo } from '@/kit/pages'
import type { Loose } from '@/records/loose'
import { same } from '@/rules/loose'
import {
  getStorage,
  hasPaid,
  isAuth,
  payOrder,
  type PaidCheck,
  type PaymentEnd,
  type Reply,
} from '@/utils/request'
import { useTurns } from '../latest'

/** Whose share has led to an order; nobody's own. */
export function sharerOfOrder(): Loose | undefined {
  const sharer = getStorage<Loose>('pidCode')
  return sharer && !same(sharer, isAuth()) ? sharer : undefined
}

/** The page of an order that is told of by none of its own. */
export const openOrder = (id: Loose) => redirectTo('/mine/orderDet/orderDet', { id })

/** Where a payment stands: how it has ended last, once it was begun. */
type Stage =
  /** The next tap makes another order. */
  | 'new'
  /** A tap waits for what the order still lacks. */
  | 'preparing'
  | 'making'
  | 'paying'
  | PaymentEnd

interface State {
  is: Stage
  id?: Loose
}

interface Payment {
  /** Whether all is there that the order needs; its user has been told what isn't. */
  ready?: () => boolean | Promise<boolean>
  /** What the screen says that it costs. */
  sum?: () => unknown
  /** Makes what is paid; the answer is its id. Left out where it is there already, and goes by `pay(id)`. */
  make?: () => Promise<Reply<Loose>>
  /** Begins its payment. */
  start?: (id: Loose) => Promise<PaymentEnd>
  /** Asks the server whether it is paid; `false` where its page needn't know. */
  check?: PaidCheck | false
  paid?: (id: Loose) => unknown
  /** It isn't paid after all. The next tap pays the same order, unless this lets it go. */
  unpaid?: (id: Loose) => unknown
  /** The money was given, and the server has not heard of it. */
  unconfirmed?: (id: Loose) => unknown
  /** In place of all three, where the phone has loaded the app anew and the page can't go on by itself. */
  open?: (id: Loose) => unknown
}

const UNKNOWN = '暂时无法确认支付结果，请稍后重试'

/**
 * What is made once, and paid until it is paid. From the first answer on the page holds its id and goes on
 * with the same order, never with a second one, also when the phone has loaded the app anew.
 *
 * Nobody pays what he hasn't read: it may cost what the screen shows at the tap. Nobody pays twice: where
 * the money may have been given, the server is asked before anything begins anew.
 */
export function usePayment({ ready, sum, make, start = payOrder, ...payment }: Payment) {
  const { check = hasPaid.order, paid, unpaid, unconfirmed, open } = payment
  const page = thisPage()
  const takeTurn = useTurns()
  const former = page.keep('order', (): State | undefined =>
    state.id === undefined || state.is === 'paid' ? undefined : state,
  ).former
  /** The id stays when an order was let go: its buyer may have paid it all the same. */
  const state: State = reactive(former ? { ...former } : { is: 'new' })
  // What was under way when the phone dropped the app has no answer any more.
  let wasDropped = state.is === 'paying'
  if (wasDropped) state.is = 'lost'
  const isMade = computed(() => !['new', 'preparing', 'making'].includes(state.is))
  const orderId = computed(() => (isMade.value ? state.id : undefined))
  const isUnconfirmed = computed(() => state.is === 'unconfirmed')
  const busy = computed(() => ['preparing', 'making', 'paying'].includes(state.is))

  let lastTap = -Infinity
  /** A tap soon after another one is a slip, unless that one was refused. */
  async function submit(): Promise<void> {
    const now = performance.now()
    if (busy.value || now - lastTap <= 3000) return
    lastTap = now
    try {
      await run()
    } finally {
      // Whatever has broken, the next tap goes on from there.
      if (busy.value) state.is = state.is === 'paying' ? 'lost' : 'new'
      if (['new', 'unpaid', 'lost'].includes(state.is)) lastTap = -Infinity
    }
  }

  /** Pays what is there already; another one than before takes its place. */
  async function pay(id: Loose): Promise<void> {
    if (busy.value) return
    if (!isMade.value || !same(state.id, id)) Object.assign(state, { is: 'unpaid', id })
    lastTap = -Infinity
    await submit()
  }

  async function run(): Promise<void> {
    const isInDoubt = state.is === 'lost' || state.is === 'unconfirmed'
    if (isInDoubt && !(await isToBegin())) return
    if (!isMade.value && !(await isOrdered())) return
    const id = state.id!
    takeTurn()
    state.is = 'paying'
    const end = await start(id)
    state.is = end
    if (end === 'paid') await settle(true, id)
    else if (end === 'unconfirmed') await unconfirmed?.(id)
    else if (end === 'gone' && make) await giveUp()
  }

  async function isOrdered(): Promise<boolean> {
    if (!make) return false
    state.is = 'preparing'
    const shown = JSON.stringify(sum?.())
    if (ready && !(await ready())) return false
    // He has gone on to another page meanwhile, to choose something there.
    if (!page.isTop) return false
    if (JSON.stringify(sum?.()) !== shown) return showToast('金额有变化，请确认后再提交')
    state.is = 'making'
    const reply = await make()
    if (reply.ok) state.id = reply.data
    else if (reply.why === 'lost' && !reply.message) showToast('网络不给力，订单还没有提交，请重试')
    return reply.ok
  }

  /** Where a payment may have begun unheard, the server says first how it stands. Answers whether to go on. */
  async function isToBegin(): Promise<boolean> {
    const { is, id } = state
    if (!check || id === undefined) return true
    if (is === 'unconfirmed') {
      await ask(id)
      return state.is === 'new' || (state.is === 'unpaid' && !unpaid)
    }
    const isPaid = await check(id)
    if (isPaid === undefined) showToast(UNKNOWN)
    if (isPaid) await settle(true, id)
    return isPaid === false
  }

  /** Each showing asks anew: a check that hangs keeps nobody waiting who has paid since. */
  async function ask(id: Loose): Promise<void> {
    const isMine = takeTurn()
    const isPaid = check && (await check(id, true))
    if (!isMine()) return
    if (isPaid !== undefined) return void (await settle(isPaid, id))
    state.is = 'unconfirmed'
    showToast(UNKNOWN)
  }

  async function askOnReturn(): Promise<void> {
    const { is, id } = state
    if (id === undefined || busy.value || is === 'paid') return
    if (is === 'cashier' || (is === 'unconfirmed' && make)) return ask(id)
    // What wasn't made here may have been paid elsewhere since: that leads nobody away from this page.
    if (!make && !wasDropped) return
    wasDropped = false
    // Nobody waits for money that comes after all.
    const isMine = takeTurn()
    const isPaid = !!check && !!(await check(id))
    if (isMine() && (isPaid || opensBy(id))) await settle(isPaid, id)
  }
  onShow(() => void askOnReturn())
  // A part of the page that comes when it has been shown.
  if (page.isLoaded) void askOnReturn()

  const opensBy = (id: Loose) => !!open && id === former?.id

  /** Where it goes on; a page that was left meanwhile leads nowhere any more. */
  async function settle(isPaid: boolean, id: Loose): Promise<void> {
    if (!page.isTop) return void (isMade.value && (state.is = 'cashier'))
    if (opensBy(id)) return void open!(id)
    if (isMade.value) state.is = isPaid ? 'paid' : 'unpaid'
    else if (isPaid) delete state.id
    await (isPaid ? paid?.(id) : unpaid?.(id))
  }

  /** The next tap makes another order. */
  function letGo(): void {
    if (state.is === 'paid') delete state.id
    state.is = 'new'
    lastTap = -Infinity
  }

  /** Before another order takes its place the server has to say that the former one isn't paid. */
  async function giveUp(): Promise<boolean> {
    if (busy.value) return false
    const id = orderId.value
    const isPaid = id !== undefined && check ? await check(id) : false
    if (isPaid === undefined) showToast(UNKNOWN)
    else if (isPaid) await settle(true, id!)
    else letGo()
    return isPaid === false
  }

  /** Goes on with an order that was made before the page was opened, unless the server knows it as paid. */
  async function takeUp(id: Loose): Promise<boolean | undefined> {
    Object.assign(state, { is: 'preparing', id })
    const isPaid = check ? await check(id) : false
    state.is = isPaid === undefined ? 'unconfirmed' : isPaid ? 'new' : 'unpaid'
    return isPaid
  }

  return {
    state,
    orderId,
    /** What the order says can no longer be changed: it is being made, or it is made. */
    isFixed: computed(() => isMade.value || state.is === 'making'),
    /** Why nothing of it can be changed any more. */
    notice: computed(() => (isMade.value ? '订单已提交，内容不能再修改，请完成支付' : undefined)),
    isUnconfirmed,
    busy,
    submit,
    pay,
    letGo,
    giveUp,
    takeUp,
  }
}
