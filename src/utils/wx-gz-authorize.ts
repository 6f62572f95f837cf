import { readStored, removeStored, writeStored } from '@/kit/storage'
import type { User } from '@/records/user'
import { fire } from './eventBus'
import { getStorage, isWebEdition, keepUser, postRequest, public as settings } from './request'

/** The code that the browser has come back with; only one that was asked for here, and only once. */
export function returnedCode(): string | undefined {
  const { searchParams } = new URL(location.href)
  const code = searchParams.get('code')
  if (!code || code === 'undefined' || code === readStored('wechatCode')) return undefined
  return searchParams.get('state') === readStored('wechatState') ? code : undefined
}

/**
 * Signs a visitor of the web edition in by the messaging platform's own page: the browser goes there
 * and comes back with a code, for which the server gives the user.
 */
export async function wxAuthorize(
  parentId?: unknown,
  merchantId?: unknown,
  shareCode?: unknown,
  scope = 'snsapi_userinfo',
  callback?: (user: User) => void,
): Promise<void> {
  if (!isWebEdition()) return
  const here = new URL(location.href)
  const code = returnedCode()
  if (!code) return leaveToAuthorize(here, scope)

  writeStored('wechatCode', code)
  const reply = await postRequest<User>('/api/wechat/loginV2', {
    code,
    parentId: parentId ?? '',
    merchantId: merchantId ?? '',
    shareCode,
    isUnion: false,
  })
  if (!reply.ok) return
  removeStored('wechatCode')
  removeStored('wechatState')
  keepUser(reply.data)
  setTimeout(() => fire('profile.userInfo.update'), 300)
  history.replaceState(history.state, '', withoutCode(here))
  callback?.(reply.data)
}

function withoutCode(address: URL): URL {
  const clean = new URL(address)
  clean.searchParams.delete('code')
  clean.searchParams.delete('state')
  return clean
}

function leaveToAuthorize(here: URL, scope: string): void {
  removeStored('wechatCode')
  const state = crypto.getRandomValues(new Uint32Array(4)).join('')
  writeStored('wechatState', state)
  const query = new URLSearchParams({
    appid: getStorage('wxAppId') || settings.weixinGzAppid,
    redirect_uri: withoutCode(here).href,
    response_type: 'code',
    scope,
    forcePopup: 'true',
    forceSnapShot: 'true',
    state,
    connect_redirect: '1',
  })
  location.assign(`${settings.webAuthorizeUrl}?${query}#wechat_redirect`)
}
