import type { Loose } from '@/records/loose'
import { same } from '../loose'

/**
 * How far a contract is for one of its sides, 1 the first signer and 2 the second: it waits for the
 * other side, can be signed, or is signed.
 */
export function signingStage(side: Loose, toType: Loose): 'waits' | 'open' | 'signed' {
  const signed = Number(toType)
  if (same(side, 1)) return signed > 0 ? 'signed' : 'open'
  return signed === 2 ? 'signed' : signed === 1 ? 'open' : 'waits'
}
