import { reactive } from 'vue'
import { thisPage } from '@/kit/page'
import { missingOf } from '@/rules/account/account'
import { currentUser, public as settings, setStorage } from '@/utils/request'
import { useKept } from '../kept'
import { onSignIn } from '../signedIn'

/**
 * Asks the user for what his account lacks before an action goes on; he starts the action again.
 * The page places the prompt: `<AccountPrompt :account />`
 */
export function useAccountPrompt() {
  const page = thisPage()

  function ask(missing: 'mobile' | 'profile', remember = true): false {
    account.isShowUpdate = true
    account.prompt = { updateMobile: missing === 'mobile', updateInfo: missing === 'profile' }
    if (remember) setStorage(missing === 'mobile' ? 'isShowUpdateMobile' : 'isShowUpdateInfo', true)
    return false
  }

  let stopWaiting: (() => void) | undefined

  const account = reactive({
    isShowUpdate: false,
    prompt: { updateMobile: false, updateInfo: false },
    ask,
    /** Whether an action may go on; otherwise the prompt opens. What was to look later is called off. */
    isComplete(user = currentUser()): boolean {
      stopWaiting?.()
      const missing = missingOf(user, settings.lentAvatars)
      return missing ? ask(missing) : true
    },
    /** Looks after the account once the user has had ten seconds for the page. */
    checkLater(): void {
      stopWaiting?.()
      stopWaiting = page.after(10_000, () => account.isComplete())
    },
    closeUpdate(): void {
      account.isShowUpdate = false
    },
  })
  // Whoever has signed in another way is asked for nothing that he has.
  onSignIn(
    () => void (account.prompt.updateMobile && currentUser()?.mobile && account.closeUpdate()),
  )
  // Whoever takes his picture there finds it open when the phone has loaded the app anew meanwhile.
  useKept(account, ['isShowUpdate', 'prompt'])
  return account
}
