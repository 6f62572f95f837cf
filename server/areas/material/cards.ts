import { area } from '../../platform'
import { cards } from '../../tables/material/cards'

export default area(({ get }) => {
  get('/api/v3/visiting/card/userInfo', ({ rows, visitor }) =>
    rows(cards).find(({ uid }) => uid === visitor?.id),
  )
})
