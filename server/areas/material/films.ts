import type { FilmInfo } from '@/records/film'
import { same } from '@/rules/loose'
import { answerFile } from '../../files'
import { choiceOf } from '../../lines'
import { area, type Call, type Platform } from '../../platform'
import { OUTSIDE, refuse } from '../../table'
import { films, type Film } from '../../tables/material/films'
import { keepUpload } from '../../tables/uploads'

const MINUTE = 60_000
/** So long a film whose upload was broken off can still be gone on with. */
const HOUR = 60 * MINUTE
const LARGEST_PART = 1_048_576
const LARGEST = 300 * LARGEST_PART

/** What is taken, with the ending by which its address is known for a film. */
const endings: Record<string, string> = {
  'video/mp4': 'mp4',
  'video/quicktime': 'mov.mp4',
  'video/webm': 'webm.mp4',
}

function allow(call: Call, film: Film) {
  film.uploadAuth = crypto.randomUUID()
  film.until = call.now + 10 * MINUTE
  const { uploadAuth, id: videoId } = film
  return { uploadAuth, videoId, uploadAddress: `${OUTSIDE}/outside/film/${videoId}` }
}

/** What has come of a film that nobody sends any more. */
function dropBroken({ rows, files, now }: Platform): void {
  const all = rows(films)
  const broken = all.filter(({ isWhole, until }) => !isWhole && until + HOUR < now())
  for (const film of broken) {
    all.splice(all.indexOf(film), 1)
    void files.remove(film.id)
  }
}

/** Films come in parts from whoever has the permission for them, and are played from here. */
export default area(({ get, post, platform }) => {
  platform.chores.push(dropBroken)

  get('/api/v3/vod/uploadAuth', (call) => {
    const film: Film = {
      id: crypto.randomUUID(),
      uid: call.user.id,
      type: '',
      uploadAuth: '',
      until: 0,
      parts: {},
    }
    call.rows(films).push(film)
    return allow(call, film)
  })

  get('/api/v3/vod/refreshUploadAuth', (call) => {
    const film = call.own(films).find(({ id, isWhole }) => id === call.text('videoId') && !isWhole)
    return film ? allow(call, film) : refuse('视频不存在')
  })

  /** A part at its place in the film, or "cover", which ends the upload. */
  post('/outside/film/:videoId/:place', async ({ text, rows, request, now }) => {
    const film = rows(films).find(({ id }) => id === text('videoId'))
    const isAllowed = request.headers.get('authorityToken') === film?.uploadAuth
    if (!film || !isAllowed || film.until < now) return new Response('', { status: 401 })
    const file = (await request.formData()).get('file') as File | null
    if (!file || film.isWhole) return new Response('', { status: 400 })
    const content = new Uint8Array(await file.arrayBuffer())

    if (text('place') === 'cover') {
      const sent = Object.values(film.parts).reduce((sum, length) => sum + length, 0)
      if (!sent || sent !== (await platform.files.size(film.id)))
        return new Response('', { status: 400 })
      if (content.length && file.type === 'image/jpeg')
        film.cover = await keepUpload(platform, file.type, [content])
      film.isWhole = true
      return new Response()
    }

    const place = Number(text('place'))
    const isSound = place >= 0 && place % LARGEST_PART === 0 && place < LARGEST
    if (!isSound || content.length > LARGEST_PART || !choiceOf(endings, file.type))
      return new Response('', { status: 400 })
    await platform.files.write(film.id, place, content)
    film.type = file.type
    film.parts[place] = content.length
    return new Response()
  })

  /** The demo's own merchants show its one film, under the picture of their store. */
  get('/api/v3/vod/playInfo', ({ rows, text }): FilmInfo | null => {
    const codeId = text('videoId')
    const film = rows(films).find(({ id, isWhole }) => id === codeId && isWhole)
    if (film)
      return {
        codeId,
        playUrl: `${OUTSIDE}/static/film/${codeId}.${endings[film.type]}`,
        coverURL: film.cover && `${OUTSIDE}/static/upload/${film.cover}.jpg`,
      }
    if (!Number(codeId)) return null
    const coverURL = `${OUTSIDE}/static/store/${Number(codeId)}.png`
    return { codeId, playUrl: `${OUTSIDE}/static/video/tea.mp4`, coverURL }
  })

  platform.app.get('/static/film/:name', async ({ req, notFound }) => {
    const [id = ''] = req.param('name').split('.')
    const film = platform.rows(films).find((each) => same(each.id, id) && each.isWhole)
    const size = film && (await platform.files.size(id))
    if (!size) return notFound()
    return answerFile(size, film.type, req.header('range'), (first, last) =>
      platform.files.read(id, first, last),
    )
  })
})
