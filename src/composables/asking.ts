import { showToast } from '@/kit/dialogs'
import { thisPage } from '@/kit/page'

/** What a page asks the server for by `load`, and what its steps wait for by `isKnown`. */
export function useAsking<Answer>(ask: () => Promise<Answer>) {
  const page = thisPage()
  let latest: Promise<unknown> | undefined
  const load = (): Promise<Answer> => {
    const asked = ask()
    latest = asked
    return asked
  }
  /** The page may ask anew meanwhile: then the last answer counts. */
  async function answered(isThere: () => boolean): Promise<void> {
    for (let asked; !isThere() && asked !== latest;) await (asked = latest)
  }

  /**
   * Waits until it `isThere`, asks again for what got lost, and says what is lacking where it can't be had.
   * Whoever has opened another page meanwhile wants the step no longer. What only leads on does so too
   * where the server has still `isRefused` to say it.
   */
  async function isKnown(
    isThere: () => boolean,
    lack: () => string,
    isRefused = () => false,
  ): Promise<boolean> {
    if (isThere()) return true
    await answered(isThere)
    if (!isThere()) {
      void load()
      await answered(isThere)
    }
    return page.isTop && (isThere() || isRefused() || showToast(lack()))
  }
  return { load, isKnown }
}
