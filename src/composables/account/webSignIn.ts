import { onScopeDispose, ref } from 'vue'
import { storedConfig } from '@/app/config'
import { same } from '@/rules/loose'
import { on } from '@/utils/eventBus'
import { currentUser, getStorage, isLogins, isWebEdition } from '@/utils/request'
import { returnedCode, wxAuthorize } from '@/utils/wx-gz-authorize'

/**
 * A sheet of the web edition that leads a visitor to sign in. The tenant's `is_compel_h5_authorize`
 * says which of the two it is.
 */
export function useWebSignIn(kind: 0 | 1) {
  const showPop = ref(false)
  const isMine = () => isWebEdition() && same(storedConfig().is_compel_h5_authorize || 0, kind)
  const openPop = () => void (showPop.value = true)
  const closePop = () => void (showPop.value = false)

  onScopeDispose(on('profile.userInfo.update', () => (showPop.value = isMine() && !isLogins())))

  const confirm = () =>
    wxAuthorize('', '', getStorage('BEHAVIOR_PARENT_CODE'), 'snsapi_userinfo', closePop)
  if (isMine() && !isLogins()) {
    if (returnedCode()) void confirm()
    else if (currentUser()) openPop()
  }
  return { showPop, openPop, closePop, confirm }
}
