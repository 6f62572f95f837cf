import type { CatalogEntry, Course, GrantedCode, Lesson, LessonMedium } from '@/records/lesson'
import { priceOf, SOUND, TEXT } from '@/rules/course/lessons'
import { isOn, same } from '@/rules/loose'
import { sentValues } from '../../lines'
import { people } from '../../people'
import { area, type Call } from '../../platform'
import { OUTSIDE, refuse } from '../../table'
import {
  courseCodes,
  learnersOf,
  makeCode,
  nameOfCode,
  orderCourse,
  redeem,
  rightsOf,
  waitingCodes,
} from '../../tables/course/lessonAccess'
import {
  entries,
  FILM_LENGTH,
  lessonCategories,
  lessonProgress,
  lessons,
  SOUND_LENGTH,
  type KeptEntry,
  type KeptLesson,
} from '../../tables/course/lessons'

const courseOf = ({ rows }: Call, id: unknown): KeptLesson =>
  rows(lessons).find((lesson) => same(lesson.id, id as number)) ?? refuse('课程不存在或已下架')

function entryOf(call: Call): { entry: KeptEntry; isAllowed: boolean } {
  const { rows, data } = call
  const entry = rows(entries).find(({ id }) => same(id, data.catalogId)) ?? refuse('课程章节不存在')
  return { entry, isAllowed: rightsOf(call, courseOf(call, entry.lessonId)).mayHave(entry) }
}

