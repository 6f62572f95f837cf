import { useBehaviour } from '@/action_sdk/pageHooks'
import { storedConfig } from '@/app/config'
import type { LessonPlayer } from '@/composables/course/lessonPlayer'
import { usePagedList } from '@/composables/pagedList'
import { useRequest } from '@/composables/request'
import { thisPage } from '@/kit/page'
import { navigateTo } from '@/kit/pages'
import type { CatalogEntry, Course } from '@/records/lesson'
import type { Loose } from '@/records/loose'
import { FILM, firstLesson, GRANTED, isOpen, isText, lessonOf, SOUND } from '@/rules/course/lessons'
import { isOn, same } from '@/rules/loose'
import { sayWhy } from '@/utils/request'
import type { unlockingFields } from './unlocking'

export const lessonFields = () => ({
  id: '',
  /** The entry that the tree marks. */
  curNameId: 0,
})

interface Parts {
  course: { value?: Course; load: () => unknown }
  player: LessonPlayer
  /** A lesson was tapped for which the customer has been granted a code. */
  openGranted: () => unknown
}

/** The lessons of a course: the first one begins by itself, another one by a tap, if its customer may have it. */
export function useLessons(
  data: ReturnType<typeof lessonFields> & ReturnType<typeof unlockingFields>,
  { course, player, openGranted }: Parts,
) {
  const { getRequest } = useRequest()
  const reportLesson = useLessonReports(() => course.value?.title)
  const catalogue = usePagedList<CatalogEntry>('/api/lesson/catalog?v=1.2', () => ({
    lessonId: data.id,
  }))

  const refresh = () => Promise.all([course.load(), catalogue.reload()])
  /** The course as it stands now; its first lesson begins. */
  async function reload(): Promise<void> {
    await refresh()
    if (course.value) begin()
  }

  /** The one that was on when the phone loaded the app anew, else the first. */
  const kept: { former?: Loose } = thisPage().keep('lesson', () => player.lesson?.id ?? kept.former)
  function begin(): void {
    if (isOn(storedConfig().PASS_REVIEW)) return
    const lesson = lessonOf(catalogue.rows, kept.former) ?? firstLesson(catalogue.rows)
    kept.former = undefined
    if (!lesson) return
    if (!isText(lesson)) return choose(lesson)
    // A text that is open waits for its tap.
    if (isOpen(lesson)) return
    data.curNameId = lesson.id
    choose(lesson)
  }

  function tap(entry: CatalogEntry): void {
    data.curNameId = entry.id
    if (isOn(entry.isChapter)) return
    reportLesson(entry)
    if (same(player.lesson?.id, entry.id) && !isText(entry)) return
    if (!same(entry.lockStatus, GRANTED)) return choose(entry)
    data.isShowPermission = false
    player.take(entry)
    void openGranted()
  }

  function choose(lesson: CatalogEntry): void {
    data.isShowPermission = false
    const medium = same(lesson.type, SOUND) ? SOUND : FILM
    const isMine = player.take(lesson, isText(lesson) ? undefined : medium)
    if (isOpen(lesson, course.value)) open(lesson)
    else void askWhetherOpen(lesson, isMine)
  }

  async function askWhetherOpen(lesson: CatalogEntry, isMine: () => boolean): Promise<void> {
    const reply = await getRequest<boolean>('/api/lesson/isActivate', { catalogId: lesson.id })
    if (!isMine()) return
    if (!reply.ok) sayWhy(reply)
    else if (isOn(reply.data)) open(lesson)
    else data.isShowPermission = true
  }

  function open(lesson: CatalogEntry): void {
    if (!isText(lesson)) return void player.start()
    const title = `${course.value?.title ?? ''}${lesson.title}`
    navigateTo('/course/content/index', { cateId: lesson.id, id: data.id, title })
  }

  return { catalogue, refresh, reload, tap, choose, open }
}

/** Each lesson that is tapped is a visit of its own. */
function useLessonReports(courseTitle: () => string | undefined) {
  const behaviour = useBehaviour()
  let isFirst = true
  return (entry: CatalogEntry): void => {
    if (!isFirst) {
      behaviour.SEND_BROWSE_FN()
      behaviour.PAGE_DATA_CLEAR_FN({
        CURRENT_CODE: true,
        VIDEO_PALY_DURATTON: true,
        VIDEO_DURATTON: true,
        ACTION_ENTER_TIME: true,
        ACTION_STAY_TIME: true,
        ACTION_OUT_TIME: true,
      })
    }
    isFirst = false
    const { catalogType, duration, id, mode, title, type, vid } = entry
    const seen = { catalogType, curNameId: id, duration, id, mode, title, type, vid }
    behaviour.PAGE_DATA_INIT_FN({
      CONTENT: `浏览了《${courseTitle()} > ${title}》`,
      PARAMS: JSON.stringify([seen]),
    })
  }
}
