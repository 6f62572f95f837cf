import { deviceInfo } from '@/kit/system'
import type { Loose } from '@/records/loose'
import { readScene } from '@/rules/material/codeScene'
import { getRequest, report, type Reply } from './road'
import { currentUser, redirectIndex } from './session'
import { getStorage, setStorage } from './storage'

/** Whether somebody is signed in; opens the sign-in page when asked to. */
export function isLogins(redirect = false): boolean {
  if (currentUser()?.id) return true
  if (redirect) redirectIndex()
  return false
}

/** The same question for those who wait; it opens the sign-in page unless it is silent. */
export async function isLogin(silent = false): Promise<boolean> {
  return isLogins(!silent)
}

/** The signed-in user's id; empty when nobody is. */
export const isAuth = () => currentUser()?.id ?? ''

/** The door that a user came through: 9 is the app, 4 the company messenger. */
export function getUserPort(): { port: number; resourceType: null } {
  return { port: /wxwork/i.test(navigator.userAgent) ? 4 : 9, resourceType: null }
}

export function savePortAndSource({ source, uid }: { source?: unknown; uid: unknown }) {
  const portType = getUserPort().port
  const resourceType = source || ([2, 3, 4, 5].includes(portType) ? 7 : source)
  return report('/api/v3/application/behavior/saveUserResourcePort', {
    portType,
    resourceType: resourceType ?? '',
    uid,
  })
}

/** Binds a signed-in visitor of a shared page to its sharer; nobody waits for the answers. */
export async function silenceLogin(
  sharerId?: unknown,
  _storeId?: unknown,
  source?: unknown,
  shareCode?: unknown,
): Promise<void> {
  if (!isLogins()) return
  void savePortAndSource({ source, uid: isAuth() })
  void report('/api/v3/distribution/lock', { pid: sharerId ?? '', shareCode: shareCode ?? '' })
}

/** What stands behind a printed code, under the keys of a link, with the one who made it. */
export async function readCode(
  scene: string,
  places?: string[],
): Promise<Reply<Record<string, string>>> {
  const reply = await getRequest<{ scene?: string; userId?: Loose } | null>('/api/code/params', {
    scene,
  })
  if (!reply.ok) return reply
  const { scene: text, userId } = reply.data ?? {}
  return { ok: true, data: { ...readScene(text, places), ...(userId && { userId: `${userId}` }) } }
}

/** The same for those who wait for it; nothing when it could not be read. */
export async function loadCodeParams(scene?: string): Promise<Record<string, string>> {
  const reply = scene ? await readCode(scene) : undefined
  return reply?.ok ? reply.data : {}
}

/** The signed-in user's notifications come to this phone from now on. */
export async function savePushCid(): Promise<void> {
  if (!isLogins()) return
  if (!getStorage('pushCid')) setStorage('pushCid', deviceInfo().deviceId)
  const equipmentCode = getStorage('pushCid')
  await report('/api/equipmentCode/save', { userType: 1, pushChannel: 2, equipmentCode })
}
