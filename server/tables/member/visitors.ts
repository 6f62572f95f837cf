import { table } from '../../table'

/** What somebody of the staff doesn't want to see: what a person does, or a kind of behaviour. */
export const ignored = table<{ by: number; uid?: number; behaviorType?: number }>(
  'ignored',
  () => [],
  { stays: true, onceBy: ({ by, uid, behaviorType }) => [by, uid, behaviorType] },
)
