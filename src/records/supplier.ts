/** Who supplies goods to the mall. */
export interface Supplier {
  id: number
  name: string
  logo?: string
  businessScope?: string
}
