import { computed } from 'vue'
import { hasSettings, storedConfig } from '@/app/config'
import { showModal, showToast } from '@/kit/dialogs'
import type { Coupon } from '@/records/coupon'
import type { Loose } from '@/records/loose'
import { isOn } from '@/rules/loose'
import { cents, yuan } from '@/rules/money'
import { hasWallet, takesPoints } from '@/rules/order/checkout'
import { orderAmounts, type OrderAmounts, type OrderInputs } from '@/rules/order/orderAmounts'
import { useKept } from '../kept'
import { useAskedMeans } from './askedMeans'

/** What a page keeps of the coupons and balances that its order may use; the coupon page reads and writes it. */
export const amountFields = () => ({
  /** The coupons that suit the order. */
  couponList: [] as Coupon[],
  /** Which of them is used: the first one, until the buyer says otherwise; false for none. */
  couponIndex: 0 as number | false,
  /** Points at hand, and whether they are used. */
  userJf: 0,
  jfChecked: true,
  userMoney: '',
  checked: false,
  kybalance: '',
  kychecked: false,
})

interface Order {
  rows: OrderInputs['rows']
  /** Left out where nothing is brought. */
  freight?: Loose
  /** Decides whether points are worth money; left out where they never are. */
  orderType?: Loose
  isPoints?: boolean
  /** What it has said when it was saved stays: a balance that arrives later changes nothing. */
  isFixed?: boolean
}

/**
 * What an order comes to, with the coupon, the points and the balances that its buyer uses. Not every
 * kind of order can be paid with what he has paid in elsewhere (`takesOffline`).
 */
export function useOrderAmounts(
  data: ReturnType<typeof amountFields>,
  order: () => Order,
  { takesOffline = true } = {},
) {
  useKept(data, ['couponIndex', 'jfChecked'])
  const balances = useKept(data, ['checked', 'kychecked'])
  const coupon = computed(() =>
    data.couponIndex === false ? undefined : data.couponList[data.couponIndex],
  )
  const usesPoints = computed(() => takesPoints(storedConfig(), order().orderType))
  const amounts = computed<OrderAmounts>((former) => {
    const { isFixed, ...inputs } = order()
    if (isFixed && former) return former
    return orderAmounts({
      ...inputs,
      coupon: coupon.value,
      points:
        usesPoints.value && data.jfChecked
          ? { held: data.userJf, ratio: storedConfig().Deduction_Ratio }
          : undefined,
      wallet: data.checked && hasWallet(storedConfig()) ? data.userMoney : undefined,
      offline: data.kychecked ? data.kybalance : undefined,
    })
  })

  /** What of it the order's record says. */
  const used = () => ({
    couponId: amounts.value.coupon === undefined ? undefined : coupon.value?.id,
    payIntegral: amounts.value.points === undefined ? undefined : 1,
    balancePayMoney: data.checked ? yuan(amounts.value.wallet ?? 0) : undefined,
    offlinePaymentMoney: data.kychecked ? yuan(amounts.value.offline ?? 0) : undefined,
  })

  // What the buyer may use

  const { ask, missing, lost: lostMeans, drop } = useAskedMeans()
  /** The coupons for purchase rows, or for so many of a bundle at its price. */
  const loadCoupon = (goods: {
    ids: string
    merchantId?: Loose
    mergePriceId?: Loose
    quantity?: Loose
  }) => ask('优惠券', ['/api/v3/coupon/use', goods], takeCoupons)

  function takeCoupons(coupons: Coupon[] | null): void {
    const chosen = coupon.value
    data.couponList = (coupons ?? []).filter(({ isUse }) => isOn(isUse))
    // The buyer's own choice stays, wherever it stands by now.
    if (data.couponIndex && chosen)
      data.couponIndex = Math.max(
        0,
        data.couponList.findIndex(({ id }) => id === chosen.id),
      )
  }

  /** The order is somebody else's now: neither these coupons nor those on their way are his. */
  function dropCoupons(): void {
    drop('优惠券')
    Object.assign(data, { couponList: [], couponIndex: 0 })
  }

  const loadPoints = () =>
    ask('积分', ['/api/integral/returnIntegral'], (points: Loose) => {
      data.userJf = Number(points) || 0
    })

  /**
   * What the buyer keeps with the tenant is used without asking, the wallet before the rest. Called
   * again when the configuration has come, it asks for what that has switched on since.
   */
  async function loadBalances(): Promise<void> {
    const config = storedConfig()
    const isNew = (means: string) => !asked.has(means) && !!asked.add(means)
    await Promise.all([
      hasWallet(config) &&
        isNew('wallet') &&
        ask('余额', ['/api/rrLogs/extendNew', {}, 'post'], takeWallet),
      takesOffline &&
        isOn(config.is_open_OfflinePayment) &&
        isNew('offline') &&
        ask('线下余额', ['/api/order/userInformation', {}, 'post'], takeOffline),
      usesPoints.value && isNew('points') && loadPoints(),
    ])
  }
  const asked = new Set<string>()

  function takeWallet(held: { all?: Loose } | null): void {
    data.userMoney = yuan(cents(held?.all))
    if (cents(data.userMoney) > 0) suggestBalance({ checked: true, kychecked: false })
  }
  function takeOffline(held: { kybalance?: Loose } | null): void {
    data.kybalance = yuan(cents(held?.kybalance))
    if (!(cents(data.userMoney) > 0)) suggestBalance({ kychecked: cents(data.kybalance) > 0 })
  }
  /** An order uses one of them: who has chosen, or wants none, is offered no other. */
  const suggestBalance = (use: Partial<Pick<typeof data, 'checked' | 'kychecked'>>) =>
    void (balances.isTouched() || balances.suggest(use))

  /** Whether the sum counts all that the buyer may use, or he orders without what can't be had. */
  async function hasAskedMeans(needsPoints = false): Promise<boolean> {
    const lost = await missing()
    if (!lost.length) return true
    if (needsPoints && lost.includes('积分'))
      return showToast('网络不给力，积分没有加载出来，请重试')
    const answer = await showModal({
      content: `${lostMeans.value}没有加载出来，现在下单就用不上了`,
      confirmText: '仍然下单',
      cancelText: '稍后再试',
    })
    return answer.confirm
  }

  /** The same where he may use his balances: without settings nobody knows which of them. */
  async function hasAskedBalances(needsPoints = false): Promise<boolean> {
    if (!(await hasSettings())) return false
    await loadBalances()
    return hasAskedMeans(needsPoints)
  }

  return {
    amounts,
    used,
    usesPoints,
    loadCoupon,
    dropCoupons,
    loadPoints,
    loadBalances,
    lostMeans,
    hasAskedMeans,
    hasAskedBalances,
  }
}
