import { setup } from '../../setup'

export default setup({
  config: { IS_secondary_members: 1 },
  // By bank card.
  parameters: { OPEN_WITHDRAWAL_METHOD: '3' },
})
