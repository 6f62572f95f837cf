import type { BehaviourRecord } from '@/records/member'
import type { User } from '@/records/user'
import { readJson, same } from '@/rules/loose'
import { people } from '../../people'
import type { Call } from '../../platform'
import { recorded } from '../../tables/material/behaviour'
import type { KeptBehaviour } from '../../tables/material/keptBehaviour'
import { memberNotes } from '../../tables/member/members'
import { knownSubject, nameOfSubject } from '../material/subjects'

const verbs: Record<number, string> = {
  1: '关注了',
  2: '收藏了',
  3: '点赞了',
  4: '浏览了',
  5: '分享了',
  6: '评论了',
  7: '加购了',
  9: '支付了',
  14: '点击了',
}

/** The source that a share of each kind of thing stands for. */
export const sources: Record<number, number> = { 1: 4, 2: 2, 3: 6, 7: 3, 8: 8, 9: 7, 15: 7 }

/** What signed-in people did, the newest first, as far as it can be told in a sentence. */
export const deedsOf = (call: Call, members: Pick<User, 'id'>[]): KeptBehaviour[] => {
  const ids = new Set(members.map(({ id }) => String(id)))
  return recorded(call)
    .filter(
      ({ uid, behaviorType, content, typeName }) =>
        ids.has(String(uid)) &&
        (content || verbs[behaviorType]) &&
        // A page without a title goes by its path.
        !typeName?.includes('/'),
    )
    .sort((a, b) => b.createDate.localeCompare(a.createDate))
}

export function behaviourRecord(call: Call, record: KeptBehaviour): BehaviourRecord {
  const { uid, type, bindId, behaviorType, shareUid, parentCode } = record
  const subject = knownSubject(call, { type, bindId })
  const person = (id: unknown) => call.rows(people).find((each) => same(each.id, id as number))
  const actor = person(uid)
  const sharer = same(shareUid, uid) ? undefined : person(shareUid)
  const what = subject ? `《${nameOfSubject(call, { type, bindId })}》` : record.typeName || '商城'
  return {
    id: record.id,
    uid: Number(uid),
    avatar: actor?.avatar,
    nickName: actor?.nickName,
    mobile: actor?.mobile,
    manageMarkName: call.rows(memberNotes).find((note) => same(note.uid, uid))?.manageMarkName,
    content: record.content || `${verbs[behaviorType]}${what}`,
    type,
    behaviorType,
    bindId,
    // A purchase names what was bought.
    behaviorAppParams: subject
      ? [{ title: subject.title, pic: subject.pic, bindId }]
      : readJson(record.params, []),
    createDate: record.createDate,
    ip: record.ip,
    ipRegion: record.ipRegion,
    region: record.ipRegion,
    readTime: record.readTime,
    payDuration: record.play?.payDuration,
    referenceRealName: sharer?.realName || sharer?.nickName,
    sourceType: parentCode || sharer ? (sources[type] ?? 7) : 1,
  }
}

/** What each of these people did last, or did last of one kind. */
export function latestDeeds(
  call: Call,
  members: User[],
  kind?: number,
): Map<number, KeptBehaviour> {
  const latest = new Map<number, KeptBehaviour>()
  for (const deed of deedsOf(call, members))
    if ((!kind || deed.behaviorType === kind) && !latest.has(Number(deed.uid)))
      latest.set(Number(deed.uid), deed)
  return latest
}
