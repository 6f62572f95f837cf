import { computed } from 'vue'
import { chooseVideo } from '@/kit/media'
import { onLoad, thisPage, usePage } from '@/kit/page'
import { pageBelow, type Page } from '@/kit/pages'
import type { Card } from '@/records/card'
import type { Loose } from '@/records/loose'
import { same } from '@/rules/loose'
import { isAuth, postRequest, saveBehavior } from '@/utils/request'
import { useAction } from '../action'
import { useEditor, type EditorOptions } from '../editor'
import { useRecord } from '../record'
import { useRequest } from '../request'
import { useStillSays } from '../signedIn'
import { uploadFiles } from '../upload'

const CARD = 23
const LIKE = 3
const VIEW = 4
const FORWARD = 6

/** The card of this id, or else the user's own. */
export const useCard = (id: () => string | undefined, take?: (card: Card) => void) =>
  useRecord<Card>(
    () => (id() ? '/api/v3/visiting/card/info' : '/api/v3/visiting/card/userInfo'),
    () => (id() ? { id: id() } : {}),
    { take },
  )

export const countForward = (id: Loose) =>
  void saveBehavior({ behavior: FORWARD, type: CARD, bindId: id })

/** The card that a page shows, if it shows one. */
const shownOn = (page: Page | undefined): Card | undefined => page?.data.cardInfo

/**
 * Saves parts of a card, the rest stays. This page and the one below show them at once, also when the
 * user has gone back meanwhile: what he writes next begins with them.
 */
export function useCardSaving() {
  const page = thisPage()
  return async (id: Loose | undefined, changes: Partial<Card>, loading = false) => {
    const pages = [page, pageBelow(page)]
    const data = { id: id || undefined, ...changes }
    const reply = await postRequest('/api/v3/visiting/card/saveOrUpdate', data, loading)
    if (!reply.ok) return false
    for (const shown of pages.map(shownOn))
      if (shown && same(shown.id, id)) Object.assign(shown, changes)
    return true
  }
}

/**
 * For a page on which the owner writes a part of his card, which lies in these fields of its data. It begins
 * with what the card's page below shows; without one the card is fetched.
 */
export function useEditedCard<Values extends object>(
  values: Values,
  options: EditorOptions<Card, Values>,
) {
  const page = thisPage()
  const { query } = page
  const { take, ready, isTouched } = useEditor(values, {
    ...options,
    readAgain: () => card.readAgain(),
  })
  const card = useCard(() => query.id, take)
  const saveParts = useCardSaving()
  const shown = shownOn(pageBelow(page))
  if (shown && same(shown.id, query.id)) {
    card.value = shown
    take(shown)
  } else onLoad(() => void card.load())

  async function save(changes: () => Partial<Card>): Promise<boolean> {
    const now = await ready()
    return !!now && saveParts(now.id, changes(), true)
  }
  return { card, save, isTouched }
}

/** A page about one card: that of its `cardId`, or else the user's own. */
export function useBusinessCard(take?: (card: Card) => void) {
  const { data, page } = usePage({ cardId: '', cardInfo: undefined as Card | undefined })
  const { report, toggle } = useRequest()
  const stillSays = useStillSays()
  const card = useCard(
    () => data.cardId,
    (shown) => {
      data.cardInfo = shown
      take?.(shown)
    },
  )
  const isOwn = computed(() => same(card.value?.userId, isAuth() || undefined))
  let isSeen = !!page.former

  /** Whoever looks at somebody else's card is counted once, also where the phone loads the app anew. */
  async function load(): Promise<Card | undefined> {
    const found = await card.load()
    if (found && !isOwn.value && !isSeen) void report('/api/v3/behavior/save', deed(VIEW))
    isSeen ||= !!found
    return found
  }

  const deed = (behavior: number) => ({ type: CARD, behavior, bindId: card.value!.id })

  const { run: like } = useAction(async () => {
    if (!(await stillSays(() => card.value, 'isThumbs'))) return
    const liked = card.value!
    if (!(await toggle('/api/v3/behavior/save', deed(LIKE), !!liked.isThumbs)).ok) return
    liked.thumbs = Number(liked.thumbs ?? 0) + (liked.isThumbs ? -1 : 1)
    liked.isThumbs = !liked.isThumbs
  })

  const saveParts = useCardSaving()
  const save = (changes: Partial<Card>) => saveParts(card.value!.id, changes)
  const { run: changeFilm } = useAction(async () => {
    const film = await chooseVideo()
    const [videoId] = await uploadFiles(film ? [film] : [])
    if (videoId) await save({ videoId })
  })

  return { data, page, card, isOwn, load, like, save, changeFilm }
}
