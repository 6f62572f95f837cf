import { closeOthers } from '@/kit/pages'
import { same } from '@/rules/loose'
import {
  currentTenant,
  currentUser,
  forgetTenant,
  forgetVisitorTokens,
  ownPages,
  setStorage,
} from '@/utils/request'
import { forgetConfig } from './config'
import { askTenant } from './launch'

/**
 * The one door for every link and code that names a tenant. What is no tenant's identifier changes
 * nothing; another tenant than the current one starts without anything of the former's, on its page
 * alone. Answers whether the tenant has changed.
 */
export function switchTenant(appId: unknown): boolean {
  if (typeof appId !== 'string' || !/^\w{15}$/.test(appId) || appId === currentTenant())
    return false
  closeOthers()
  forgetTenant()
  forgetVisitorTokens()
  forgetConfig()
  setStorage('appId', appId)
  ownPages()
  askTenant()
  return true
}

/** Remembers who shared what the user is looking at; nobody is his own sharer. */
export function keepSharer(id: unknown): void {
  if (id && !same(String(id), currentUser()?.id)) setStorage('pidCode', String(id))
}
