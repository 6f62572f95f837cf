import { inject, onScopeDispose, reactive, type InjectionKey } from 'vue'
import type { Page, PageEvents } from './openPage'

export const pageKey: InjectionKey<Page> = Symbol('page')

/** The page that the current component stands on. */
export function thisPage(): Page {
  const page = inject(pageKey)
  if (!page) throw new Error('this component stands on no page')
  return page
}

/** The page's data: one reactive record that other pages of the stack can read and write. */
export function usePage<Data extends object>(initial: Data) {
  const page = thisPage()
  const data = reactive(initial)
  page.data = data
  return { data, page }
}

/** Listens to the page as long as the component lives. */
function listen<Name extends keyof PageEvents>(name: Name) {
  return (handler: PageEvents[Name]): void => {
    const page = thisPage()
    page.on(name, handler)
    onScopeDispose(() => page.off(name, handler))
  }
}

const onLoading = listen('load')
/** A part of the page that comes when it has loaded begins at once. */
export function onLoad(handler: PageEvents['load']): void {
  const page = thisPage()
  if (page.isLoaded) void handler(page.query)
  else onLoading(handler)
}
export const onShow = listen('show')
export const onReady = listen('ready')
export const onHide = listen('hide')
/** Another page covers this one; from the start, where the phone has loaded the app anew below it. */
export function onCovered(handler: PageEvents['hide']): void {
  const page = thisPage()
  onHide(handler)
  onLoad(() => void (page.isTop || handler()))
}
export const onUnload = listen('unload')
export const onPageScroll = listen('pageScroll')
export const onReachBottom = listen('reachBottom')
export const onReconnect = listen('reconnect')
/** For what is only shown: place, choices and typed texts stay. */
export const onRenew = listen('renew')
/** The card that a share of this page to a chat shows. */
export const onShare = listen('share')
export const onShareTimeline = listen('shareTimeline')
