import { onScopeDispose } from 'vue'
import { showLoading, showToast } from '@/kit/dialogs'
import { sendFilm, type FilmPermission } from '@/kit/film'
import { chooseVideo } from '@/kit/media'
import type { FilmInfo } from '@/records/film'
import { getRequest } from '@/utils/request/road'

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

/**
 * Lets the user choose or take a short film and puts it among the platform's films; nothing when he
 * turned back or it did not arrive. Who leaves the page meanwhile stops it.
 */
export function useFilmUpload(): () => Promise<FilmInfo | undefined> {
  const leaving = new AbortController()
  onScopeDispose(() => leaving.abort())

  return async () => {
    const film = await chooseVideo()
    if (!film) return undefined
    if (Math.floor(film.duration) > LONGEST) {
      showToast(`请选择${LONGEST}秒以内的视频`)
      return undefined
    }
    const hide = showLoading('视频上传中')
    let videoId = ''
    try {
      const allowed = await permission('/api/v3/vod/uploadAuth?fileName=', film.name)
      if (!allowed) return undefined
      const [content, cover] = await Promise.all([film.path, film.thumbnail].map(contentOf))
      const renew = () => renewal(allowed.videoId)
      if (await sendFilm(content!, cover!, allowed, renew, leaving.signal))
        videoId = allowed.videoId
    } finally {
      hide()
    }
    if (!videoId) showToast(leaving.signal.aborted ? '文件已暂停上传' : '文件上传失败')
    return videoId ? getPlayInfo(videoId) : undefined
  }
}
