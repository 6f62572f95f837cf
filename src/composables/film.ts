import { onScopeDispose } from 'vue'
import { showLoading, showToast } from '@/kit/dialogs'
import { sendFilm, type FilmPermission } from '@/kit/film'
import { chooseVideo, type ChosenVideo } from '@/kit/media'
import { thisPage } from '@/kit/page'
import { pause } from '@/kit/pause'
import type { FilmInfo } from '@/records/film'
import { getRequest } from '@/utils/request/road'
import { whileSending } from './chosenFiles'
import { triesAgain } from './upload'

/** In seconds. */
const LONGEST = 58

const permission = async (path: string, value: string) => {
  const reply = await getRequest<FilmPermission>(`${path}${encodeURIComponent(value)}`)
  return reply.ok ? reply.data : undefined
}
const renewal = (videoId: string) => permission('/api/v3/vod/refreshUploadAuth?videoId=', videoId)

const contentOf = async (path: string): Promise<Blob> =>
  path ? (await fetch(path)).blob() : new Blob()

/** Where a film is played from; nothing when it is not there. */
export async function getPlayInfo(videoId: string): Promise<FilmInfo | undefined> {
  const reply = await getRequest<FilmInfo | null>('/api/v3/vod/playInfo', { videoId })
  return reply.ok && reply.data?.playUrl ? reply.data : undefined
}

/** A film that has just arrived is being prepared for a while. */
const LOOKS = 5
const PAUSE = 1000

async function preparedFilm(videoId: string, signal: AbortSignal): Promise<FilmInfo | undefined> {
  for (let look = 1; !signal.aborted; look++) {
    const film = await getPlayInfo(videoId)
    if (film || look === LOOKS) return film
    await pause(PAUSE)
  }
  return undefined
}

/**
 * Lets the user choose or take a short film and puts it among the platform's films; nothing when he
 * turned back, or when it did not arrive and he has let it go. Who leaves the page meanwhile stops it.
 */
export function useFilmUpload(): () => Promise<FilmInfo | undefined> {
  const page = thisPage()
  const leaving = new AbortController()
  const { signal } = leaving
  onScopeDispose(() => leaving.abort())

  async function send(film: ChosenVideo): Promise<FilmInfo | undefined> {
    const hide = showLoading('视频上传中')
    try {
      const allowed = await permission('/api/v3/vod/uploadAuth?fileName=', film.name)
      if (!allowed) return undefined
      const [content, cover] = await Promise.all([film.path, film.thumbnail].map(contentOf))
      const renew = () => renewal(allowed.videoId)
      const isThere = await sendFilm(content!, cover!, allowed, renew, signal)
      return isThere ? await preparedFilm(allowed.videoId, signal) : undefined
    } finally {
      hide()
    }
  }

  return () =>
    whileSending(page, async () => {
      const film = await chooseVideo()
      if (!film) return undefined
      if (Math.floor(film.duration) > LONGEST) {
        showToast(`请选择${LONGEST}秒以内的视频`)
        return undefined
      }
      for (;;) {
        const info = await send(film)
        if (!info && signal.aborted) showToast('文件已暂停上传')
        if (info || signal.aborted || !(await triesAgain(page))) return info
      }
    })
}
