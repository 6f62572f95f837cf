/*
 * Searches the members, narrows them to today's newcomers and dresses one page of them with their
 * latest deed. The search sorts before anything is paged, so pages follow registration time.
 */
import type { User } from '@/records/user'
import { isOn } from '@/rules/loose'
import { isWithin } from '@/rules/periods'
import type { Call } from '../../platform'
import { memberNotes, memberRow, membersOf } from '../../tables/member/members'
import { behaviourRecord, latestDeeds } from './visitors'

/** Those whose name or phone holds the text that was typed, the latest first. */
export function foundMembers(call: Call, members = membersOf(call)): User[] {
  // An empty search matches everybody, since every string includes ''. Members without a
  // registerTime sort last.
  const search = call.text('search').trim()
  const noted = (id: number) => call.rows(memberNotes).find(({ uid }) => uid === id)?.manageMarkName
  return members
    .filter(({ id, realName, nickName, mobile }) =>
      [noted(id), realName, nickName, mobile].join(' ').includes(search),
    )
    .toSorted((a, b) => (b.registerTime ?? '').localeCompare(a.registerTime ?? ''))
}

/**
 * The phone is demanded only when isBindMobile is on.
 */
export const cameToday = (call: Call): User[] =>
  foundMembers(call).filter(
    ({ registerTime, mobile }) =>
      registerTime &&
      isWithin(registerTime, call.platform.today()) &&
      (!isOn(call.data.isBindMobile) || mobile),
  )

/** A page of people with what they did last. */
export function activeMembers(call: Call, members: User[]) {
  const latest = latestDeeds(call, members)
  const list = call.page(members).map((person) => {
    const deed = latest.get(person.id)
    // Whoever has done nothing yet stays on the page, with content and behaviorTime undefined.
    const { content, createDate } = deed ? behaviourRecord(call, deed) : {}
    return { ...memberRow(call, person), content, behaviorTime: createDate }
  })
  // The total counts everybody passed in, not just this page.
  return { list, total: members.length }
}
