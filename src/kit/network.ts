import { pause } from './pause'

/** Requests and uploads that always end, at the latest after a minute. */
const TIME_OUT = 60_000

export interface NetworkAnswer {
  status: number
  text: string
}

export interface NetworkRequest {
  address: string
  method: 'GET' | 'POST' | 'PUT'
  headers: Record<string, string>
  body?: string
}

/** So long nobody asks again by himself, at most, for what the network has lost. */
const LONGEST_PAUSE = 10_000

/** Waits until it may be worth asking again: the network is back, the user taps, or some time has passed. */
export function nextChance(tries = 1): Promise<void> {
  return new Promise((resolve) => {
    const waiting = new AbortController()
    const end = () => {
      clearTimeout(timer)
      waiting.abort()
      resolve()
    }
    const timer = setTimeout(end, Math.min(LONGEST_PAUSE, 1000 * tries))
    const options = { capture: true, signal: waiting.signal }
    for (const sign of ['online', 'click']) addEventListener(sign, end, options)
  })
}

let underWay = 0

/** Waits until every call has its answer, and no other has followed at once. */
export async function callsRest(): Promise<void> {
  for (let rests = false; !rests; rests = !underWay) await pause(50)
}

type Answering = Promise<NetworkAnswer | undefined>
const ahead = new Map<string, Answering>()

/** So long an answer waits for whoever asks; then it may be out of date. */
const FRESH = 10_000

/** Sends what will be asked for soon: whoever first sends the very same gets this answer, unless it got lost. */
export function sendAhead(request: NetworkRequest): Answering {
  const name = JSON.stringify(request)
  const answering = ahead.get(name) ?? exchange(request)
  ahead.set(name, answering)
  void answering.then((answer) => {
    const forget = () => ahead.get(name) === answering && ahead.delete(name)
    if (answer) setTimeout(forget, FRESH)
    else forget()
  })
  return answering
}

export const forgetAhead = (): void => ahead.clear()

/** Settles with the answer, or with nothing when none came. */
export function send(request: NetworkRequest): Answering {
  const name = ahead.size ? JSON.stringify(request) : ''
  const answering = ahead.get(name)
  ahead.delete(name)
  return answering ?? exchange(request)
}

async function exchange(request: NetworkRequest): Answering {
  underWay++
  const ending = new AbortController()
  const timer = setTimeout(() => ending.abort(), TIME_OUT)
  try {
    const { method, headers, body } = request
    const answer = await fetch(request.address, {
      method,
      headers,
      body,
      signal: ending.signal,
      // What is sent while the app closes still goes out. Browsers take little of it, all in all.
      keepalive: document.hidden && (body?.length ?? 0) < 10_000,
    })
    return { status: answer.status, text: await answer.text() }
  } catch {
    return undefined
  } finally {
    underWay--
    clearTimeout(timer)
  }
}

/** What another service than the app's own answers; nothing when it refused or could not be reached. */
export async function callService<T>(
  address: string,
  data: object,
  token?: string,
): Promise<T | undefined> {
  const answer = await send({
    address,
    method: 'POST',
    headers: { 'content-type': 'application/json', ...(token && { authorityToken: token }) },
    body: JSON.stringify(data),
  })
  if (answer?.status !== 200) return undefined
  try {
    const reply = JSON.parse(answer.text)
    return reply.code === 0 ? reply.data : undefined
  } catch {
    return undefined
  }
}

export interface Upload {
  address: string
  headers: Record<string, string>
  file: Blob
  fileName: string
  /** Told the share that is sent, from 0 to 1. */
  onProgress?: (share: number) => void
}

/** Sends a file as the form field "file". */
export function sendFile(upload: Upload): Promise<NetworkAnswer | undefined> {
  return new Promise((resolve) => {
    const request = new XMLHttpRequest()
    request.open('POST', upload.address)
    request.timeout = TIME_OUT
    for (const [name, value] of Object.entries(upload.headers))
      request.setRequestHeader(name, value)
    request.upload.onprogress = ({ loaded, total }) =>
      upload.onProgress?.(total ? loaded / total : 0)
    request.onload = () => resolve({ status: request.status, text: request.responseText })
    request.onerror = request.ontimeout = request.onabort = () => resolve(undefined)
    const form = new FormData()
    form.append('file', upload.file, upload.fileName)
    request.send(form)
  })
}
