import type { Belongings } from '../request/belongings'

export default {
  person: ['diagnosis', 'consultation'],
  // A doctor's answers reach nobody else.
  whenPersonGoes: () =>
    void import('@/kit/chatClient').then(
      ({ logOutOfChat }) => logOutOfChat(),
      () => {},
    ),
} satisfies Belongings
