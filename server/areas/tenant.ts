import type { Loose } from '@/records/loose'
import { area } from '../platform'
import { refuse, table } from '../table'

/** Applications that the tenant can switch on for his business. */
export const tenantApps = table<{ appCode: string; appName: string; isOpen: Loose }>(
  'tenantApps',
  () => [
    { appCode: 'card', appName: '电子名片', isOpen: 1 },
    { appCode: 'material', appName: '营销素材库', isOpen: '1' },
    { appCode: 'radar', appName: '访客雷达', isOpen: 0 },
  ],
)

/** The tenant as a whole: his applications and his own mini-program. */
export default area(({ get, post }) => {
  get('/manage/v3/unified/app', ({ rows, staff }) => staff && rows(tenantApps))
  post('/manage/v3/unified/openApp', ({ rows, staff, data }) => {
    const app = rows(tenantApps).find(({ appCode }) => appCode === data.application)
    if (!staff || !app) return refuse('应用不存在')
    app.isOpen = 1
    return app
  })

  get('/manage/program', () => ({ originalId: 'gh_000000000000' }))
  get('/manage/getIsOpenPartner', () => 1)
})
