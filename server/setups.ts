/*
 * Loads the setup of each demo folder along with this module, and joins lists by title.
 */
import type { Setup } from './setup'

const files = import.meta.glob<{ default: Setup }>('./demo/*/setup.ts', { eager: true })

export const setups: Setup[] = Object.values(files).map((file) => file.default)

/** The rows of all domains under their common titles. */
export function gathered<T>(lists: (Record<string, T[]> | undefined)[]): Record<string, T[]> {
  const all: Record<string, T[]> = {}
  // Lists left undefined add nothing; rows under one title keep the lists' order.
  for (const list of lists)
    for (const [title, rows] of Object.entries(list ?? {})) (all[title] ??= []).push(...rows)
  return all
}
