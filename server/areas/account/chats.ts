/*
 * Gives a user his chat id with a fresh token, and looks up another person's id for the manage
 * side, refusing when nobody has it.
 */
import { same } from '@/rules/loose'
import { people } from '../../people'
import { area } from '../../platform'
import { refuse } from '../../table'

/** Users go by a name of their own in chats. */
export default area(({ get }) => {
  get('/api/v3/im/em/userToken', ({ user }) => ({
    id: user.id,
    token: `chat-${crypto.randomUUID()}`,
  }))
  get('/api/v3/im/em/userId', ({ user }) => user.id)
  get('/manage/v3/im/em/userId', ({ rows, data }) => {
    const person = rows(people).find(({ id }) => same(id, data.id))
    return person?.id ?? refuse('对方暂未开通聊天')
  })
})
