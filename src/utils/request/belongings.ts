import { removeStored, storedKeys } from '@/kit/storage'
import { removeStorage, storedAs } from './storage'

/**
 * Stored keys of a domain, by whose they are. What no domain names is his who is signed in, drafts
 * under keys of their own, too: it goes with him.
 */
export interface Belongings {
  /** The phone's own: it tells nothing of anybody, and stays for ever. */
  phone?: string[]
  /** What he may do for a business, and what he does there: it goes with every sign-out. */
  role?: string[]
  /** It stays for the tenant's next customer. */
  tenant?: string[]
  /** What he has chosen at this tenant: it goes with either of them. */
  personAtTenant?: string[]
  /** What else ends with him. */
  whenPersonGoes?: () => void
}

const domains = Object.values(
  import.meta.glob<{ default: Belongings }>('../belongings/*.ts', { eager: true }),
).map((domain) => domain.default)

const keysOf = (...owners: ('phone' | 'role' | 'tenant' | 'personAtTenant')[]): string[] =>
  domains.flatMap((domain) => owners.flatMap((owner) => domain[owner] ?? []))

export const forgetRole = (): void => keysOf('role').forEach(removeStorage)
export const forgetTenant = (): void =>
  keysOf('role', 'tenant', 'personAtTenant').forEach(removeStorage)

/** Nothing that is stored tells of the former person any more. */
export function forgetPerson(): void {
  for (const { whenPersonGoes } of domains) whenPersonGoes?.()
  forgetRole()
  const staying = new Set(keysOf('phone', 'tenant').flatMap((key) => [key, storedAs(key)]))
  for (const key of storedKeys()) if (!staying.has(key)) removeStored(key)
}
