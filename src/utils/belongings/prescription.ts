import type { Belongings } from '../request/belongings'

export default {
  // A doctor's answers reach nobody else.
  whenPersonGoes: () =>
    void import('@/kit/chatClient').then(
      ({ logOutOfChat }) => logOutOfChat(),
      () => {},
    ),
} satisfies Belongings
