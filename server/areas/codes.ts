import { area } from '../platform'
import { OUTSIDE, refuse, table } from '../table'

/** What stands behind the printed codes that lead into the app. */
export const codes = table<{ key: string; page: string; scene: string; userId?: number }>('codes')

export default area(({ get }) => {
  for (const path of ['/api/program/codev', '/api/program/myCode']) {
    get(path, ({ visitor, text, rows, newId }) => {
      const key = String(newId())
      rows(codes).push({ key, page: text('page'), scene: text('scene'), userId: visitor?.id })
      return `${OUTSIDE}/static/code/${key}.png`
    })
  }

  get('/api/code/params', ({ rows, text }) => {
    const code = rows(codes).find(({ key }) => key === text('scene')) ?? refuse('该码已失效')
    return { scene: code.scene, userId: code.userId ?? '' }
  })
})
