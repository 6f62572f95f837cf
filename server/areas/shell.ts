import { area } from '../platform'

/** What the app asks for when it starts. */
export default area(({ get }) => {
  get('/api/customTab/page', () => [])
  get('/api/customer/list', () => ({
    type: 2,
    url: '拨打电话',
    enterpriseId: '400-000-0088',
  }))
})
