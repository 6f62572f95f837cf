/*
 * Shows the backstage page and carries out the steps posted from it.
 */
import { backstagePage, backstageStep } from '../backstage'
import { area } from '../platform'

export default area(({ get, post, platform }) => {
  const html = { 'content-type': 'text/html;charset=UTF-8' }
  get(
    '/backstage',
    ({ text }) => new Response(backstagePage(platform, text('notice')), { headers: html }),
  )
  post('/backstage', ({ data }) => {
    const notice = backstageStep(platform, data)
    const location = `/backstage${notice && `?notice=${encodeURIComponent(notice)}`}`
    // A 303 makes the browser fetch the page with GET, so reloading doesn't repeat the step.
    return new Response(null, { status: 303, headers: { location } })
  })
})
