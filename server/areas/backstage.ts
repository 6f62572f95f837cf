import { backstagePage, backstageStep } from '../backstage'
import { area } from '../platform'

export default area(({ get, post, platform }) => {
  const html = { 'content-type': 'text/html;charset=UTF-8' }
  get('/backstage', () => new Response(backstagePage(platform), { headers: html }))
  post('/backstage', ({ data }) => {
    backstageStep(platform, data)
    return new Response(null, { status: 303, headers: { location: '/backstage' } })
  })
})
