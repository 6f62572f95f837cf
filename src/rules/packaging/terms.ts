import type { ContractTerm } from '@/records/packaging'

/** The terms of a contract as they are saved; its document also takes the parts of its day. */
export function savedTerms(terms: ContractTerm[]): Record<string, unknown> {
  const params: Record<string, unknown> = Object.fromEntries(
    terms.map(({ type, code, value, child = [] }) => [
      code,
      type === 'nodes' ? Object.fromEntries(child.map((each) => [each.code, each.value])) : value,
    ]),
  )
  if (typeof params.date !== 'string') return params
  const [year, month, day] = params.date.split('-')
  return { ...params, year, month, day }
}
