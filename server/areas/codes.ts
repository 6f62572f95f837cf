/*
 * Prints codes for pages under two paths that behave alike, and turns a code's key back into the
 * scene and user kept with it.
 */
import { area } from '../platform'
import { refuse } from '../table'
import { codes, printCode } from '../tables/codes'

export default area(({ get }) => {
  for (const path of ['/api/program/codev', '/api/program/myCode'])
    get(path, (call) => printCode(call, call.text('page'), call.text('scene')))

  get('/api/code/params', ({ rows, text }) => {
    const code = rows(codes).find(({ key }) => key === text('scene')) ?? refuse('该码已失效')
    return { scene: code.scene, userId: code.userId ?? '' }
  })
})
