/*
 * Answers the list of live rooms, one page at a time.
 */
import { area } from '../../platform'
import { liveRooms } from '../../tables/loyalty/liveRooms'

export default area(({ get }) => {
  get('/api/live/list', ({ rows, page }) => page(rows(liveRooms)))
})
