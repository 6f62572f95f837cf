import { useBehaviour } from '@/action_sdk/pageHooks'
import { keepSharer, switchTenant } from '@/app/tenant'
import { onLoad, onShare, onShow, thisPage } from '@/kit/page'
import { navigateTo } from '@/kit/pages'
import type { Card } from '@/records/card'
import type { MaterialDetail } from '@/records/material'
import { currentTenant, isAuth, silenceLogin } from '@/utils/request'
import { convertUrlObj } from '@/utils/util'
import { useAccountPrompt } from '../account/accountPrompt'
import { useRecord } from '../record'

/** That somebody has come by a material, as his way to the tenant. */
export const BY_MATERIAL = 8

interface Options {
  /** What the page's links call the code of the material. */
  key?: 'ccode' | 'code'
  /** Its figures needn't be fresh when the visitor comes back. */
  once?: boolean
  /** Its cards say nothing but the title. */
  plainCard?: boolean
  /** The page shows no card of the sharer. */
  noSharer?: boolean
  /** A code that is not the messaging platform's own leads here, but binds nobody. */
  looseCodes?: boolean
}

/**
 * A customer has opened a material that somebody shared. The app goes to the sharer's tenant, the
 * visitor belongs to the sharer, and whoever comes by the visitor's own share belongs under his visit.
 */
export function useLanding({
  key = 'ccode',
  once = false,
  plainCard = false,
  noSharer = false,
  looseCodes = false,
}: Options = {}) {
  const page = thisPage()
  const { query } = page
  const behaviour = useBehaviour()
  const account = useAccountPrompt()
  const material = useRecord<MaterialDetail>(
    '/api/v3/material/library/detail',
    () => ({ code: query[key] }),
    { take: ({ title }) => (page.window.title = title) },
  )
  const card = useRecord<Card>('/api/v3/visiting/card/user', () => ({ userId: query.userId }))

  onLoad(async () => {
    behaviour.PAGE_DATA_INIT_FN({ BIND_ID: query[key] })
    if (looseCodes && query.x_code_id) switchTenant(query.appId)
    // Whoever was sent by nobody has found it himself.
    else await arrive(query, query.userId ? BY_MATERIAL : '')
    if (query.userId) account.isComplete()
    await material.load()
  })
  onShow(() => {
    if (query.userId && !noSharer) void card.load()
    if (material.value && !once) void material.load()
    account.checkLater()
  })

  onShare(() => {
    const { title, pic: imageUrl, brief: desc, rootCode, code } = material.value ?? {}
    const keys = { [key]: code ?? query[key], rootCode: rootCode ?? query.rootCode }
    const path = pathOf(page.route, keys)
    const shared = { title, imageUrl, ...(!plainCard && { desc }) }
    // The forward is on record a second later; then it counts on the page.
    if (!once) page.after(2000, () => void material.load())
    return { ...shared, path: behaviour.SHARE_BEHAVIOR_FN({ path, sendShare: true }).path }
  })

  return { material, card, account, openCard: () => openCard(card.value!) }

  function openCard({ id, imageMap, realName }: Card) {
    behaviour.SEND_SELF_FN({
      BEHAVIOR_TYPE: 14,
      BIND_TYPE: 7,
      BIND_ID: id,
      PARAMS: JSON.stringify([{ pic: imageMap, title: realName }]),
      CONTENT: `点击了《${realName}》的名片`,
    })
    navigateTo('/card/index/index', { cardId: id })
  }
}

/** Keeps the tenant and the sharer whom a link names, and binds the visitor to the sharer. */
export async function arrive(
  { appId, userId, merchantId, parentCode }: Record<string, string>,
  source: number | '' = BY_MATERIAL,
) {
  switchTenant(appId)
  keepSharer(userId)
  await silenceLogin(userId, merchantId, source, parentCode)
}

/** The way to a page for those with whom this user shares it. */
export const pathOf = (route: string, keys: Record<string, unknown>): string =>
  `/${route}?${convertUrlObj({ ...keys, appId: currentTenant(), userId: isAuth() || undefined })}`
