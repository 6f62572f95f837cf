import { expect, vi } from 'vitest'
import type { Platform } from '@server/platform'
import { topPage } from '@/kit/pages'
import { route, settled } from './app'

/** Presses a button of the cashier page and comes back from it; the order is then asked for. */
export async function leaveCashier(platform: Platform, step: 'pay' | 'leave') {
  await vi.waitFor(() => expect(route()).toBe('pages/web-view/web-view'))
  const { pathname, searchParams } = new URL(topPage()!.query.url!)
  searchParams.set('step', step)
  await platform.fetch(
    new Request(`http://127.0.0.1${pathname}`, { method: 'POST', body: searchParams }),
  )
  vi.useFakeTimers()
  topPage()!.back()
  await vi.advanceTimersByTimeAsync(14_000)
  vi.useRealTimers()
  await settled()
}
