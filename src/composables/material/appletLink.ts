import { useConfig } from '@/app/config'
import { isOn } from '@/rules/loose'
import { getWXOriginalId } from '@/utils/request'
import { useRequest } from '../request'

/**
 * The link that opens the tenant's mini-program from anywhere, as it stands below copied texts; empty
 * where he wants none or has no mini-program.
 */
export function useAppletLink() {
  const { postRequest } = useRequest()
  const { knownConfig } = useConfig()

  return async (values: Record<string, unknown> = {}): Promise<string> => {
    const { IS_GENERATE_CODE } = await knownConfig()
    if (!isOn(IS_GENERATE_CODE) || !(await getWXOriginalId())) return ''
    const sysParameterVos = Object.entries(values).map(([param, value]) => ({ param, value }))
    const reply = await postRequest<string | null>('/api/v3/getAppletUrl', {
      path: 'pages/index/index',
      ...(sysParameterVos.length ? { sysParameterVos } : { query: '' }),
    })
    return (reply.ok && reply.data) || ''
  }
}
