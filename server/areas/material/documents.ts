import { html } from 'hono/html'
import { columns } from '../../demo/course/articles'
import { outsidePage } from '../../outside'
import { area } from '../../platform'
import { pdf, typeset } from '../../pdf'
import { materials } from '../../tables/material/materials'

/** What the demo's documents say. */
const paragraphs = columns[0]!.articles.flatMap((article) => [article.title, ...article.paragraphs])

/** The files among the materials: to be read on the web shop's document page, and as they are. */
export default area(({ platform }) => {
  const titleOf = (code = '') =>
    platform.rows(materials).find((material) => material.code === code)?.title

  platform.app.get('/outside/h5/pages/pdfView/index', ({ req }) => {
    const code = req.query('code')
    const title = titleOf(code)
    if (!title) return outsidePage('文档不存在', html`<p>它可能已经被删除</p>`)
    // Not every phone shows a document inside a page.
    return outsidePage(
      title,
      html`${paragraphs.map((text) => html`<p>${text}</p>`)}
        <main><a href="/outside/document/${code}.pdf" target="_blank">下载文档</a></main>`,
    )
  })

  platform.app.get('/outside/document/:name', ({ req, notFound }) => {
    const title = titleOf(req.param('name').replace(/\.pdf$/, ''))
    if (!title) return notFound()
    const lines = typeset([
      [title, 22, 0],
      ...paragraphs.map((text): [string, number] => [text, 12]),
    ])
    return new Response(new Uint8Array(pdf(lines)), {
      headers: { 'content-type': 'application/pdf' },
    })
  })
})
