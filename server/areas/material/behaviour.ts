import { same } from '@/rules/loose'
import { area, dateText, type Call } from '../../platform'
import { refuse } from '../../table'
import { behaviours } from '../../tables/material/behaviour'
import type { KeptBehaviour } from '../../tables/material/keptBehaviour'
import { brief, choiceOf } from '../../lines'

/** Visitors of the stand-in server sit at the machine that it runs on. */
const here = { ip: '127.0.0.1', ipRegion: '内网' }

type Body = Omit<KeptBehaviour, 'id' | 'createDate' | 'writer'>

function save({ rows, newId, now, writer }: Call, body: Body): void {
  rows(behaviours).push({ ...body, ...here, id: newId(), createDate: dateText(now), writer })
}

/** Takes back what was done to this thing by the same token: anybody can name a user. */
function remove({ rows, writer }: Call, { uid, behaviorType, type, bindId }: Body): void {
  const all = rows(behaviours)
  const index = all.findLastIndex(
    (row) =>
      row.writer === writer &&
      same(row.uid, uid) &&
      same(row.behaviorType, behaviorType) &&
      same(row.type, type) &&
      same(row.bindId, bindId),
  )
  if (index >= 0) all.splice(index, 1)
}

const services: Record<string, (call: Call, body: Body) => void> = {
  '/api/behavior/saveBrowse': save,
  '/api/behavior/save': save,
  '/api/behavior/remove': remove,
}

export default area(({ post }) => {
  /** The gateway to the platform's services: visitors' records pass through it too. */
  post('/api/v3/application/public', (call) => {
    const { uri, code, body } = call.data
    const service = code === 'sys.behavior.service' ? choiceOf(services, uri) : undefined
    if (!service || !body) refuse('服务不存在')
    service(call, brief(body))
  })
})
