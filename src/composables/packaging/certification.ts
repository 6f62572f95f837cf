import { showModal } from '@/kit/dialogs'
import { navigateTo } from '@/kit/pages'
import type { Loose } from '@/records/loose'
import { isAuth, sayWhy } from '@/utils/request'
import { useRequest } from '../request'

export const CERTIFICATION = '/auth/personal/index'

const notices: Record<string, [text: string, confirmText: string]> = {
  0: ['请先完成个人/企业认证后再进行', '去认证'],
  1: ['您的认证信息正在审核中，请审核通过后再进行', '查看'],
  3: ['您的认证信息未通过审核，请重新认证且审核通过后再进行', '去修改'],
}
const PASSED = 2

/** Only people whose identity is certified order packaging; the others are told what is missing. */
export function useCertification() {
  const { getRequest } = useRequest()

  async function ask(
    step: string,
    loading?: string,
  ): Promise<'passed' | 'certifies' | 'declines' | 'unknown'> {
    const subject = { bindId: isAuth(), bindType: 1000 }
    const path = '/api/v3/morvane/authorize/state'
    const reply = await getRequest<Loose | null>(path, subject, loading)
    if (!reply.ok) {
      sayWhy(reply)
      return 'unknown'
    }
    const state = Number(reply.data ?? 0)
    if (state === PASSED) return 'passed'
    const notice = notices[state]
    if (!notice) return 'unknown'
    const [text, confirmText] = notice
    const { confirm } = await showModal({ content: text + step, confirmText })
    return confirm ? 'certifies' : 'declines'
  }

  /** Whether the user may take a step now; else he can go and see to his certification. */
  async function isCertified(step: string, loading?: string): Promise<boolean> {
    const answer = await ask(step, loading)
    if (answer === 'certifies') navigateTo(CERTIFICATION)
    return answer === 'passed'
  }
  return { ask, isCertified }
}
