/*
 * Follows a film from upload to playback. `uploads` builds a platform with a movable clock, signs
 * a user in and draws a small page that holds the upload function; the tests then disturb the
 * writing of parts, the clock or the film's length. The last test draws the player alone and
 * drives its media element by hand.
 */
import { expect, test, vi } from 'vitest'
import { h, nextTick, ref } from 'vue'
import { createPlatform } from '@server/index'
import { films } from '@server/tables/material/films'
import FilmPlayer from '@/components/base/film-player.vue'
import { useFilmUpload } from '@/composables/film'
import * as media from '@/kit/media'
import type { FilmInfo } from '@/records/film'
import { connect, signIn, toast } from './support/app'
import { draw } from './support/draw'
import { lasts, played, playTo } from './support/media'

const MB = 1_048_576

/** A page whose button uploads a film of this size. */
async function uploads(size: number, duration = 20) {
  // The platform reads this variable through `now`, so `later` moves its clock by minutes without
  // waiting or touching timers.
  let now = Date.now()
  const platform = createPlatform({ now: () => now })
  connect(platform)
  signIn(platform, 1001)
  // The bytes are cut to whole numbers and wrap at 256: place 1500 holds 1, place 256,000 holds 0
  // again. A part put in the wrong place therefore shows, unless it moved by a multiple of
  // 256,000.
  const content = new Uint8Array(size).map((_, place) => place / 1000)
  const path = URL.createObjectURL(new Blob([content], { type: 'video/mp4' }))
  const film = { path, name: '茶园 & 山.mp4', size, duration, thumbnail: '' }
  vi.spyOn(media, 'chooseVideo').mockResolvedValue(film)
  // Set when `setup` runs, so it may be called once `draw` has finished.
  let upload!: () => Promise<FilmInfo | undefined>
  const page = { setup: () => ((upload = useFilmUpload()), () => h('i')) }
  await draw(() => h(page))
  return { platform, content, upload, later: (minutes: number) => (now += minutes * 60_000) }
}

test('a film of 9 MB arrives whole, though its permission ends on the way', async () => {
  const { platform, content, upload, later } = await uploads(9 * MB + 5)
  const write = platform.files.write
  let written = 0
  platform.files.write = (...part) => {
    // The count equals 3 just once, so the clock jumps 11 minutes a single time, which is why one
    // renewal is expected below.
    if (++written === 3) later(11)
    return write(...part)
  }
  const info = await upload()
  const answer = await platform.fetch(new Request(info!.playUrl))
  expect(answer.headers.get('content-type')).toBe('video/mp4')
  expect(Buffer.compare(Buffer.from(await answer.arrayBuffer()), Buffer.from(content))).toBe(0)
  const renewals = platform.calls.filter(({ path }) => path.endsWith('refreshUploadAuth'))
  expect(renewals).toHaveLength(1)
})

test('a part that is refused again and again ends the upload, and says so', async () => {
  const { platform, upload } = await uploads(2 * MB)
  platform.files.write = () => Promise.reject(new Error('full'))
  vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.useFakeTimers()
  // Not awaited: with fake timers its pauses end when the loop below moves the time on, 200 ms a
  // turn. The loop has no other end than the message.
  void upload()
  while (toast() !== '文件上传失败') await vi.advanceTimersByTimeAsync(200)
  expect(platform.rows(films)[0]!.isWhole).toBeUndefined()
})

test('a film that is too long is not sent', async () => {
  // The film lasts 59 seconds, one more than the limit of 58, and is turned down before a row for
  // it exists.
  const { platform, upload } = await uploads(10, 59)
  expect(await upload()).toBeUndefined()
  expect(toast()).toBe('请选择58秒以内的视频')
  expect(platform.rows(films)).toEqual([])
})

test('nobody else sends parts of a film, nor plays half of it; it goes when nobody sends the rest', async () => {
  const { platform, later } = await uploads(10)
  const film = {
    id: 'a',
    uid: 1001,
    type: 'video/mp4',
    uploadAuth: 'known',
    until: Infinity,
    parts: {},
  }
  platform.rows(films).push(film)
  // Reading an empty response as a form gives an empty `FormData` of the kind that `Request` takes
  // as a body.
  const body = await new Response(new URLSearchParams()).formData()
  body.append('file', new Blob(['x'], { type: 'video/mp4' }))
  const send = (authorityToken: string) =>
    platform.fetch(
      new Request('http://127.0.0.1/outside/film/a/0', {
        method: 'POST',
        headers: { authorityToken },
        body,
      }),
    )
  expect([(await send('guessed')).status, (await send('known')).status]).toEqual([401, 200])
  // One part has arrived by now, but the film is not marked as whole, so it is not served.
  expect((await platform.fetch(new Request('http://127.0.0.1/static/film/a.mp4'))).status).toBe(404)
  // The same object lies in the table, so this ends the permission there too. After 50 minutes the
  // one byte is still kept; after 20 more, 70 in all, it is gone.
  film.until = platform.now()
  for (const [minutes, size] of [
    [50, 1],
    [20, undefined],
  ] as const) {
    later(minutes)
    platform.catchUp()
    expect(await platform.files.size('a')).toBe(size)
  }
})

test('a player keeps its speed, begins again when told to loop, and says how far it is', async () => {
  const heard: unknown[] = []
  const src = ref('/1.mp4')
  const place = await draw(() =>
    h(FilmPlayer, {
      src: src.value,
      speed: 1.5,
      loop: true,
      onProgress: (seconds: number) => heard.push(seconds),
      onEnded: () => heard.push('ended'),
    }),
  )
  const start = () => place.querySelector('button')
  start()!.click()
  await nextTick()
  expect(start()).toBeNull()
  lasts(20)
  playTo(7)
  playTo(20)
  // Reaching the end at 20 reports both the place and `ended`, and the film still plays because
  // `loop` began it again.
  expect([heard, played().paused, played().playbackRate]).toEqual([[7, 20, 'ended'], false, 1.5])
  src.value = '/2.mp4'
  await nextTick()
  expect(start()).toBeTruthy()
})
