import { reactive, readonly } from 'vue'
import { Listeners } from './listeners'

/** What is heard, and what the phone's lock screen shows of it. */
export interface Track {
  src: string
  title?: string
  singer?: string
  cover?: string
}

const state = reactive({
  track: undefined as Track | undefined,
  isPlaying: false,
  isBuffering: false,
  /** In seconds, as is the duration; 0 until it is known. */
  position: 0,
  duration: 0,
  speed: 1,
})
/** The app's one audio player as it stands. It plays on when its page is gone. */
export const audio = readonly(state)

export type AudioEvent = 'canplay' | 'play' | 'pause' | 'stop' | 'ended' | 'error'
const listeners = new Listeners<Record<AudioEvent, () => void>>()
/** The answered function takes the handler off again. */
export const onAudio = listeners.on

let element: HTMLAudioElement | undefined

function player(): HTMLAudioElement {
  if (element) return element
  const made = (element = new Audio())
  const on = (event: string, change: () => void, told?: AudioEvent) =>
    made.addEventListener(event, () => {
      // What the former track still says is nobody's business once the player is empty.
      if (!state.track) return
      change()
      showPosition()
      if (told) listeners.tell(told)
    })
  on('waiting', () => (state.isBuffering = true))
  on('playing', () => (state.isBuffering = false))
  on('canplay', () => (state.isBuffering = false), 'canplay')
  on('play', () => (state.isPlaying = true), 'play')
  on('pause', () => (state.isPlaying = false), 'pause')
  on('timeupdate', () => (state.position = made.currentTime))
  on('durationchange', () => (state.duration = Number.isFinite(made.duration) ? made.duration : 0))
  on('ended', () => (state.isPlaying = false), 'ended')
  on('error', () => (state.isPlaying = state.isBuffering = false), 'error')
  // Films tell the document alone, and only on the way down to them.
  document.addEventListener('play', ({ target }) => hushFor(target as HTMLMediaElement), true)
  takeControls()
  return made
}

/** A film with sound takes its turn, wherever it stands: nobody listens to both. */
const hushFor = (film: HTMLMediaElement): void => void (film.muted || pauseAudio())

/** Starts a track from its beginning; the one that the player holds goes on where it was paused. */
export async function playAudio(track: Track): Promise<void> {
  const own = player()
  if (track.src !== state.track?.src) {
    Object.assign(state, { position: 0, duration: 0, isBuffering: true })
    own.src = track.src
  }
  state.track = { ...track }
  own.defaultPlaybackRate = own.playbackRate = state.speed
  showTrack()
  // Another track may take its place before it sounds, or the phone wants a tap first.
  await own.play().catch(() => {})
}

export const pauseAudio = (): void => element?.pause()

/** Empties the player. */
export function stopAudio(): void {
  if (!element || !state.track) return
  element.pause()
  Object.assign(state, {
    track: undefined,
    isPlaying: false,
    isBuffering: false,
    position: 0,
    duration: 0,
  })
  element.removeAttribute('src')
  element.load()
  showTrack()
  listeners.tell('stop')
}

export function seekAudio(seconds: number): void {
  if (!element || !state.track) return
  element.currentTime = state.position = Math.max(0, seconds)
  showPosition()
}

/** Holds for the tracks that follow too. */
export function setAudioSpeed(speed: number): void {
  state.speed = speed
  if (element) element.defaultPlaybackRate = element.playbackRate = speed
  showPosition()
}

// The lock screen, headphones and the like

const session = () => navigator.mediaSession as MediaSession | undefined

function takeControls(): void {
  const by = (step: number) => () => seekAudio(state.position + step)
  const controls: Partial<Record<MediaSessionAction, MediaSessionActionHandler>> = {
    play: () => void element?.play().catch(() => {}),
    pause: pauseAudio,
    stop: stopAudio,
    seekto: ({ seekTime = 0 }) => seekAudio(seekTime),
    seekbackward: by(-15),
    seekforward: by(15),
  }
  for (const [action, handler] of Object.entries(controls)) {
    try {
      session()?.setActionHandler(action as MediaSessionAction, handler)
    } catch {
      // Not every phone knows all of them.
    }
  }
}

function showTrack(): void {
  const own = session()
  if (!own) return
  const { title = '', singer: artist = '', cover } = state.track ?? {}
  own.metadata = state.track
    ? new MediaMetadata({ title, artist, artwork: cover ? [{ src: cover }] : [] })
    : null
}

function showPosition(): void {
  const { position, duration, speed: playbackRate } = state
  if (!duration || position > duration) return
  session()?.setPositionState?.({ position, duration, playbackRate })
}
