import { expect, test } from 'vitest'
import { createPlatform } from '@server/index'
import type { Platform } from '@server/platform'
import { setStorage } from '@/utils/request'
import { answer, dialog, openApp, sees, tap } from './app'

const KEEPER = 1002
const TEA_HOUSE = 12

/** A form that several people can have open at once. */
export interface Form {
  route: string | ((platform: Platform) => string)
  user?: number
  store?: number
  prepare?: (platform: Platform) => void
  /** Stands on the page once its form is filled. */
  shows?: string
  /** What a colleague saves while the page lies open. */
  meanwhile: (platform: Platform) => void
  /** What is typed and chosen there. */
  typed: () => Promise<void>
  save?: string
  /** It asks once more, or says that it is done. */
  confirms?: boolean
  /** What the server holds in the end: both. */
  held: (platform: Platform) => unknown
  both: unknown
}

/** Opens it as its keeper of the tea house, where it names nobody else. */
export const openForm = async ({
  route,
  user = KEEPER,
  store = TEA_HOUSE,
  prepare,
  shows,
}: Form) => {
  const platform = createPlatform()
  prepare?.(platform)
  setStorage('inMerchantId', store)
  await openApp({ route: typeof route === 'string' ? route : route(platform), user, platform })
  if (shows) await sees(shows)
  return platform
}

/** Whoever saves a form leaves what a colleague has changed meanwhile. */
export const keepsBoth = (forms: Record<string, Form>) =>
  test.each(Object.entries(forms))(
    '%s: what a colleague has changed meanwhile stays, as does what was typed',
    async (_, form) => {
      const { meanwhile, typed, save = '保存', confirms, held, both } = form
      const platform = await openForm(form)
      meanwhile(platform)
      await typed()
      await tap(save)
      if (confirms) await answer('confirm')
      expect([held(platform), dialog()]).toEqual([both, undefined])
    },
  )
