/** Films and audios, which jsdom does not play: a test says how far they have come. */
interface Playing {
  position: number
  duration: number
  isPaused: boolean
}

const states = new WeakMap<HTMLMediaElement, Playing>()
function stateOf(media: HTMLMediaElement): Playing {
  const state = states.get(media) ?? { position: 0, duration: 60, isPaused: true }
  states.set(media, state)
  return state
}

let last: HTMLMediaElement | undefined
/** What was started last. */
export const played = (): HTMLMediaElement => last ?? fail()
const fail = (): never => {
  throw new Error('nothing was played')
}

function start(media: HTMLMediaElement): void {
  last = media
  stateOf(media).isPaused = false
  tell(media, 'play')
  tell(media, 'playing')
}

const tell = (media: HTMLMediaElement, event: string) => media.dispatchEvent(new Event(event))

/** The phone's own controls: what they show of a track, and their buttons by name. */
export const phoneControls = {
  metadata: null as { artist: string } | null,
  buttons: {} as Record<string, (details: object) => void>,
  setActionHandler(name: string, handler: () => void) {
    this.buttons[name] = handler
  },
  setPositionState() {},
}

Object.assign(globalThis, { MediaMetadata: Object })
Object.defineProperty(navigator, 'mediaSession', { value: phoneControls })
Object.defineProperties(HTMLMediaElement.prototype, {
  paused: {
    get(this: HTMLMediaElement) {
      return stateOf(this).isPaused
    },
  },
  duration: {
    get(this: HTMLMediaElement) {
      return stateOf(this).duration
    },
  },
  currentTime: {
    get(this: HTMLMediaElement) {
      return stateOf(this).position
    },
    set(this: HTMLMediaElement, seconds: number) {
      stateOf(this).position = seconds
    },
  },
  load: { value() {} },
  play: {
    async value(this: HTMLMediaElement) {
      start(this)
    },
  },
  pause: {
    value(this: HTMLMediaElement) {
      if (stateOf(this).isPaused) return
      stateOf(this).isPaused = true
      tell(this, 'pause')
    },
  },
})

/** What plays has come to this second; at its length it ends. */
export function playTo(seconds: number, media = played()): void {
  const state = stateOf(media)
  state.position = Math.min(seconds, state.duration)
  tell(media, 'timeupdate')
  if (seconds < state.duration) return
  state.isPaused = true
  tell(media, 'pause')
  tell(media, 'ended')
}

/** Its length in seconds is known. */
export function lasts(seconds: number, media = played()): void {
  stateOf(media).duration = seconds
  tell(media, 'loadedmetadata')
  tell(media, 'durationchange')
}
