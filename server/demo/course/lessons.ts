/**
 * Holds the lessons of each course, keyed by the course's id. An entry is either a lesson or a
 * chapter with lessons of its own, and a course may mix the two, as 8404 does. To tell them apart,
 * look at the second element: a string is the kind of a lesson, an array is the content of a
 * chapter.
 */
type Kind = 'film' | 'sound' | 'both' | 'text'
export type LessonRow = [title: string, kind: Kind, isFree?: 'free']
export type Chapter = [title: string, lessons: LessonRow[]]

const solarTerms =
  '立春 雨水 惊蛰 春分 清明 谷雨 立夏 小满 芒种 夏至 小暑 大暑 立秋 处暑 白露 秋分 寒露 霜降 立冬 小雪'

/** What is taught, by course. */
export const catalogues: Record<number, (LessonRow | Chapter)[]> = {
  8401: [
    ['第一天 认识你的茶', 'film'],
    ['第二天 水温差十度', 'film'],
    ['第三天 听水开的声音', 'sound'],
    ['第四天 投茶三种手法', 'both'],
    ['第五天 出汤不洒', 'film'],
    ['第六天 一张茶席清单', 'text'],
  ],
  8402: solarTerms.split(' ').map((term, index): LessonRow => {
    // Without `as const` these would be plain strings, which a `LessonRow` does not accept.
    const kinds = ['film', 'both', 'sound', 'text'] as const
    const title = `${term} 的一道家常菜`
    // Only 立春 is free. The kinds then go round: 雨水 has index 1 and gets 'both', 清明 has index 4 and
    // gets 'film' again.
    return index ? [title, kinds[index % 4]!] : [title, 'film', 'free']
  }),
  8403: [
    [
      '第一章 先松开',
      [
        ['肩颈为什么会紧', 'film', 'free'],
        ['跟着呼吸放松', 'sound', 'free'],
        ['靠墙天使', 'both'],
        ['办公桌前八分钟', 'film'],
      ],
    ],
    [
      '第二章 再练强',
      [
        ['弹力带三式', 'film'],
        ['睡前的十次耸肩', 'sound'],
        ['一周训练表', 'text'],
      ],
    ],
    [
      '第三章 养成习惯',
      [
        ['椅子和屏幕的高度', 'text'],
        ['午休舒展', 'both'],
        ['带走这套操', 'film'],
      ],
    ],
  ],
  8404: [
    ['开课前先拍一张货架', 'text', 'free'],
    [
      '第一章 看见',
      [
        ['黄金视线在哪里', 'film'],
        ['灯光的三个错误', 'film'],
        ['价签怎么写', 'text'],
      ],
    ],
    [
      '第二章 动线',
      [
        ['让客人多走三步', 'film'],
        ['收银台前的两平米', 'both'],
        ['店长语音答疑', 'sound'],
      ],
    ],
  ],
  8405: [
    ['绿茶：一抹春天', 'film', 'free'],
    ['白茶与黄茶', 'film'],
    ['青茶：七泡有余香', 'both'],
    ['红茶与黑茶', 'film'],
    ['六大茶类对照表', 'text'],
  ],
  8406: [
    ['天地盖', 'film'],
    ['抽屉盒', 'film'],
    ['翻盖磁吸盒', 'both'],
    ['展开图怎么看', 'text'],
  ],
}
