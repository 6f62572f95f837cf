import { useKept } from '@/composables/kept'
import { emitAppEvent, onAppEvent } from '@/kit/appEvents'
import { showModal, showToast } from '@/kit/dialogs'
import { onCovered, onLoad, onShow, onUnload } from '@/kit/page'
import type { PackagingRequest } from '@/records/packaging'
import { requestStates, requestTabs } from '@/rules/packaging/requests'
import type { Data } from '@/utils/request'
import { usePagedList } from '../pagedList'
import type { Loaded } from '../record'
import { useRequest } from '../request'

/** A request has changed on another page than the list's. */
export const requestChanged = (): void => emitAppEvent('updataList')

const paths = {
  buyer: {
    list: '/api/v3/morvane/customized/list',
    cancel: '/api/v3/morvane/customized/cancel',
  },
  maker: {
    list: '/manage/v3/morvane/customized/list',
    cancel: '/manage/v3/morvane/customized/cancel',
  },
}
type Side = keyof typeof paths

/** Gives a request up once its user is sure of it; answers whether he has. */
function useGivingUp(side: Side) {
  const { postRequest } = useRequest()
  return async ({ id }: PackagingRequest): Promise<boolean> => {
    const { confirm } = await showModal({ content: '是否确定取消该定制单的报价？' })
    if (!confirm) return false
    const { ok } = await postRequest(paths[side].cancel, { id }, true)
    if (ok) showToast('已取消报价')
    return ok
  }
}

/** Gives up the request that a page is about, and shows what has become of it. */
export function useCancelling(
  side: Side,
  detail: Pick<Loaded<PackagingRequest>, 'value' | 'load'>,
) {
  const giveUp = useGivingUp(side)
  return async (): Promise<void> => {
    if (!(await giveUp(detail.value!))) return
    requestChanged()
    await detail.load()
  }
}

/** The requests of one side, by state and words; what changes on the pages above shows on the way back. */
export function useRequestList(
  side: Side,
  data: { index: number; search: string },
  query: () => Data = () => ({}),
) {
  useKept(data, ['index', 'search'])
  const requests = usePagedList<PackagingRequest>(paths[side].list, () => ({
    ...query(),
    state: requestTabs[data.index]!.state,
    search: data.search || undefined,
  }))
  const giveUp = useGivingUp(side)

  onLoad(() => void requests.restart())
  let stopListening = () => {}
  onCovered(() => {
    stopListening()
    stopListening = onAppEvent('updataList', () => void requests.reload())
  })
  onShow(() => stopListening())
  onUnload(() => stopListening())

  async function cancel(request: PackagingRequest): Promise<void> {
    if (await giveUp(request)) request.state = requestStates.cancelled
  }
  return { requests, cancel }
}
