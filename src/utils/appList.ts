/*
 * Keeps the tenant's applications in storage under 'appList' and answers permission questions from
 * that copy, without a request. A fetch replaces the copy; opening an application changes its one
 * entry after the server agrees.
 */
import type { Loose } from '@/records/loose'
import { isOn } from '@/rules/loose'
import { getRequest, getStorage, postRequest, setStorage } from './request'

/** An application that a tenant can switch on for his business. */
export interface TenantApp {
  appCode: string
  isOpen: Loose | boolean
  appName?: string
}

/**
 * Storage may hold '', which becomes an empty list here.
 */
const stored = (): TenantApp[] => getStorage<TenantApp[] | ''>('appList') || []

/** Fetches the tenant's applications; those known before stay where no answer comes. */
export async function getManageUnifiedApp(): Promise<TenantApp[]> {
  const reply = await getRequest<TenantApp[] | null>('/manage/v3/unified/app')
  if (reply.ok) setStorage('appList', reply.data ?? [])
  return stored()
}

/**
 * Only as fresh as the last fetch or change.
 */
export const checkOpenPermission = (appCode: string): boolean =>
  isOn(stored().find((app) => app.appCode === appCode)?.isOpen)

export async function openApp(appCode: string): Promise<boolean> {
  const reply = await postRequest('/manage/v3/unified/openApp', { application: appCode }, true)
  if (reply.ok) updataAppPermissionStorage(appCode, true)
  return reply.ok
}

/**
 * Changes known entries only: a code not in the list is not added.
 */
export function updataAppPermissionStorage(appCode: string, isOpen: boolean): void {
  const apps = stored()
  if (!apps.length) return
  setStorage(
    'appList',
    apps.map((app) => (app.appCode === appCode ? { ...app, isOpen } : app)),
  )
}
