/** A province with its cities, a city with its districts, or a district. */
export interface Area {
  label: string
  /** The area code. */
  value: string
  nodes?: Area[]
}
