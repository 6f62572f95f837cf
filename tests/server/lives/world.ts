import { tokens } from '@server/people'
import { Refusal } from '@server/table'
import { payments } from '@server/tables/order/payments'
import { ask } from '../client'

/** People who use one platform at random: the same seed goes the same way again. */
export type World = ReturnType<typeof worldOf>

type Found = Record<string, (string | false | number | undefined)[]>

/** One kind of things that people do, and what must hold whatever they do. */
export interface Kind {
  /** How often each is done, and what it is; it may say more of it. */
  deeds: Record<string, [often: number, deed: (world: World) => unknown]>
  /** Begins to watch a world; what it answers says after each deed what is wrong, rule by rule. */
  watch: (world: World) => () => Found | Promise<Found>
}

function worldOf(seed: number) {
  let now = new Date(2026, 5, 15, 10).getTime()
  const client = ask(1001, { now: () => now })
  const { platform } = client
  const known = platform.rows(tokens).find(({ token }) => token === 'known')!
  known.business = true
  let state = seed
  /** From 0 to 1; it only looks like chance. */
  const random = () => {
    state = (state + 0x6d2b79f5) | 0
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state)
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32
  }
  const upTo = (most: number) => 1 + Math.floor(random() * most)
  const one = <T>(list: T[]): T | undefined => list[upTo(list.length) - 1]
  /** The buttons of the backstage page that are about such a record. */
  const buttons = (title: RegExp, isMeant: (text: string) => boolean) =>
    platform.roles
      .filter((role) => title.test(role.title))
      .flatMap((role) => role.rows(platform))
      .filter(({ text }) => isMeant(text))
      .flatMap(({ text, steps }) => Object.keys(steps).map((name) => ({ name, text, steps })))
  return {
    ...client,
    as: (uid: number) => void (known.uid = uid),
    wait: (hours: number) => void (now += hours * 3_600_000),
    random,
    upTo,
    one,
    buttons,
    press(...which: Parameters<typeof buttons>) {
      const button = one(buttons(...which))
      button?.steps[button.name]!()
      return button && `${button.name} ${button.text}`
    },
  }
}

/** Pays an order or the like at the messaging platform; answers its id where there was something to pay. */
export async function payFor({ platform, post }: World, id: number): Promise<number | undefined> {
  await post('/api/order/v2/weixin/pay', { id })
  const open = platform.rows(payments).findLast(({ target }) => target === id)
  if (!open) return undefined
  await post('/outside/messaging/pay', { package: `prepay_id=${open.id}`, paySign: open.key })
  return id
}

/** Lets people live for so many deeds; answers the first rule that broke, with what had led to it. */
export async function live(kind: Kind, seed: number, deeds = 150): Promise<string | undefined> {
  const world = worldOf(seed)
  const look = kind.watch(world)
  const bag = Object.entries(kind.deeds).flatMap(([name, [often]]) =>
    Array.from({ length: often }, () => name),
  )
  const done: string[] = []
  for (let count = 0; count < deeds; count++) {
    const name = world.one(bag)!
    try {
      const more = await kind.deeds[name]![1](world)
      done.push([name, more].filter(Boolean).join(': '))
    } catch (error) {
      if (!(error instanceof Refusal)) throw error
    }
    for (const [rule, found] of Object.entries(await look())) {
      const wrong = found.find(Boolean)
      if (wrong) return [`${rule}. Seed ${seed}: ${wrong}`, ...done.slice(-12)].join('\n  ')
    }
  }
  return undefined
}