export default area(({ get, post, once, platform }) => {
  get('/api/lesson/tree', ({ rows, data }) =>
    rows(lessonCategories)
      .filter(
        ({ isRecommended, parentId }) =>
          (data.attr !== 'recommend' || isRecommended) &&
          (data.parentId ? same(parentId, data.parentId) : !parentId),
      )
      .map(({ id, name }) => ({ id, name })),
  )

  get('/api/lesson/list', (call) => {
    const { rows, data, text } = call
    const within = rows(lessonCategories)
      .filter(({ id, parentId }) => same(id, data.cateId) || same(parentId, data.cateId))
      .map(({ id }) => id)
    const found = rows(lessons).filter(
      ({ cateId, title, isRecommended }) =>
        (data.attr !== 'recommend' || isRecommended) &&
        (!data.cateId || within.includes(cateId)) &&
        title.includes(text('title').trim()),
    )
    const list = call.page(found).map((lesson): Lesson => {
      const { text: _text, label, isRecommended, cateId, ...card } = lesson
      const { isBuy, isLocked } = rightsOf(call, lesson)
      return { ...card, virtualSales: learnersOf(call, lesson), isBuy, isLocked }
    })
    return { list, total: found.length }
  })

  get('/api/lesson/detail', (call): Course => {
    const lesson = courseOf(call, call.data.id)
    const { isRecommended, cateId, ...course } = lesson
    const { isPay, isLocked } = rightsOf(call, lesson)
    return { ...course, virtualSales: learnersOf(call, lesson), isPay, isLocked }
  })

  get('/api/lesson/catalog', (call) => {
    const lesson = courseOf(call, call.data.lessonId)
    const { lockStatus } = rightsOf(call, lesson)
    const all = call.rows(entries).filter(({ lessonId }) => lessonId === lesson.id)
    const shown = (entry: KeptEntry): CatalogEntry => {
      const { lessonId, parentId, ...row } = entry
      if (!isOn(entry.isChapter)) return { ...row, lockStatus: lockStatus(entry) }
      return { ...row, children: all.filter((each) => each.parentId === entry.id).map(shown) }
    }
    return call.page(all.filter(({ parentId }) => !parentId)).map(shown)
  })

  get('/api/lesson/isActivate', (call) => entryOf(call).isAllowed)

  get('/api/lesson/video/info', (call): LessonMedium => {
    const { entry, isAllowed } = entryOf(call)
    if (!isAllowed) refuse('您暂无权限学习本节课')
    const type = call.number('type')
    if (type === TEXT) return { content: textOf(entry) }
    if (type === SOUND)
      return {
        videoUrl: `${OUTSIDE}/static/sound/lesson${entry.id}_${SOUND_LENGTH}.wav`,
        duration: SOUND_LENGTH,
      }
    return { videoUrl: `${OUTSIDE}/static/video/tea.mp4?v=${entry.id}`, duration: FILM_LENGTH }
  })

  post('/api/lesson/play/progress', (call) => {
    const { visitor, rows, number, data } = call
    const { entry, isAllowed } = entryOf(call)
    if (!visitor || !isAllowed) return
    const own = { uid: visitor.id, catalogId: entry.id, type: number('type') }
    const all = rows(lessonProgress)
    const isHere = (row: typeof own) =>
      row.uid === own.uid && row.catalogId === own.catalogId && row.type === own.type
    const former = all.find(isHere)
    const isComplete = !!former?.isComplete || isOn(data.isComplete)
    const progress = { ...own, lessonId: entry.lessonId, duration: number('duration'), isComplete }
    if (former) Object.assign(former, progress)
    else all.push(progress)
  })

  post('/api/lesson/create', (call) => orderCourse(call, courseOf(call, call.data.id)).id)

  get('/api/v3/cloud/code/getCode', (call): GrantedCode[] =>
    waitingCodes(call, courseOf(call, call.data.lessonId)).map((code) => ({
      id: code.id,
      validDate: code.validDate,
      ...nameOfCode(call, code),
    })),
  )
  get('/api/v3/cloud/code/getUserCount', ({ rows, data }) => {
    const used = rows(courseCodes).filter(
      ({ lessonId, usedBy }) => usedBy && same(lessonId, data.lessonId),
    )
    return new Set(used.map(({ usedBy }) => usedBy)).size
  })
  once('/api/v3/cloud/code/manual', (call) => {
    const typed = call.text('code').trim().toUpperCase()
    redeem(
      call,
      call.user,
      call.rows(courseCodes).find(({ code }) => code === typed),
    )
  })
  post('/api/v3/cloud/code/automatic', (call) => {
    const own = call.own(courseCodes)
    for (const id of sentValues(call.data.ids))
      redeem(
        call,
        call.user,
        own.find((code) => same(code.id, id)),
      )
  })

  platform.roles.push({
    title: '课程兑换码',
    rows: ({ rows, daysAgo }) => [
      ...rows(lessons)
        .filter(priceOf)
        .map(({ id: lessonId, title }) => {
          const locked = rows(entries).find(
            (entry) => entry.lessonId === lessonId && !entry.isChapter && !entry.mode,
          )
          return {
            text: `课程：${title}`,
            steps: {
              印一张整课兑换码: () => void makeCode(platform, { lessonId }),
              印一张单节兑换码: () => void makeCode(platform, { lessonId, catalogId: locked?.id }),
              送林小满一节限时课: () =>
                void makeCode(platform, {
                  lessonId,
                  catalogId: locked?.id,
                  uid: 1001,
                  validDate: daysAgo(-1.1),
                }),
            },
          }
        }),
      ...rows(courseCodes)
        .filter(({ usedBy }) => !usedBy)
        .slice(-6)
        .map((code) => {
          const { lessonName, catalogName } = nameOfCode(platform, code)
          const owner = rows(people).find(({ id }) => id === code.uid)
          return {
            text: `${owner ? `已送${owner.nickName}` : `兑换码 ${code.code}`}：${lessonName} ${catalogName ?? '整课'}`,
            steps: {},
          }
        }),
    ],
  })
})

const textOf = ({ title }: KeptEntry) =>
  `<p>这一节没有视频，慢慢读：${title}。</p>
   <p><img src="${OUTSIDE}/static/article/herb.png" style="width:100%"></p>
   <p>一、先把要点抄在便签上，贴在手边。</p><p>二、照着做一遍，记下哪里不顺手。</p><p>三、第二天再做一遍，比较两次的不同。</p>`
