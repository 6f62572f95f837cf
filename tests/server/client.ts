/*
 * Gives a test its own platform together with a signed-in client that calls it in process, without
 * a network. The client's calls share one token and therefore one identity, and every `ask` starts
 * from a new platform, so two clients see nothing of each other's changes.
 */
import { createPlatform } from '@server/index'
import { people, tokens } from '@server/people'
import type { PlatformOptions } from '@server/platform'

interface Answer<T> {
  code: number
  msg: string
  data: T
}

/** A platform, and somebody who asks it: a visitor, or the person with this id. */
export function ask(person?: number, options?: PlatformOptions) {
  const platform = createPlatform(options)
  // An id that is not among the people gives undefined, and the client is then a visitor without
  // any complaint.
  const uid = platform.rows(people).find(({ id }) => id === person)?.id
  platform.rows(tokens).push({ token: 'known', uid })
  const headers = { authorityToken: 'known' }
  const read = async <T>(path: string, data: Record<string, string | number> = {}) => {
    const query = new URLSearchParams(Object.entries(data).map(([key, value]) => [key, `${value}`]))
    const response = await platform.fetch(
      new Request(`http://127.0.0.1${path}?${query}`, { headers }),
    )
    // The type is the caller's claim; nothing checks the answer against it.
    return (await response.json()) as Answer<T>
  }
  /** Sends a form, or what is no plain text as JSON; answers the whole envelope. */
  const send = async <T = unknown>(path: string, data: Record<string, unknown> = {}) => {
    // One object or list turns the whole body into JSON, where numbers stay numbers. `typeof null`
    // is 'object', so null does so too, whereas undefined goes into a form as the text
    // "undefined".
    const isPlain = Object.values(data).every((value) => typeof value !== 'object')
    const form = new URLSearchParams(Object.entries(data).map(([key, value]) => [key, `${value}`]))
    const type = isPlain ? 'application/x-www-form-urlencoded' : 'application/json'
    const response = await platform.fetch(
      new Request(`http://127.0.0.1${path}`, {
        method: 'POST',
        headers: { ...headers, 'content-type': type },
        body: isPlain ? String(form) : JSON.stringify(data),
      }),
    )
    return (await response.json()) as Answer<T>
  }
  return {
    platform,
    headers,
    send,
    // `post` and `get` hand out the data alone. To see a refusal, use `send` or `read`, which keep
    // `code` and `msg`.
    post: async <T>(path: string, data?: Record<string, unknown>) =>
      (await send<T>(path, data)).data,
    get: async <T>(path: string, data?: Record<string, string | number>) =>
      (await read<T>(path, data)).data,
    read,
  }
}
