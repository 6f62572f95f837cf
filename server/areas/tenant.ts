/*
 * Lists the tenant's applications and opens them for staff, and answers two fixed questions about
 * the mini-program and partners.
 */
import { area } from '../platform'
import { refuse } from '../table'
import { tenantApps } from '../tables/tenantApps'

/** The tenant as a whole: his applications and his own mini-program. */
export default area(({ get, post }) => {
  // Taking `staff` from the call is itself the check: its getter refuses a token without the
  // business role.
  get('/manage/v3/unified/app', ({ rows, staff }) => staff && rows(tenantApps))
  post('/manage/v3/unified/openApp', ({ rows, staff, data }) => {
    const app = rows(tenantApps).find(({ appCode }) => appCode === data.application)
    if (!staff || !app) return refuse('应用不存在')
    // Changes the kept row, so the next list shows it open; opening it twice does no harm.
    app.isOpen = 1
    return app
  })

  get('/manage/program', () => ({ originalId: 'gh_000000000000' }))
  get('/manage/getIsOpenPartner', () => 1)
})
