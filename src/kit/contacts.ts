import { download } from './device'

export interface Contact {
  name: string
  mobile?: string
  company?: string
  email?: string
  /** His name on the messaging platform; phones have no place for it but the notes. */
  wechat?: string
}

const escaped = (text: string) => text.replace(/[\\,;]/g, '\\$&').replace(/\r?\n/g, '\\n')

/** The person as the file that every phone's contacts take. */
export function contactFile({ name, mobile, company, email, wechat }: Contact): string {
  const lines = {
    N: `;${escaped(name)};;;`,
    FN: escaped(name),
    'TEL;TYPE=CELL': escaped(mobile ?? ''),
    ORG: escaped(company ?? ''),
    EMAIL: escaped(email ?? ''),
    NOTE: wechat ? escaped(`微信：${wechat}`) : '',
  }
  const filled = Object.entries(lines).flatMap(([key, value]) => (value ? `${key}:${value}` : []))
  return ['BEGIN:VCARD', 'VERSION:3.0', ...filled, 'END:VCARD', ''].join('\r\n')
}

/** Hands somebody over to the phone's contacts, which ask before they take him. */
export function saveContact(contact: Contact): void {
  const file = new Blob([contactFile(contact)], { type: 'text/vcard;charset=utf-8' })
  const address = URL.createObjectURL(file)
  download(address, `${contact.name.replace(/[\\/:*?"<>|]/g, '') || '联系人'}.vcf`)
  setTimeout(() => URL.revokeObjectURL(address), 60_000)
}
