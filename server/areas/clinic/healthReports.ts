/*
 * Lists the health reports that belong to a phone number and turns one of them into a PDF. The
 * list answers with addresses made of a report's key and id, and the outside path takes those same
 * two parts apart again, so both must change together.
 */
import { pdf, typeset } from '../../pdf'
import { area } from '../../platform'
import { OUTSIDE } from '../../table'
import { relatives } from '../../tables/account/relatives'
import { device, healthReports } from '../../tables/clinic/healthReports'

/** Reports go to whose number they name, and to a customer whose relative has their number and name. */
export default area(({ get, platform }) => {
  platform.roles.push(device)

  get('/api/v3/ai/tongue/pdf', (call) => {
    // An empty number finds no report, as the filter below asks for a phone first.
    const phone = call.text('phone').trim()
    const names = call.own(relatives).flatMap(({ tel, name }) => (tel === phone ? name : []))
    // The holder of the number gets its reports even without a name; through a relative, the name
    // must match too.
    const isHis = ({ name = '' }) => phone === call.user.mobile || (name && names.includes(name))
    return call
      .rows(healthReports)
      .filter((report) => phone && report.phone === phone && isHis(report))
      .map(({ id, key }) => `${OUTSIDE}/outside/health-report/${key}/${id}.pdf`)
  })

  platform.app.get('/outside/health-report/:key/:file', ({ req }) => {
    const report = platform
      .rows(healthReports)
      .find(({ id, key }) => key === req.param('key') && `${id}.pdf` === req.param('file'))
    if (!report) return new Response('报告不存在', { status: 404 })
    const document = pdf(
      typeset([
        ['云诊健康检测报告', 24],
        [`检测日期：${report.date}`, 13, 20],
        [`姓名：${report.name ?? '未登记'}`, 13],
        [`手机号码：${report.phone}`, 13],
        [report.finding, 15, 24],
        ['本报告仅供健康参考，不作为诊断依据。', 11, 40],
      ]),
    )
    return new Response(new Uint8Array(document), {
      headers: { 'content-type': 'application/pdf' },
    })
  })
})
