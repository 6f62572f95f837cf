import { same } from '@/rules/loose'
import {
  currentTenant,
  currentUser,
  forgetVisitorTokens,
  removeStorage,
  setStorage,
} from '@/utils/request'
import { forgetConfig, upColor } from './config'

const KEYS_OF_A_TENANT = [
  'MERCHANT',
  'smallShop',
  'defaultMerchant',
  'user_merchantId',
  'tmplIds',
  'vipParams',
]

/**
 * The one door for every link and code that names a tenant. What is no tenant's identifier changes
 * nothing; another tenant than the current one starts without the former's settings, stores and
 * visitor's token. Answers whether the tenant has changed.
 */
export function switchTenant(appId: unknown): boolean {
  if (typeof appId !== 'string' || !/^\w{15}$/.test(appId) || appId === currentTenant())
    return false
  KEYS_OF_A_TENANT.forEach(removeStorage)
  forgetVisitorTokens()
  forgetConfig()
  setStorage('appId', appId)
  void upColor()
  return true
}

/** Remembers who shared what the user is looking at; nobody is his own sharer. */
export function keepSharer(id: unknown): void {
  if (id && !same(String(id), currentUser()?.id)) setStorage('pidCode', String(id))
}
