import { reactive } from 'vue'
import { thisPage } from '@/kit/page'
import { isLogins } from '@/utils/request'
import { useAction } from '../action'
import { useRequest } from '../request'

/**
 * A page's share sheet, for whoever is signed in. `scene` is the text behind the code that leads back
 * to the page, or to another route: `<VShare v-bind="shared" @on-father="shared.hideToast = $event" />`
 */
export function useShareSheet(scene: () => string, route?: string) {
  const page = thisPage()
  const { getRequest } = useRequest()
  const shared = reactive({ hideToast: true, codeUrl: '' })

  const { run: openShare } = useAction(async () => {
    if (!isLogins(true)) return
    const code = { page: route ?? page.route, scene: scene() }
    const reply = await getRequest<string>('/api/program/codev', code, true)
    if (reply.ok) shared.codeUrl = reply.data
    shared.hideToast = false
  })
  return { shared, openShare }
}
