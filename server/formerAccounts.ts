import type { Platform } from './platform'
import { table } from './table'

/** Accounts that have become part of another one of the same person: links that are out still name them. */
export const formerAccounts = table<{ id: number; uid: number }>('formerAccounts', () => [], {
  ownerOf: ({ uid }) => uid,
})

/** Ids are unique among all records, so whatever field holds that of a person names him; amounts don't. */
const ID_FIELD = /^(id|uid|pid|by|payer|payee|giver)$|(Id|Uid|By)$/
/** In a link, a JSON text or a name that he goes by in chats. */
const inText = (id: number) => new RegExp(`(?<=[iI]d"?[=:]"?|^patient-)${id}(?!\\d)`, 'g')

/** Lets a record name the other account wherever it names this one; answers whether it did anywhere. */
export function rename(record: object, from: number, to: number, list = ''): boolean {
  const fields = record as Record<string, unknown>
  let isNamed = false
  for (const [key, value] of Object.entries(fields)) {
    const field = list && Array.isArray(record) ? list : key
    if (typeof value === 'object' && value) {
      isNamed = rename(value, from, to, field) || isNamed
      continue
    }
    const isHe = ID_FIELD.test(field) && String(value) === String(from)
    const text = typeof value === 'string' ? value.replace(inText(from), String(to)) : value
    if (!isHe && text === value) continue
    fields[key] = !isHe ? text : typeof value === 'number' ? to : String(to)
    isNamed = true
  }
  return isNamed
}

/** What a call has sent, where an old link has named an account that is part of another one by now. */
export function asNamedNow<T extends object>({ rows }: Pick<Platform, 'rows'>, sent: T): T {
  for (const { id, uid } of rows(formerAccounts)) rename(sent, id, uid)
  return sent
}
