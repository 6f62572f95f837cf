import type { Config } from '@/records/config'
import type { Platform } from './platform'

export type MenuRow = [name: string, icon: string, route: string, right?: string]
export type BannerRow = [picture: string, type: number | string, content: string, title?: string]

/** What the demo's tenant has set up for one domain. */
export interface Setup {
  /** Settings that the app gets with its start. */
  config?: Config
  /** Texts and switches that are asked for one by one. */
  parameters?: Record<string, unknown>
  /** Rows of the business centre's menu, by the title of their group. */
  businessMenu?: Record<string, MenuRow[]>
  /** Banners, by the place that shows them. */
  banners?: Record<string, BannerRow[]>
  /**
   * Links on the web module's page, for pages that no other page opens: "/topic/detail/detail?id=1", or
   * one to a record of whoever taps, who has the link as long as he has such a record.
   */
  toTry?: Record<string, string | ((platform: Platform, uid: number) => string | undefined)>
  /** What staff may do, by their ids; who sees to the whole business may do everything. */
  rights?: Record<string, number[]>
}

export const setup = (of: Setup): Setup => of
