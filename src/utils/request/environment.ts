/** What one environment of the platform is made of. A key that it lacks reads as missing. */
export interface Environment {
  /** Base address of the REST server, without a trailing "/"; empty where the app itself is served. */
  apiUrl: string
  isSolution: boolean
  shareAppid: string
  /** Base of the web modules, without a trailing "/". */
  H5_module_url: string
  h5Url?: string
  appId?: string
  znbz_code?: string
  ptbz_code?: string
  xpdz_code?: string
  shrzht_code?: string
  sjcrzht_code?: string
  xsht_code?: string
  xpcght_code?: string
  typeMiniProgram?: string
  h5ShopBaseUrl?: string
  h5BaseUrl?: string
  envVersion?: string
}

const settings = import.meta.env

/** Pictures and outside pages come from another origin; here it is the stand-in server's. */
export const outside: string = settings.VITE_OUTSIDE_URL ?? standInOrigin()

function standInOrigin(): string {
  const { protocol, hostname, port, origin } = location
  return hostname === 'localhost' ? `${protocol}//127.0.0.1${port ? `:${port}` : ''}` : origin
}

/** Shared links open the app itself where no other web shop is set. */
const shop: string = settings.VITE_SHOP_URL ?? `${location.origin}${location.pathname}#`

const formAndContractCodes = {
  znbz_code: settings.VITE_FORM_SMART_PACKAGING ?? 'znbz0001',
  ptbz_code: settings.VITE_FORM_PACKAGING ?? 'ptbz0001',
  xpdz_code: settings.VITE_FORM_NEW_PRODUCT ?? 'xpdz0001',
  shrzht_code: settings.VITE_CONTRACT_BRAND_ENTRY ?? 'shrz0001',
  sjcrzht_code: settings.VITE_CONTRACT_FACTORY_ENTRY ?? 'sjcr0001',
  xsht_code: settings.VITE_CONTRACT_SALES ?? 'xsht0001',
}

export const env: {
  NODE_ENV: 'dev' | 'prd' | 'lan'
  dev: Environment
  prd: Environment
  lan: Environment
} = {
  NODE_ENV: settings.VITE_ENVIRONMENT ?? 'prd',
  dev: {
    apiUrl: settings.VITE_TEST_API_URL ?? '',
    isSolution: true,
    shareAppid: settings.VITE_TEST_SHARE_TENANT ?? 'mvshare00000001',
    h5Url: `${outside}/outside/h5/`,
    H5_module_url: `${outside}/outside/module`,
    appId: settings.VITE_TEST_TENANT ?? 'mvtenant0000001',
    ...formAndContractCodes,
    xpcght_code: settings.VITE_CONTRACT_PURCHASE ?? 'xpcg0001',
    typeMiniProgram: '2',
    h5ShopBaseUrl: shop,
    h5BaseUrl: settings.VITE_H5_BASE_URL ?? `${outside}/outside/h5`,
  },
  prd: {
    apiUrl: settings.VITE_API_URL ?? '',
    isSolution: true,
    shareAppid: settings.VITE_SHARE_TENANT ?? 'mvshare00000002',
    h5Url: settings.VITE_H5_URL ?? `${outside}/outside/h5/`,
    H5_module_url: settings.VITE_H5_MODULE_URL ?? `${outside}/outside/module`,
    appId: settings.VITE_TENANT ?? 'mvtenant0000001',
    ...formAndContractCodes,
    xpcght_code: settings.VITE_CONTRACT_PURCHASE ?? 'xpcg0002',
    typeMiniProgram: '0',
    h5ShopBaseUrl: shop,
    h5BaseUrl: settings.VITE_H5_BASE_URL ?? `${outside}/outside/h5`,
  },
  lan: {
    apiUrl: settings.VITE_LAN_API_URL ?? '',
    isSolution: true,
    shareAppid: settings.VITE_TEST_SHARE_TENANT ?? 'mvshare00000001',
    H5_module_url: `${outside}/outside/module`,
  },
}

export const environment = (): Environment => env[env.NODE_ENV]

/** The tenant whose own build knows one store only, and whose reminders stay. */
export const fixedTenantAppId: string = settings.VITE_FIXED_TENANT ?? 'mvfixed00000001'

const pictures: string = settings.VITE_PICTURE_URL ?? `${outside}/static/`

const shared = {
  WX_GZH_APPID: settings.VITE_OFFICIAL_ACCOUNT ?? 'wx0000000000000000',
  WX_GZH_URI: settings.VITE_OFFICIAL_ACCOUNT_PAGE ?? '',
  weixinGzAppid: settings.VITE_OFFICIAL_ACCOUNT ?? 'wx0000000000000000',
  /** Where a browser goes to sign in by the messaging platform. */
  webAuthorizeUrl: settings.VITE_WEB_AUTHORIZE_URL ?? `${outside}/outside/authorize`,
  appId: environment().shareAppid,
  H5_module_url: environment().H5_module_url,
  picUrls: pictures,
  picUrlsMorvane: pictures,
  copyrighttitle: 'Kestrova',
  copyrighttel: settings.VITE_MAKER_PHONE ?? '400-000-0000',
  copyrightlogo: 'kestrova',
  quillmarsh: settings.VITE_PRESCRIPTION_URL ?? `${outside}/outside/prescription?orderId=`,
  storemanagers: settings.VITE_STORE_MANAGER_URL ?? `${outside}/outside/store-manager?appId=`,
  /** The provider of the messaging platform's live player. */
  livePlugin: settings.VITE_LIVE_PLUGIN ?? 'wx0000000000000001',
  /** Part of the address of every picture that the messaging platform lends its users. */
  lentAvatars: settings.VITE_LENT_AVATARS ?? 'avatar.messaging.',
  channel: '',
  is_customer_pick_up: false,
  titleTopBgColor: '#108FFF',
  miniProgramGh_id: settings.VITE_MINI_PROGRAM ?? 'gh_000000000000',
}
export { shared as public }

/** Its `appId` is the build's default tenant; calls build a header of their own. */
export const header = {
  'content-type': 'application/x-www-form-urlencoded',
  appId: environment().appId,
}

/** Where the messaging platform's own server answers. */
export const messagingUrl: string = settings.VITE_MESSAGING_URL ?? `${outside}/outside/messaging`

/** Where the service answers that carries talks between two people. */
export const chatUrl: string = settings.VITE_CHAT_URL ?? `${outside}/outside/chat`

/** Where the map service answers, and the key that it has given the app. */
export const mapService = {
  url: (settings.VITE_MAP_URL ?? `${outside}/outside/map`) as string,
  key: (settings.VITE_MAP_KEY ?? '') as string,
}

/** The phone edition, or the web edition of a few tenants. */
export const isWebEdition = (): boolean => settings.VITE_EDITION === 'web'
