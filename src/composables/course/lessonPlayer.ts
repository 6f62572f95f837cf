/*
 * Runs the playback of a course's lessons, one at a time. A caller hands a lesson to `take`, which
 * ends the former one, and then calls `start`, which fetches the medium, begins a progress
 * follower and plays a film or a sound. Positions flow back into that follower, from the film
 * through `filmAt` and from the shared audio track through a watcher. The record of the sound
 * being heard is shared by all players, so its end is still told after the page that began it has
 * closed.
 */
import { nextTick, onScopeDispose, reactive, shallowRef, watch } from 'vue'
import { useBehaviour } from '@/action_sdk/pageHooks'
import type FilmPlayer from '@/components/base/film-player.vue'
import { audio, onAudio, playAudio, setAudioSpeed, stopAudio } from '@/kit/audioPlayer'
import { onHide, onShow, onUnload, thisPage } from '@/kit/page'
import type { CatalogEntry, Course, LessonMedium } from '@/records/lesson'
import { FILM, SOUND } from '@/rules/course/lessons'
import { same } from '@/rules/loose'
import { useTurns } from '../latest'
import { useRequest } from '../request'
import { followLesson } from './lessonProgress'

type Shown = typeof FILM | typeof SOUND

/** The lesson that is heard. It ends where it ends, also when its page is gone by then. */
let heard: { src?: string; end: () => void } | undefined
// The audio track is shared, so the sources are compared: the end of some other sound must not
// complete this lesson.
onAudio('ended', () => void (heard?.src === audio.track?.src && heard?.end()))

/** Plays one lesson of a course at a time: a film on the page, or a sound that goes on without it. */
export function useLessonPlayer(course: () => Course | undefined) {
  const page = thisPage()
  const behaviour = useBehaviour()
  const { getRequest } = useRequest()
  const takeTurn = useTurns()
  const film = shallowRef<InstanceType<typeof FilmPlayer> | null>(null)
  let isMine = takeTurn()
  let progress: ReturnType<typeof followLesson> | undefined

  const player = reactive({
    lesson: undefined as CatalogEntry | undefined,
    /** Without either the course's picture stands there. */
    shows: undefined as Shown | undefined,
    medium: undefined as LessonMedium | undefined,
    isLoop: false,
    speed: 1,
  })
  const isHeard = () => player.shows === SOUND && audio.track?.src === player.medium?.videoUrl

  /** Another lesson has its turn, or another medium of it: nothing of the former goes on. */
  function take(lesson: CatalogEntry | undefined, shows?: Shown): () => boolean {
    // The follower tells its last position before it is dropped.
    progress?.leave()
    progress = undefined
    film.value?.stop()
    // This has to come before `medium` is cleared, because `isHeard` compares the track with it.
    // Without a medium and a track, undefined would equal undefined.
    if (player.medium && isHeard()) stopAudio()
    Object.assign(player, { lesson, shows, medium: undefined })
    return (isMine = takeTurn())
  }

  /** Fetches what the lesson consists of and plays it. */
  async function start(): Promise<void> {
    const { lesson, shows } = player
    // Kept from before the request: `take` replaces `isMine`, so reading it afterwards would let a
    // late answer pass as the newer lesson's.
    const isStillMine = isMine
    if (!lesson || !shows) return
    const type = same(lesson.type, SOUND) ? SOUND : shows
    const query = { catalogId: lesson.id, type }
    const reply = await getRequest<LessonMedium | null>('/api/lesson/video/info', query, true)
    if (!reply.ok || !reply.data || !isStillMine()) return
    player.medium = reply.data
    // A missing duration becomes length 0, and then no steps in between are told: at second 10, 0
    // - 10 <= 0 holds.
    progress = followLesson({
      lessonId: course()?.id ?? '',
      catalogId: lesson.id,
      type: shows,
      length: Number(reply.data.duration) || 0,
    })
    if (shows === SOUND) return playSound()
    stopAudio()
    // The film element may only be rendered once `medium` is set.
    await nextTick()
    await film.value?.play()
  }

  function playSound(): Promise<void> {
    const { medium, lesson } = player
    // Held by the closure below, so `end` still reaches this follower after `progress` has been
    // cleared; a loop goes on only while both are the same.
    const own = progress
    const src = medium?.videoUrl
    if (!src) return start()
    if (!isHeard()) void own?.report()
    player.speed = 1
    setAudioSpeed(1)
    heard = {
      src,
      end() {
        own?.end()
        if (player.isLoop && !page.isClosed && own === progress) void playSound()
      },
    }
    const { title, pic: cover } = course() ?? {}
    return playAudio({ src, title, singer: lesson?.title, cover })
  }
  watch(
    () => (isHeard() ? audio.position : 0),
    (seconds) => void (seconds && progress?.at(seconds)),
  )

  /** The film tells where it is. */
  function filmAt(seconds: number): void {
    progress?.at(seconds)
    const length = Number(player.lesson?.duration) || 0
    behaviour.PAGE_DATA_INIT_FN({ VIDEO_PALY_DURATTON: seconds, VIDEO_DURATTON: length })
  }

  function changeType(): Promise<void> {
    take(player.lesson, player.shows === FILM ? SOUND : FILM)
    return start()
  }

  onHide(() => film.value?.float())
  onShow(() => film.value?.land())
  onUnload(() => progress?.leave())
  onScopeDispose(() => (progress = undefined))

  return Object.assign(player, {
    take,
    start,
    playSound,
    changeType,
    filmAt,
    filmPlays: () => void progress?.report(),
    filmEnds: () => progress?.end(),
    setFilm: (shown: unknown) => void (film.value = shown as typeof film.value),
  })
}
export type LessonPlayer = ReturnType<typeof useLessonPlayer>
