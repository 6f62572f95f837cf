import { computed, ref } from 'vue'
import { showToast } from '@/kit/dialogs'
import type { Loose } from '@/records/loose'
import type { Purchase } from '@/records/purchase'
import { deliveryOf, isCrossBorder } from '@/rules/delivery'
import { isOn, same } from '@/rules/loose'
import { orderAmounts } from '@/rules/order/orderAmounts'
import { orderTypes } from '@/rules/orderTypes'
import { storeIds } from '@/utils/merchant'
import { type Data, type Reply } from '@/utils/request'
import { failure, type Failure } from '@/utils/request/reply'
import { useKept } from '../kept'
import { useLatest } from '../latest'
import { useRequest } from '../request'
import { sharerOfOrder } from './payment'
import type { storeFields } from './servingStore'

export const rowFields = () => ({
  pageList: [] as Purchase[],
  /** Of a buyer of goods from abroad, as his papers have it. */
  hwgName: '',
  cardNo: '',
  note: '',
  isShowView: false,
})

type Fields = ReturnType<typeof rowFields> & ReturnType<typeof storeFields>

interface ByStaff {
  addType?: 2
  /** The customer that it is for, where it is somebody else's: the prices are his. */
  userId?: () => number | undefined
}

function costOf(rows: Purchase[]): string {
  const { goods, deposit, integral } = orderAmounts({ rows })
  return [goods, deposit, integral].join()
}

/** The purchase rows that a page makes an order of, and what they say of it. */
export function useOrderRows(data: Fields, { addType, userId }: ByStaff = {}) {
  const { read, postRequest } = useRequest()
  const hasFailed = ref(false)
  const failed = ref<Failure>()
  useKept(data, ['hwgName', 'cardNo', 'note'])

  const ids = computed(() => data.pageList.map(({ id }) => id).join())
  const isRx = computed(() => data.pageList.some(({ isOtc }) => isOn(isOtc)))
  const isAbroad = computed(() => data.pageList.some(isCrossBorder))
  const isPoints = computed(
    () =>
      same(data.query.orderType, orderTypes.points) ||
      data.pageList.some(({ productType }) => same(productType, 2)),
  )

  /** Goods from abroad make an order of their own kind, but not within an activity or a mixed cart. */
  const orderType = computed(() => {
    const { orderType, activityId } = data.query
    const stays = activityId || same(orderType, orderTypes.mixed)
    return isAbroad.value && !stays ? orderTypes.crossBorder : Number(orderType || 1)
  })

  const delivery = computed(() =>
    deliveryOf(data.pageList, { orderType: data.query.orderType, shopWays: data.deliver_way }),
  )

  const ask = useLatest(() =>
    read<Purchase[] | null>('/api/purchase/list', {
      ids: data.query.ids,
      addType,
      userId: userId?.(),
    }),
  )

  /** Whether there is anything to order. */
  async function getList(): Promise<boolean> {
    const reply = await ask()
    data.isShowView = true
    hasFailed.value = !reply.ok
    failed.value = reply.ok ? undefined : reply
    if (!reply.ok) return false
    data.pageList = reply.data ?? []
    return data.pageList.length > 0
  }

  /** Whether their seller asks for more or less by now than the page says. */
  async function costsOther(): Promise<boolean> {
    const reply = await ask()
    const fresh = (reply.ok && reply.data) || []
    return fresh.length === data.pageList.length && costOf(fresh) !== costOf(data.pageList)
  }

  /**
   * Makes an order of the rows, at the price that its buyer has seen. What is refused may be about one
   * that has changed or is gone: the page loads them anew. Without an answer it doesn't, since the same
   * rows find an order that was made.
   */
  async function save(record: Data, reload: () => unknown): Promise<Reply<Loose>> {
    if (await costsOther()) {
      void reload()
      const notice = '商品价格已变化，请确认后重新提交'
      showToast(notice)
      return failure('refused', notice)
    }
    const reply = await postRequest<Loose>('/api/order/save', record, true)
    if (!reply.ok && reply.why !== 'lost') void reload()
    return reply
  }

  /** What the record of such an order says, whoever makes it. */
  function described(type: number) {
    const { activityId, aprId } = data.query
    const isJoined = [orderTypes.group, orderTypes.bargain].some((each) =>
      same(each, orderType.value),
    )
    return {
      ids: ids.value,
      orderType: type,
      node: data.note,
      version: '2',
      ...storeIds(data.merchant),
      activityId,
      aprId: isJoined ? aprId : undefined,
      is_oct: isRx.value ? 1 : undefined,
      idcard: isAbroad.value ? data.cardNo : undefined,
      pid: sharerOfOrder(),
    }
  }

  return {
    /** Why there are none to show. */
    hasFailed,
    failure: failed,
    ids,
    isRx,
    isAbroad,
    isPoints,
    orderType,
    delivery,
    getList,
    save,
    described,
  }
}
