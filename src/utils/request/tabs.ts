import { switchTab } from '@/kit/pages'
import { setStorage } from './storage'

/** One entry of the tab bar. */
export interface Tab {
  text: string
  iconPath: string
  selectedIconPath: string
  pagePath: string
  channel: string
  click: string
  index: number
  show: boolean
}

const entry = (
  text: string,
  page: string,
  channel: string,
  index: number,
  icon = channel,
): Tab => ({
  text,
  iconPath: `/static/pages/images/${icon}.png`,
  selectedIconPath: `/static/pages/images/${icon}_h.png`,
  pagePath: page,
  channel,
  click: `go${channel[0]!.toUpperCase()}${channel.slice(1)}`,
  index,
  show: true,
})

export const tab: Tab[] = [
  entry('首页', 'pages/index/index', 'home', 1),
  entry('智能包装', 'pages/product/index', 'product', 2, 'package'),
  entry('Morvane商城', 'pages/shop/index', 'shop', 4),
  entry('我的', 'pages/user/user', 'user', 6),
]

/** The channels that a solution shows in one frame with tabs. Here each has a page of its own. */
const frames: Record<string, string[]> = {}

export const isTabPage = (channel: string, solution = ''): boolean =>
  !!frames[solution.trim() || 'default']?.includes(channel)

/** Shows a channel in the frame, with what its page would have been opened with. */
export function toTabBar(channel: string, options: Record<string, unknown> = {}): void {
  setStorage('optionsPageDate', { ...options, pageChannel: channel })
  switchTab('/pages/tabBar/index')
}
