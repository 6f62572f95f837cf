/*
 * Turns the demo's columns into one flat table of articles, where each article carries the title,
 * code and hidden flag of its column. The body text, the dates and the picture addresses are all
 * worked out when the rows are built.
 */
import type { ArticleDetail } from '@/records/article'
import { columns } from '../../demo/course/articles'
import { dateText } from '../../platform'
import { OUTSIDE, table } from '../../table'
import { codePicture } from '../codes'

export interface FiledArticle extends ArticleDetail {
  /** The category code that lists ask for. */
  code: string
  /** Shown only to those who ask for its code. */
  hidden: boolean
}

const HOUR = 3_600_000

export const articles = table<FiledArticle>('articles', ({ now }) =>
  columns.flatMap(({ code, title: categoryTitle, hidden = false, articles }) =>
    articles.map(({ age, pictures = 0, paragraphs, coverCode, fieldValues, ...article }) => {
      const picture = (view: string) => `${OUTSIDE}/static/article/${article.pic}${view}.png`
      // Age counts in days, and the id shifts the hour so that articles of one age differ: age 2
      // with id % 7 = 3 gives 51 hours ago.
      const published = dateText(now() - age * 24 * HOUR - (article.id % 7) * HOUR)
      return {
        ...article,
        categoryTitle,
        code,
        hidden,
        createDate: published,
        time: published,
        pic: coverCode ? codePicture(coverCode) : picture(''),
        fieldValues: fieldValues && {
          ...fieldValues,
          qrcode: codePicture(fieldValues.qrcode ?? ''),
        },
        imgList: Array.from({ length: pictures }, (_, index) => picture(`_${index + 1}`)),
        text: paragraphs
          .map((text) => `<p>${text}</p>`)
          .toSpliced(1, 0, `<p><img src="${picture('_2')}" style="width:100%"></p>`)
          .join(''),
      }
    }),
  ),
)
