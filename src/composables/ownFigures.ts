import { isAuth, type Reply } from '@/utils/request'

/**
 * For pages that show one person's figures: nothing of his stays when somebody else is signed in, and
 * an answer that comes after he has left is dropped.
 */
export function useOwnFigures(forget: () => void) {
  let owner: unknown = ''
  return {
    /** Looks who is signed in, on every showing. */
    welcome(): void {
      if (owner !== isAuth()) forget()
      owner = isAuth()
    },
    async show<T = unknown>(
      answer: Promise<Reply<T>>,
      fill: (value: NonNullable<T>) => void,
    ): Promise<void> {
      const asker = isAuth()
      const reply = await answer
      if (reply.ok && reply.data != null && asker === isAuth()) fill(reply.data)
    },
  }
}
