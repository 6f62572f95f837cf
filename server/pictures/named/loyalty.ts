/*
 * Gives two objects of the icon set a picture name each.
 */
import { drawings } from '../drawings'
import { object } from '../marks'

export default drawings([
  ['money_1', object('purse')],
  ['money_2', object('bank')],
])
