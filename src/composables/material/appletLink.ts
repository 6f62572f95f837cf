import { useConfig } from '@/app/config'
import { isOn } from '@/rules/loose'
import type { Reply } from '@/utils/request'
import { useRequest } from '../request'

const NONE = { ok: true, data: '' } as const

/**
 * The link that opens the tenant's mini-program from anywhere, as it stands below copied texts; empty
 * where he wants none or has no mini-program.
 */
export function useAppletLink() {
  const { getRequest, postRequest } = useRequest()
  const { knownConfig } = useConfig()

  return async (values: Record<string, unknown> = {}): Promise<Reply<string>> => {
    const { IS_GENERATE_CODE } = await knownConfig()
    if (!isOn(IS_GENERATE_CODE)) return NONE
    const program = await getRequest<{ originalId?: string } | null>('/manage/program')
    if (!program.ok) return program
    if (!program.data?.originalId) return NONE
    const sysParameterVos = Object.entries(values).map(([param, value]) => ({ param, value }))
    const reply = await postRequest<string | null>('/api/v3/getAppletUrl', {
      path: 'pages/index/index',
      ...(sysParameterVos.length ? { sysParameterVos } : { query: '' }),
    })
    return reply.ok ? { ok: true, data: reply.data ?? '' } : reply
  }
}
