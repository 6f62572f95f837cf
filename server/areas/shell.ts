import { area } from '../platform'
import { OUTSIDE } from '../table'

/** What the app asks for when it starts. */
export default area(({ get }) => {
  get('/api/customTab/page', () => [])
  get('/api/customer/list', () => ({
    type: 2,
    url: '拨打电话',
    enterpriseId: '400-000-0088',
  }))

  /** Where the tenant's official account can be followed. */
  get('/api/follow_address', () => `${OUTSIDE}/outside/h5/follow`)

  /** Lets a web page inside the messaging app set what its share menu sends. */
  get('/api/getWeiXinJsApiInfo', ({ now, text, newId }) => ({
    appId: 'wx0000000000000000',
    timestamp: Math.floor(now / 1000),
    nonceStr: String(newId()),
    signature: `signed ${decodeURIComponent(text('url'))}`,
  }))
})
