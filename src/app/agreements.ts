import { navigateTo } from '@/kit/pages'

/** Opens the page behind a name such as "《用户协议》" or "隐私声明". */
export function openAgreement(name: string): void {
  const title = name.replace(/[《》]/g, '')
  navigateTo('/mine/page/page', { title, [title.includes('隐私') ? 'isYinsi' : 'isXieyi']: true })
}
