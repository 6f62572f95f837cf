import type { Loose } from '@/records/loose'
import { table } from '../table'

/** Applications that the tenant can switch on for his business. */
export const tenantApps = table<{ appCode: string; appName: string; isOpen: Loose }>(
  'tenantApps',
  () => [
    { appCode: 'card', appName: '电子名片', isOpen: 1 },
    { appCode: 'material', appName: '营销素材库', isOpen: '1' },
    { appCode: 'radar', appName: '访客雷达', isOpen: 0 },
  ],
)
