import { tokens } from '../../people'
import { area } from '../../platform'

/** Tokens of visitors: everything a guest may look at is answered for them. */
export default area(({ get }) => {
  get('/api/access_token', ({ rows, newId }) => {
    const token = `visitor-${newId()}-${crypto.randomUUID()}`
    rows(tokens).push({ token })
    return token
  })
})
