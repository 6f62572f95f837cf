import type { Loose } from '@/records/loose'
import { getWXOriginalId } from '@/utils/request'
import { useRequest } from '../request'

/**
 * Asks for a link that opens the tenant's mini-program from texts that leave the app, with values for
 * its first page; "" where he has none.
 */
export function useProgramLink() {
  const { postRequest } = useRequest()
  return async (values?: Record<string, Loose | undefined>): Promise<string> => {
    if (!(await getWXOriginalId())) return ''
    const named = Object.entries(values ?? {}).map(([param, value]) => ({ param, value }))
    const reply = await postRequest<string | null>('/api/v3/getAppletUrl', {
      path: 'pages/index/index',
      ...(values ? { sysParameterVos: named } : { query: '' }),
    })
    return (reply.ok && reply.data) || ''
  }
}
