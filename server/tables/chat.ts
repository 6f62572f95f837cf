import type { Platform } from '../platform'
import { table } from '../table'

/** What one person has told another over the messaging service. */
export interface ChatMessage {
  id: number
  from: string
  to: string
  /** Names a talk that is kept apart from others of the two. */
  talk?: string
  text?: string
  /** A picture's addresses: as it was sent, large, small. */
  sizes?: string[]
  /** Where a voice message is heard, and its length. */
  voice?: string
  seconds?: number
  isRead?: boolean
  /** The sender's own: the same message sent again carries the same one. */
  mark?: string
}
export const chatMessages = table<ChatMessage>('chatMessages')

/** Who may log in to the service, and who has. */
export const chatSignatures = table<{ user: string; signature: string }>('chatSignatures')
export const chatSessions = table<{ user: string; token: string }>('chatSessions')

/** The application by which the service knows the platform's people. */
export const CHAT_APPLICATION = '20260001'

/** Lets somebody log in: the app needs his id there and this signature. */
export function signChatUser(platform: Platform, user: string): string {
  const signature = crypto.randomUUID()
  platform.rows(chatSignatures).push({ user, signature })
  return signature
}

/** Carries a text, a picture or a voice message. */
export function say(platform: Platform, said: Omit<ChatMessage, 'id' | 'isRead'>): ChatMessage {
  const message = { id: platform.newId(), ...said }
  platform.rows(chatMessages).push(message)
  return message
}

/** What the demo's people do when somebody has written to them. */
export const chatListeners: ((platform: Platform, message: ChatMessage) => void)[] = []
