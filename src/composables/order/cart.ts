import { computed } from 'vue'
import { useConfig } from '@/app/config'
import { useKept } from '@/composables/kept'
import { showModal, showToast } from '@/kit/dialogs'
import { onHide, onLoad, onShow, usePage } from '@/kit/page'
import type { Query } from '@/kit/pages'
import { navigateTo } from '@/kit/pages'
import type { Loose } from '@/records/loose'
import type { Purchase } from '@/records/purchase'
import type { Store } from '@/records/store'
import { activityBy } from '@/rules/activity/activities'
import { isOn, same } from '@/rules/loose'
import {
  choose,
  chosenRows,
  groupRows,
  hindrance,
  isWhole,
  settle,
  totalsOf,
  type CartGroup,
  type CartRow,
  type RememberedRow,
  type Tap,
} from '@/rules/order/cart'
import { getStorage, isLogins, postRequest as send } from '@/utils/request'
import { useAction } from '../action'
import { useLatest } from '../latest'
import { useRequest } from '../request'
import { useSavedValues } from '../savedValues'

interface CartOptions {
  /**
   * What is chosen outlives the page; every kind of cart remembers its own. Without it each showing
   * begins with nothing chosen.
   */
  memory?: { rows: RememberedRow[] }
  /** Where a row leads that belongs to no activity. */
  productPage: string
  /** Makes an order of what is chosen. */
  orderPage: string
  /** 2: what staff have put aside for a customer. */
  addType?: 2
  /** Goods, services and activities may be chosen together. */
  mixesKinds?: boolean
  /** The cart of the points shop alone. */
  isPointsShop?: boolean
  /** Rows that stand together, what a tap chooses, and what is ordered: otherwise the mall's rules. */
  group?: typeof groupRows
  choose?: typeof choose
  settle?: typeof settle
}

/** A page with a cart: its rows by store, what is chosen of them, and what can be done to them. */
export function useCart({
  memory,
  productPage,
  orderPage,
  addType,
  mixesKinds,
  isPointsShop = false,
  ...rules
}: CartOptions) {
  const { data, page } = usePage({
    query: {} as Query,
    /** The cart of the points shop; it ends when the page is covered. */
    integralshop: isPointsShop,
    isLogin: false,
    /** The current store: it sells what belongs to no other. */
    merchant: undefined as Store | undefined,
    pageList: [] as CartGroup[],
    isEdit: false,
    ishow: false,
    hasFailed: false,
  })
  const { getRequest, postRequest } = useRequest()
  const { config, fetchConfig } = useConfig()

  const { group = groupRows, choose: chooseBy = choose, settle: settleBy = settle } = rules
  const remembered = memory ?? { rows: [] }
  useKept(remembered, undefined, { whole: ['rows'] })

  const chosen = computed(() => chosenRows(data.pageList))
  const totals = computed(() => totalsOf(chosen.value))
  const isAll = computed(() => data.pageList.length > 0 && data.pageList.every(isWhole))

  onLoad((query) => {
    data.query = { ...query }
    data.integralshop = isPointsShop || isOn(query.integralshop)
  })
  onShow(() => {
    void fetchConfig()
    data.isLogin = isLogins()
    data.merchant = getStorage<Store | ''>('MERCHANT') || undefined
    if (data.isEdit) edit()
    if (!memory) remembered.rows = []
    if (data.isLogin) void getList()
    else data.pageList = []
  })
  onHide(() => {
    data.integralshop = isPointsShop
    delete data.query.integralshop
  })

  const askForRows = useLatest(() =>
    getRequest<Purchase[] | null>('/api/purchase/list', {
      purchaseType: data.integralshop ? 2 : 1,
      merchantId: data.merchant?.id,
      addType,
    }),
  )

  async function getList(): Promise<void> {
    const reply = await askForRows()
    data.hasFailed = !reply.ok
    if (!reply.ok) return
    const rows = (reply.data ?? []).filter(
      ({ productType }) => !data.integralshop || same(productType, 2),
    )
    data.pageList = group(rows, remembered.rows, data.merchant)
    data.ishow = !data.pageList.length
  }

  function select(rows: CartRow[]): void {
    for (const { list } of data.pageList) {
      for (const row of list) row.isActive = rows.includes(row)
    }
    remembered.rows = rows.map(({ id, deliverWay }) => ({ id, deliverWay }))
  }

  /** A tap on a row's mark, on a group's, or on that of everything. */
  function checkProduct(tap: Tap = {}): void {
    const { chosen, refusal } = chooseBy(data.pageList, tap, { isEdit: data.isEdit, mixesKinds })
    select(chosen)
    showToast(refusal)
  }

  function edit(): void {
    data.isEdit = !data.isEdit
    // What was chosen for deletion is not remembered for an order, nor ordered where it can't be had.
    if (!memory)
      return data.isEdit ? undefined : select(chosen.value.filter((row) => !hindrance(row)))
    if (data.isEdit) memory.rows = []
    else select([])
  }

  const quantities = useSavedValues(async (id: number, quantity: number) => {
    const { skuId } = rowOf(id) ?? {}
    // The latest quantity arrives also when the cart has been left meanwhile.
    const reply = await send('/api/purchase/quantity', { id, skuId, quantity })
    const row = rowOf(id)
    if (reply.ok && row) row.quantity = quantity
    if (reply.ok) void getList()
    return reply.ok
  })
  const rowOf = (id: number) =>
    data.pageList.flatMap(({ list }) => list).find((row) => row.id === id)
  /** What the customer wants, also before the server has taken it. */
  const quantityOf = ({ id, quantity }: CartRow) => quantities.unsaved.get(id) ?? quantity
  function adjustmentQuantity(row: CartRow, quantity: number): void {
    if (quantity !== quantityOf(row)) quantities.put(row.id, quantity)
  }

  const { run: deleteCart } = useAction(async () => {
    const rows = chosen.value
    if (!rows.length) return showToast('请选择删除项')
    if (!(await showModal({ content: '确定删除该商品' })).confirm) return
    const ids = rows.map(({ id }) => id).join()
    const reply = await postRequest('/api/purchase/deletes', { ids })
    if (!reply.ok) return
    remembered.rows = []
    data.pageList = data.pageList
      .map((group) => ({ ...group, list: group.list.filter((row) => !rows.includes(row)) }))
      .filter(({ list }) => list.length)
    data.ishow = !data.pageList.length
  })

  /** A customer who is bound to a store orders there, whatever he has chosen. */
  const { run: settlement, busy: isSettling } = useAction(async (boundStore?: Loose) => {
    if (!(await quantities.areSaved(chosen.value.map(({ id }) => id)))) return
    const { order, refusal, isModal } = settleBy(data.pageList, {
      config: config.value,
      isPoints: data.integralshop,
      boundStore,
      mixesKinds,
    })
    if (order) navigateTo(orderPage, order)
    else if (isModal) void showModal({ content: refusal, showCancel: false })
    else showToast(refusal)
  })

  function toDetail({ productId, activityType, activityProductId, merchantId }: Purchase): void {
    if (!Number(activityType)) navigateTo(productPage, { id: productId, merchantId })
    const activity = activityBy('type', activityType)
    if (activity)
      navigateTo(activity.detail, { acid: activityProductId, id: productId, merchantId })
  }

  return {
    data,
    page,
    totals,
    isAll,
    getList,
    checkProduct,
    edit,
    quantityOf,
    adjustmentQuantity,
    deleteCart,
    settlement,
    isSettling,
    toDetail,
  }
}
