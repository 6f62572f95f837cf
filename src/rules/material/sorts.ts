/** The orders in which staff list what they share, and what the server calls them. */
export const sorts = [
  { value: 0, label: '默认', sent: 1 },
  { value: 1, label: '最近创建', sent: 1 },
  { value: 2, label: '最早创建', sent: 2 },
]
