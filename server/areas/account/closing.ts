import { people, tokens } from '../../people'
import { area, type Call } from '../../platform'
import { messagingAccounts } from '../../tables/account/accounts'
import { addresses } from '../../tables/account/addresses'
import { relatives } from '../../tables/account/relatives'

const without = <T>(rows: T[], isGone: (row: T) => boolean) =>
  void rows.splice(0, rows.length, ...rows.filter((row) => !isGone(row)))

/** Signing out ends the one token that was sent. */
function endToken({ rows, request }: Call) {
  const sent = request.headers.get('authorityToken')
  without(rows(tokens), ({ token }) => token === sent)
}

export default area(({ post }) => {
  post('/api/logout', (call) => call.visitor && endToken(call))

  /** Closing an account frees its phone and removes what it says of people; orders stay with their stores. */
  post('/api/cancellation', ({ rows, user }) => {
    const { id } = user
    for (const table of [tokens, messagingAccounts, addresses, relatives])
      without<{ uid?: number }>(rows(table as typeof tokens), ({ uid }) => uid === id)
    without(rows(people), (person) => person.id === id)
  })
})
