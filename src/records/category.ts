/** A product category; `pid` is 0 on the top level. */
export interface Category {
  id: number
  pid: number
  title: string
  icon?: string
}
