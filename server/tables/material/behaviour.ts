import { pastBehaviour } from '../../demo/material/behaviour'
import type { Platform } from '../../platform'
import { table } from '../../table'
import type { KeptBehaviour } from './keptBehaviour'

export const behaviours = table<KeptBehaviour>('behaviours')

/** What the demo's customers did in the weeks before. */
const before = table<KeptBehaviour>('pastBehaviours', pastBehaviour)

/** All that is on record, the oldest first. */
export const recorded = ({ rows }: Pick<Platform, 'rows'>): KeptBehaviour[] => [
  ...rows(before),
  ...rows(behaviours),
]
