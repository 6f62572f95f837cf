import { table } from '../../table'

/** Problems and wishes, with the phone of who has them. */
export const feedback = table<{
  id: number
  uid?: number
  name: string
  mobile: string
  text: string
}>('feedback', () => [], { stays: true })
