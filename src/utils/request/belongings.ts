import { removeStored } from '@/kit/storage'
import { removeStorage } from './storage'

/** Stored keys of a domain, by whose they are. What belongs to nobody stays for ever. */
export interface Belongings {
  /** His who is signed in: the next person finds nothing of it. */
  person?: string[]
  /** What he may do for a business, and what he does there. */
  role?: string[]
  tenant?: string[]
  /** What else ends with him. */
  whenPersonGoes?: () => void
}

const domains = import.meta.glob<{ default: Belongings }>('../belongings/*.ts', { eager: true })

/** Forgets all that is stored of these. Chats keep their keys without the environment's name. */
export function forget(...owners: ('person' | 'role' | 'tenant')[]): void {
  if (owners.includes('person')) {
    for (const { default: of } of Object.values(domains)) of.whenPersonGoes?.()
  }
  const keys = Object.values(domains).flatMap(({ default: of }) =>
    owners.flatMap((owner) => of[owner] ?? []),
  )
  for (const key of keys) {
    removeStorage(key)
    removeStored(key)
  }
}
