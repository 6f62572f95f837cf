import type { Loose } from '@/records/loose'
import { readJson } from '@/rules/loose'
import { refuse } from './table'

/**
 * Lists that calls send can be none, hold anything and name the same record twice; whoever reads one
 * goes through these.
 */

/** The records of a list that was sent as it is or as its JSON text; what is no record is left out. */
export const sentRecords = <T extends object = Record<string, unknown>>(
  list: unknown,
): Partial<T>[] =>
  readJson<unknown[]>(list, []).filter(
    (row): row is Partial<T> => typeof row === 'object' && !!row && !Array.isArray(row),
  )

/** The ids or words of such a list. */
export const sentValues = (list: unknown): Loose[] =>
  readJson<unknown[]>(list, []).filter(
    (value): value is Loose => typeof value === 'string' || typeof value === 'number',
  )

/** What a table of choices holds under a name from outside; "constructor" and its like name nothing. */
export const choiceOf = <T>(choices: Record<string, T>, name: unknown): T | undefined =>
  Object.hasOwn(choices, String(name)) ? choices[String(name)] : undefined

/** Of what anybody can send and nobody reads through, so little is kept. */
export const brief = <T>(sent: T, longest = 5000): T =>
  JSON.stringify(sent).length > longest ? refuse('提交的内容过长，请删减后再试') : sent
