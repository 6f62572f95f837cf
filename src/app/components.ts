import { defineAsyncComponent, type App } from 'vue'

/** What every page can place by name, without an import; each is fetched when it first shows. */
const components = {
  cart: () => import('@/components/shopping-cart/shopping-cart.vue'),
  'contact-button': () => import('@/components/contact-button/contact-button.vue'),
  'update-userinfo': () => import('@/components/update-userinfo/update-userinfo.vue'),
  'simple-phone': () => import('@/components/simple-phone/simple-phone.vue'),
  'service-popup': () => import('@/components/service-popup/service-popup.vue'),
  'userinfo-popup': () => import('@/components/userinfo-popup/userinfo-popup.vue'),
  'share-group': () => import('@/components/share-group/share-group.vue'),
  'wx-share': () => import('@/components/wx-share/wx-share.vue'),
  'top-bar': () => import('@/components/top-bar/top-bar.vue'),
}

export function registerComponents(app: App): void {
  for (const [name, load] of Object.entries(components))
    app.component(name, defineAsyncComponent(load as () => Promise<any>))
}
