import { FILM } from '@/rules/course/lessons'
import type { Loose } from '@/records/loose'
import { report } from '@/utils/request'

interface Followed {
  lessonId: Loose
  catalogId: Loose
  /** 1 seen, 2 heard. */
  type: number
  /** In seconds. */
  length: number
}

/** Towards the end of a film only its end is told. */
const REST = 10

/** Tells the server how far somebody has come in one lesson; it may outlive the lesson's page. */
export function followLesson({ length, ...lesson }: Followed) {
  let position = 0
  /** What the server is known to have heard. */
  let told = -1
  let tens = 0
  const rest = lesson.type === FILM ? REST : 0

  async function tell(): Promise<void> {
    const duration = position
    if (told > 0 && duration - told < 1) return
    const reply = await report('/api/lesson/play/progress', { ...lesson, duration })
    if (reply.ok) told = Math.max(told, duration)
  }

  return {
    report: tell,
    /** It plays, and has come to this second. */
    at(seconds: number): void {
      position = seconds
      const next = Math.ceil(seconds)
      if (!next || next % 10 || next === tens || length - seconds <= rest) return
      tens = next
      void tell()
    },
    leave: () => void (position > 0 && tell()),
    /** It has been played to its end; what comes now is another round. */
    end(): void {
      const record = { ...lesson, duration: length, isComplete: 1 }
      void report('/api/lesson/play/progress', record)
      position = tens = 0
      told = -1
    },
  }
}
