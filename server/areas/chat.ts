/*
 * Plays a messaging service with logins of its own. Login trades a signature for a token, which
 * person looks up in chatSessions for the other routes. Messages are kept once, and shown turns
 * each into what one reader sees, so the name of a conversation depends on who asks. New messages
 * go to chatListeners, and clients fetch theirs by asking for ids above the last they know.
 */
import { area, type Call } from '../platform'
import { refuse } from '../table'
import {
  CHAT_APPLICATION,
  chatListeners,
  chatMessages,
  chatSessions,
  chatSignatures,
  say,
  type ChatMessage,
} from '../tables/chat'

/** Who asks the service; its sessions are none of the platform's. */
function person({ rows, request }: Call): string {
  const token = request.headers.get('authorityToken')
  return (
    rows(chatSessions).find((session) => session.token === token)?.user ?? refuse('未登录', 401)
  )
}

/** A talk without a name is called by whom the reader talks with. */
const shown = (reader: string, { to, talk, isRead: _, mark: __, ...message }: ChatMessage) => ({
  ...message,
  conversation: `C2C${talk ?? (message.from === reader ? to : message.from)}`,
  kind: message.sizes ? 'picture' : message.voice ? 'voice' : 'text',
})

/** Everything that a person has written or been told. */
const known = (call: Call, reader = person(call)) =>
  call.rows(chatMessages).filter(({ from, to }) => [from, to].includes(reader))

const inTalk = (call: Call) => {
  const reader = person(call)
  // The name must be worked out for this reader before comparing: of an unnamed talk between A and
  // B, A sees C2CB and B sees C2CA.
  const isMeant = (message: ChatMessage) =>
    shown(reader, message).conversation === call.text('conversation')
  return known(call, reader).filter(isMeant)
}

/** A messaging service for talks between two people, as far as the app asks it. */
export default area(({ post }) => {
  post('/outside/chat/login', ({ rows, text }) => {
    const [user, signature] = [text('user'), text('signature')]
    const isSigned = rows(chatSignatures).some(
      (row) => row.user === user && row.signature === signature,
    )
    if (!isSigned || text('application') !== CHAT_APPLICATION) refuse('签名无效')
    const token = crypto.randomUUID()
    rows(chatSessions).push({ user, token })
    // Gives the id of the newest message, or 0, as the starting point for asking news.
    return { token, last: rows(chatMessages).at(-1)?.id ?? 0 }
  })

  post('/outside/chat/logout', (call) => {
    const user = person(call)
    const sessions = call.rows(chatSessions)
    const token = call.request.headers.get('authorityToken')
    // person has already found this session, so the index isn't -1, which would remove the last
    // session instead.
    sessions.splice(
      sessions.findIndex((session) => session.user === user && session.token === token),
      1,
    )
  })

  post('/outside/chat/send', (call) => {
    // An empty talk becomes undefined, because shown falls back to the other person's name only
    // for a missing one.
    const [to, text, talk] = [call.text('to'), call.text('text'), call.text('talk') || undefined]
    if (!to || !text) refuse('消息不能为空')
    const from = person(call)
    const mark = call.text('mark') || undefined
    const known = call
      .rows(chatMessages)
      .find((each) => mark && each.from === from && each.mark === mark)
    // A message sent again with the same mark is answered with the kept one, and the listeners
    // don't hear of it twice. Without a mark nothing counts as a repeat.
    if (known) return shown(from, known)
    const message = say(call.platform, { from, to, text, talk, mark })
    for (const listener of chatListeners) listener(call.platform, message)
    return shown(from, message)
  })

  post('/outside/chat/news', (call) => {
    const reader = person(call)
    // Only what others wrote to the reader comes back, not his own messages.
    return known(call, reader)
      .filter(({ id, to }) => to === reader && id > call.number('after'))
      .map((message) => shown(reader, message))
  })

  post('/outside/chat/history', (call) =>
    inTalk(call)
      .slice(-Math.max(1, call.number('count')))
      .map((message) => shown(person(call), message)),
  )

  post('/outside/chat/read', (call) => {
    const reader = person(call)
    // His own messages in the talk stay as they are; whether those are read is up to the other
    // side.
    for (const message of inTalk(call)) if (message.to === reader) message.isRead = true
  })
})
