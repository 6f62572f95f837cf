import { sendFile } from './network'
import { pause } from './pause'

/** What allows a film to be sent, for a while. */
export interface FilmPermission {
  uploadAuth: string
  uploadAddress: string
  videoId: string
}

const PART = 1_048_576
const AT_A_TIME = 5
const TRIES = 4
const PAUSE = 2000
/** The service's answer to a permission that has ended. */
const ENDED = 401

/**
 * Sends a film of any size in parts. A permission that ends on the way is renewed; a part that does
 * not arrive is sent again. Answers whether all of it is there.
 */
export async function sendFilm(
  film: Blob,
  cover: Blob,
  permission: FilmPermission,
  renew: () => Promise<FilmPermission | undefined>,
  signal?: AbortSignal,
): Promise<boolean> {
  let current = permission
  let renewal: Promise<unknown> | undefined
  let isLost = false

  const renewed = () =>
    (renewal ??= renew()
      .then((next) => (current = { ...current, ...next }))
      .finally(() => (renewal = undefined)))

  async function send(place: string, file: Blob, triesLeft = TRIES): Promise<boolean> {
    if (!triesLeft || signal?.aborted) isLost = true
    if (isLost) return false
    const { uploadAuth, uploadAddress } = current
    const answer = await sendFile({
      address: `${uploadAddress}/${place}`,
      headers: { authorityToken: uploadAuth },
      file,
      fileName: place,
    })
    if (answer?.status === 200) return true
    if (answer?.status !== ENDED) await pause(PAUSE)
    else if (uploadAuth === current.uploadAuth) await renewed()
    return send(place, file, triesLeft - 1)
  }

  let next = 0
  async function sendParts(): Promise<void> {
    while (next < film.size && !isLost) {
      const start = next
      next += PART
      await send(String(start), film.slice(start, start + PART, film.type))
    }
  }
  await Promise.all(Array.from({ length: AT_A_TIME }, sendParts))
  return !isLost && send('cover', cover)
}
