import { Listeners } from './listeners'
import { callService } from './network'
import { pause } from './pause'

/** Talks between two people over an outside messaging service. The app has one connection to it. */
export interface ChatMessage {
  id: number
  /** The talk that it belongs to. */
  conversation: string
  from: string
  /** Written by the user himself. */
  isOwn: boolean
  kind: 'text' | 'picture' | 'voice'
  text?: string
  /** A picture's addresses: as it was sent, large, small. */
  sizes?: string[]
  /** Where a voice message is heard, and its length in seconds. */
  voice?: string
  seconds?: number
}

type Sent = Omit<ChatMessage, 'isOwn'>
interface ChatEvents {
  /** The connection stands: history can be asked for, messages can be sent. */
  ready: () => void
  /** New ones from others, each told once. */
  messages: (messages: ChatMessage[]) => void
}

const PAUSE = 1500

let service = ''
let application = ''
let session: { user: string; token: string; last: number } | undefined

/** Names the service and the application by which it knows its people. */
export function useChatService(address: string, applicationId: string | number): void {
  service = address
  application = String(applicationId)
}

const listeners = new Listeners<ChatEvents>()
/** The answered function takes the handler off again. */
export const onChat = listeners.on

const ask = <T>(step: string, data: object = {}) =>
  callService<T>(`${service}/${step}`, data, session?.token)

const readable = (messages: Sent[]): ChatMessage[] =>
  messages.map((message) => ({ ...message, isOwn: message.from === session?.user }))

/** By the signature that the app's server has given the user. "repeated" when he is in already. */
export async function logInToChat(
  user: string,
  signature: string,
): Promise<'done' | 'repeated' | 'failed'> {
  if (session) return 'repeated'
  const known = await ask<{ token: string; last: number }>('login', {
    application,
    user,
    signature,
  })
  if (!known) return 'failed'
  session = { user, ...known }
  void listen(session)
  // Whoever awaits the log-in may still want to hear of it.
  setTimeout(() => listeners.tell('ready'))
  return 'done'
}

export async function logOutOfChat(): Promise<void> {
  const ended = session && ask('logout')
  session = undefined
  await ended
}

/** Asks for what is new as long as this log-in holds; what was missed on a broken line comes later. */
async function listen(own: NonNullable<typeof session>): Promise<void> {
  await pause(PAUSE)
  if (session !== own) return
  const news = await ask<Sent[]>('news', { after: own.last })
  if (session === own && news?.length) {
    own.last = news.at(-1)!.id
    listeners.tell('messages', readable(news))
  }
  void listen(own)
}

/** What got no answer may have arrived all the same: said again, it keeps its mark and counts once. */
let unanswered: { said: string; mark: string } | undefined

/** Answers the message as it was sent; nothing when it did not arrive. A talk of its own has a name. */
export async function sendChatText(
  to: string,
  text: string,
  talk?: string,
): Promise<ChatMessage | undefined> {
  const said = JSON.stringify([session?.user, to, text, talk])
  const mark = unanswered?.said === said ? unanswered.mark : `${Date.now()}-${Math.random()}`
  const sent = await ask<Sent>('send', { to, text, talk, mark })
  if (!sent) unanswered = { said, mark }
  else if (unanswered?.mark === mark) unanswered = undefined
  return sent && readable([sent])[0]
}

/** The latest messages of a talk, the oldest first; nothing when they did not come. */
export async function chatHistory(
  conversation: string,
  count = 15,
): Promise<ChatMessage[] | undefined> {
  const found = await ask<Sent[]>('history', { conversation, count })
  return found && readable(found)
}

export const markChatRead = (conversation: string): Promise<unknown> =>
  ask('read', { conversation })
