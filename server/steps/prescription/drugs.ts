import type { PrescriptionDrug } from '@/records/prescription'
import { isOn } from '@/rules/loose'
import type { KeptOrder } from '../../tables/order/keptOrder'
import { piecesSent } from '../../tables/order/orderState'

/** Drugs by the ids of their products, as a doctor names them. */
const drugs: Record<number, Omit<PrescriptionDrug, 'number'>> = {
  2108: {
    drugName: '阿莫西林胶囊',
    unit: '盒',
    spec: '0.25g×24粒',
    label: '急性咽炎,急性扁桃体炎',
  },
  // Nobody can prescribe it online: its unit is none of a package.
  2112: { drugName: '黄芪饮片', unit: 'g', spec: '统货', label: '气虚乏力' },
}

export function drugsOf(order: KeptOrder): PrescriptionDrug[] {
  const pieces = piecesSent(order)
  return order.products
    .map((line, place) => ({ ...line, number: pieces[place]! }))
    .filter(({ isOtc, number }) => isOn(isOtc) && number > 0)
    .map(({ id, title, number, pic }) => ({ drugName: title, ...drugs[id], number, imgUrl: pic }))
}
