import { useAction } from '@/composables/action'
import type { useLessonPlayer } from '@/composables/course/lessonPlayer'
import { useRequest } from '@/composables/request'
import { showLoading, showToast } from '@/kit/dialogs'
import type { CatalogEntry, GrantedCode } from '@/records/lesson'
import type { Loose } from '@/records/loose'
import { UNLOCKED } from '@/rules/course/lessons'
import { isOn, same } from '@/rules/loose'

export const unlockingFields = () => ({
  /** The chosen lesson is locked. */
  isShowPermission: false,
  /** A code is being typed. */
  isShowPop: false,
  code: '',
  isShowUnlock: false,
  /** Codes that the platform has granted for this course. */
  maticParams: [] as GrantedCode[],
  unlockPerson: 0 as Loose,
})

interface Course {
  /** The course and its lessons as they stand now: a code may open all of them. */
  refresh: () => unknown
  /** The same, and its first lesson begins. */
  reload: () => Promise<unknown>
  openLesson: (lesson: CatalogEntry) => void
  player: ReturnType<typeof useLessonPlayer>
}

/** What unlocks lessons beside buying the course: a code that is typed, or codes that were granted. */
export function useUnlocking(
  data: ReturnType<typeof unlockingFields> & { id: string },
  { refresh, reload, openLesson, player }: Course,
) {
  const { getRequest, postRequest } = useRequest()
  const ofCourse = () => ({ lessonId: data.id })

  const isActivated = async ({ id }: CatalogEntry): Promise<boolean> => {
    const reply = await getRequest<boolean>('/api/lesson/isActivate', { catalogId: id })
    return reply.ok && isOn(reply.data)
  }

  function hidePop(): void {
    data.isShowPop = false
    data.code = ''
  }

  const activation = useAction(async () => {
    if (!data.code) return showToast('请输入兑换码')
    const hide = showLoading('解锁中')
    const reply = await postRequest('/api/v3/cloud/code/manual', { code: data.code })
    hide()
    if (!reply.ok) return
    showToast('解锁成功')
    hidePop()
    void refresh()
    const { lesson } = player
    // The code may be for another lesson than the one that waits.
    if (!lesson || !(await isActivated(lesson))) return
    lesson.lockStatus = UNLOCKED
    if (!same(player.lesson?.id, lesson.id)) return
    data.isShowPermission = false
    openLesson(lesson)
  })

  async function getCode(): Promise<boolean> {
    const reply = await getRequest<GrantedCode[] | null>('/api/v3/cloud/code/getCode', ofCourse())
    if (!reply.ok || !reply.data?.length) return false
    data.maticParams = reply.data
    data.isShowUnlock = true
    return true
  }
  async function getUnlockPerson(): Promise<void> {
    const reply = await getRequest<Loose>('/api/v3/cloud/code/getUserCount', ofCourse())
    if (reply.ok) data.unlockPerson = reply.data ?? 0
  }
  async function openGranted(): Promise<void> {
    if (data.maticParams.length) data.isShowUnlock = true
    else if (!(await getCode())) data.isShowPermission = true
  }

  const maticCourse = useAction(async () => {
    const ids = data.maticParams.map(({ id }) => id)
    const reply = await postRequest('/api/v3/cloud/code/automatic', { ids })
    if (!reply.ok) return
    showToast('解锁成功')
    Object.assign(data, { isShowUnlock: false, isShowPermission: false, maticParams: [] })
    await reload()
  })

  return { activation, maticCourse, hidePop, getCode, getUnlockPerson, openGranted }
}
