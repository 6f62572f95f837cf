/*
 * One table of loaders feeds both runtime and types: each entry is registered on the app under its
 * key, wrapped for late loading, and the same keys type the tags in templates, so a new entry
 * needs no second declaration.
 */
import type { App } from 'vue'
import { lateComponent } from '@/kit/lateComponent'

/** What every page can place by name, without an import; each is fetched when it first shows. */
const components = {
  cart: () => import('@/components/order/shopping-cart.vue'),
  'contact-button': () => import('@/components/base/contact-button.vue'),
  'update-userinfo': () => import('@/components/account/update-userinfo/update-userinfo.vue'),
  'simple-phone': () => import('@/components/account/simple-phone.vue'),
  'service-popup': () => import('@/components/account/service-popup.vue'),
  'userinfo-popup': () => import('@/components/account/userinfo-popup.vue'),
  'share-group': () => import('@/components/material/share-group/share-group.vue'),
  'wx-share': () => import('@/components/material/wx-share.vue'),
  'top-bar': () => import('@/components/base/top-bar.vue'),
}

/**
 * From a loader to its module's default export: for `cart`, the component in shopping-cart.vue.
 */
type Loaded<Load extends () => Promise<{ default: unknown }>> = Awaited<ReturnType<Load>>['default']
type SharedComponents = { [Name in keyof typeof components]: Loaded<(typeof components)[Name]> }

declare module 'vue' {
  // Only an interface merges with Vue's own, hence the empty body.
  interface GlobalComponents extends SharedComponents {}
}

/**
 * Has to run before the app mounts, or templates rendered earlier can't resolve these names.
 */
export function registerComponents(app: App): void {
  for (const [name, load] of Object.entries(components))
    app.component(name, lateComponent(load as () => Promise<any>))
}
