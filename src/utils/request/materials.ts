import { creatBehaviorCode, initAction, saveBehavior as recordDeed } from '@/action_sdk/behaviour'
import { navigateTo } from '@/kit/pages'
import type { Loose } from '@/records/loose'
import { getRequest, report, type Data } from './road'
import { isAuth } from './signIn'

/** Marketing materials: the page of each kind, what is shared of them, and what users did with them. */

export interface MaterialLink {
  /** The kind. */
  rootCode: string
  code: string
  /** Of the share that it came from. */
  shareCode?: string
}

interface Presentation {
  /** Goes on with the share that the material came from. */
  withShareCode?: boolean
  /** Articles open as staff see them, not as readers do. */
  asStaff?: boolean
}

const pages: Record<string, string> = {
  native_content: '/martial/content/index',
  grass: '/material/content/index',
  brochure: '/material/pagesDetail/index',
  hair_circle: '/material/shareContent/index',
}

/** Kinds that are files: their pages take no share up. */
const FILES = ['poster', 'file', 'video']

/** Opens the page that presents a material; sales scripts have none. */
export function jumpMaterialDet(
  { rootCode, code, shareCode }: MaterialLink,
  { withShareCode = false, asStaff = false }: Presentation = {},
): boolean {
  if (FILES.includes(rootCode)) return navigateTo(`/material/${rootCode}/index`, { code, rootCode })
  const isArticle = ['native_content', 'grass'].includes(rootCode)
  const page = asStaff && isArticle ? pages.grass : pages[rootCode]
  if (!page) return false
  return navigateTo(page, {
    [isArticle ? 'ccode' : 'code']: code,
    rootCode,
    shareCode: (withShareCode && shareCode) || undefined,
  })
}

/** A new share of a material; nothing when the server gives none. */
export async function shareCode(
  libraryCode: string,
  shareType: string,
  radarId?: Loose,
): Promise<string | undefined> {
  const asked = { libraryCode, shareType, radarId: radarId || undefined }
  const reply = await getRequest<string>('/api/v3/material/share/code', asked, true)
  return reply.ok ? reply.data : undefined
}

/** A new code for a visit or a share. */
export function getBehaviorCode(): string {
  initAction()
  return creatBehaviorCode()
}

interface Shared {
  /** Goes on with this behaviour; a new one when missing. */
  code?: string
  /** What was shared: 8 a material. */
  type?: Loose
  typeName?: string
  client?: string
  source?: string
}

/** Records a share; the answered code is the parent of what is shared next. */
export function shareBehaviorSuccess(
  bindId: Loose,
  { code, type = 8, typeName = '素材', client = 'app', source = '1' }: Shared = {},
): string {
  initAction()
  return recordDeed({
    behaviorType: 5,
    type,
    bindId,
    code,
    uid: isAuth(),
    typeName,
    client,
    source,
  })
}

/**
 * What a user does with courses, contests, materials and people, so that pages can show and undo it:
 * `behavior` 1 follows, 2 collects, 4 looks, 5 agrees, 6 shares; `type` and `bindId` name the thing.
 */
export interface Deed extends Data {
  behavior: Loose
  type: Loose
  bindId: Loose
  /** The sharer. */
  pid?: Loose
  /** The record that this one goes on with. */
  parentId?: Loose
}

/** Answers with the record's id. */
export const saveBehavior = (deed: Deed) => report<Loose>('/api/v3/save', deed)
/** Answers how it stands now: whether the user follows, for one. */
export const getBehavior = <T = unknown>(deed: Deed) => getRequest<T>('/api/v3/get', deed)
export const getBehaviorCount = <T = unknown>(deed: Partial<Deed>) =>
  getRequest<T>('/api/v3/behavior/count', deed)
/** The reader leaves: the time that he has read ends. */
export const getBehaviorUpdate = (id: Loose) => report('/api/v3/update', { id })

/** Nobody waits for it. */
export function shareBrowseBehavior(type: Loose, bindId: Loose, behavior: Loose, sharer?: Loose) {
  void saveBehavior({ type, bindId, behavior, pid: sharer || undefined })
}
