/*
 * Builds a tree of who brought whom by going back and forth between forwards and visits: a
 * person's forwards lead to the visits with their codes, and those visitors to their own forwards.
 * One set of people already placed is shared by the whole walk.
 */
import type { Call } from '../../platform'
import { nameOf, personOf } from './persons'
import type { Forward, Spread, Visit } from './spread'

interface TreeNode {
  name?: string
  image?: string
  children: TreeNode[]
}

/** Who brought whom: at the top those with whom it began, or those who came by one forward. */
export function shareTree(call: Call, { visits, forwards }: Spread, shareCode: string): TreeNode[] {
  const seen = new Set<string>()
  const node = ({ who, uid }: Forward | Visit): TreeNode[] => {
    // Each person stands once, where the walk first meets him. This also ends circles, as when A
    // brings B and B brings A.
    if (seen.has(who)) return []
    seen.add(who)
    const { avatar: image } = personOf(call, uid)
    const own = forwards.filter((forward) => forward.who === who)
    return [{ name: nameOf(call, uid), image, children: own.flatMap(below) }]
  }
  const below = ({ code }: { code: string }): TreeNode[] =>
    visits.filter(({ parent }) => parent === code).flatMap(node)
  if (shareCode) return below({ code: shareCode })
  // Several first forwards of one person make one root, since his node gathers all of his
  // forwards.
  return forwards.filter(({ parent }) => !parent).flatMap(node)
}
