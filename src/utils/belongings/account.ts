import type { Belongings } from '../request/belongings'

export default {
  person: ['imToken', 'myUsername', 'loctionAddressMap', 'REDIRECT_URL', 'signInFrom'],
  tenant: ['chatService', 'tmplIds'],
} satisfies Belongings
