/*
 * Checks the one audio player that the app shares. `audio` holds the track, position and duration,
 * while the media helpers stand in for the element and the phone's controls, so that a test can
 * set a length or move the playback on.
 */
import { expect, test, vi } from 'vitest'
import { audio, onAudio, pauseAudio, playAudio, setAudioSpeed } from '@/kit/audioPlayer'
import { lasts, phoneControls, played, playTo } from './support/media'

const first = {
  src: 'http://localhost/1.mp3',
  title: '节气养生',
  singer: '第一课',
  cover: '/1.png',
}
const second = { ...first, src: 'http://localhost/2.mp3', singer: '第二课' }

test('a paused track goes on where it was, another one begins anew', async () => {
  await playAudio(first)
  lasts(90)
  playTo(30)
  pauseAudio()
  expect(audio).toMatchObject({ isPlaying: false, position: 30, duration: 90 })
  // The same track is given again, so it resumes at 30 seconds instead of starting over.
  await playAudio(first)
  expect([played().currentTime, audio.isPlaying]).toEqual([30, true])
  setAudioSpeed(1.5)
  await playAudio(second)
  expect(audio).toMatchObject({ position: 0, duration: 0, track: second })
  // The speed was set during the first track and has to outlast the change to the second.
  expect(played().playbackRate).toBe(1.5)
})

test('the phone shows what plays and steers it; who listens is told', async () => {
  const ended = vi.fn<() => void>()
  const stopped = vi.fn<() => void>()
  // `onAudio` returns a function that ends the subscription; both are kept for later in this test.
  const off = [onAudio('ended', ended), onAudio('stop', stopped)]
  await playAudio(second)
  lasts(90)
  expect(phoneControls.metadata?.artist).toBe('第二课')
  phoneControls.buttons.seekto!({ seekTime: 80 })
  expect(audio.position).toBe(80)
  playTo(90)
  expect(ended).toHaveBeenCalledOnce()
  phoneControls.buttons.stop!({})
  expect(stopped).toHaveBeenCalledOnce()
  expect([phoneControls.metadata, audio.track, audio.position]).toEqual([null, undefined, 0])
  for (const take of off) take()
  await playAudio(second)
  playTo(90)
  // The track has ended a second time, but the count is still one because the listener was taken
  // off before.
  expect(ended).toHaveBeenCalledOnce()
})

test('a film takes its turn, unless it is silent', async () => {
  const film = document.body.appendChild(document.createElement('video'))
  await playAudio(first)
  film.muted = true
  // The audio goes on, since a muted film makes no sound to compete with it. The same event
  // without `muted` pauses it.
  film.dispatchEvent(new Event('play'))
  expect(audio.isPlaying).toBe(true)
  film.muted = false
  film.dispatchEvent(new Event('play'))
  expect(audio.isPlaying).toBe(false)
  film.remove()
})
