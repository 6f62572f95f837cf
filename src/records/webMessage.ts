/** What a web module posts to the app that shows it: one message, or several at once. */
export interface WebMessage {
  /** "function" for whatever the app is to do. */
  type: string
  eventName: 'jumpUrl' | 'setPageTitle' | 'setShareDate'
  data?: JumpRequest & SharedCard
}

interface JumpRequest {
  url?: string
  /** The router step by name. */
  type?: string
}

export interface SharedCard {
  title?: string
  imageUrl?: string
  path?: string
  /** What the record of the share says in place of the page's own values. */
  sendBehaviorObj?: Record<string, string>
}
