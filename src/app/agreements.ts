import { navigateTo } from '@/kit/pages'

/** Which text the page shows, by a word of its name; any other name means the user agreement. */
const kinds = { 隐私: 'isYinsi', 入驻: 'issjrz' }

/** Opens the page behind a name such as "《用户协议》" or "隐私声明". */
export function openAgreement(name: string): void {
  const title = name.replace(/[《》]/g, '')
  const kind = Object.entries(kinds).find(([word]) => title.includes(word))?.[1] ?? 'isXieyi'
  navigateTo('/mine/page/page', { title, [kind]: true })
}
