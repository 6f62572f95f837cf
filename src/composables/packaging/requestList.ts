import { useForm } from '@/composables/form'
import { emitAppEvent, onceAppEvent } from '@/kit/appEvents'
import { showModal, showToast } from '@/kit/dialogs'
import { onHide, onLoad, onShow, onUnload } from '@/kit/page'
import type { PackagingRequest } from '@/records/packaging'
import { requestStates, requestTabs } from '@/rules/packaging/requests'
import type { Data } from '@/utils/request'
import { aloud } from '../action'
import { usePagedList } from '../pagedList'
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

/** Gives a request up once its user is sure of it. */
export function useCancelling(side: Side) {
  const { postRequest } = useRequest()
  return async ({ id }: Pick<PackagingRequest, 'id'>): Promise<boolean> => {
    const { confirm } = await showModal({ content: '是否确定取消该定制单的报价？' })
    return confirm && (await aloud(() => postRequest(paths[side].cancel, { id }, true))).ok
  }
}

/** The requests of one side, by state and words; what changes on the pages above shows on the way back. */
export function useRequestList(
  side: Side,
  data: { index: number; search: string },
  query: () => Data = () => ({}),
) {
  useForm(data, { fields: ['index', 'search'] })
  const requests = usePagedList<PackagingRequest>(paths[side].list, () => ({
    ...query(),
    state: requestTabs[data.index]!.state,
    search: data.search || undefined,
  }))
  const cancelRequest = useCancelling(side)

  onLoad(() => void requests.restart())
  let stopListening = () => {}
  onHide(() => {
    stopListening()
    stopListening = onceAppEvent('updataList', () => void requests.reload())
  })
  onShow(() => stopListening())
  onUnload(() => stopListening())

  async function cancel(request: PackagingRequest): Promise<void> {
    if (!(await cancelRequest(request))) return
    request.state = requestStates.cancelled
    showToast('已取消报价')
  }
  return { requests, cancel }
}
