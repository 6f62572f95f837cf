/*
 * Ties to the role what acting for a business stores; enterBusiness asks again once merchantList
 * or either list of rights is gone.
 */
import type { Belongings } from '../request/belongings'

export default {
  role: [
    'B_AUTH_TOKEN',
    'B_tokenExpires',
    'inMerchantId',
    'userInfoB',
    'identityRole',
    'isOpenPartner',
    'app_permission',
    'app_authPermission',
    'appList',
    'merchant',
    'merchantList',
  ],
} satisfies Belongings
