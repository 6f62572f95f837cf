/** A group of values that products can be filtered by. */
export interface FilterGroup {
  paramCode: string
  paramName: string
  /** The values joined by ",". */
  paramValue: string
}
