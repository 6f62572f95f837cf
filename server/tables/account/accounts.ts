import { customers } from '../../demo/member/customers'
import { table } from '../../table'

/** Accounts of the messaging platform that have signed in, and whose they are. */
export const messagingAccounts = table<{ openId: string; uid: number }>(
  'messagingAccounts',
  () => [],
  { ownerOf: ({ uid }) => uid, onceBy: ({ openId }) => [openId] },
)

/** Who brought a user, and by which share; the first one stays. The latest stand last. */
export const referrals = table<{ uid: number; pid: string; shareCode: string }>(
  'referrals',
  () =>
    customers
      .toReversed()
      .flatMap(({ id: uid, pid }) => (pid ? { uid, pid: String(pid), shareCode: '' } : [])),
  { stays: true, onceBy: ({ uid }) => [uid] },
)

/** By which door and from which source a user came. */
export const arrivals = table<{ uid: number; portType: number; resourceType: string }>(
  'arrivals',
  () =>
    customers.map(({ id: uid, portType, resourceType }) => ({
      uid,
      portType,
      resourceType: String(resourceType),
    })),
  { stays: true, onceBy: ({ uid }) => [uid] },
)

/** Phones that messages of the platform's push service reach. */
export const pushDevices = table<{ uid: number; equipmentCode: string }>('pushDevices', () => [], {
  ownerOf: ({ uid }) => uid,
  onceBy: ({ equipmentCode }) => [equipmentCode],
})
