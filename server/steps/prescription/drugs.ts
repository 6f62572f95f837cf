import type { PrescriptionDrug } from '@/records/prescription'
import { isOn } from '@/rules/loose'
import type { KeptOrder } from '../../tables/order/keptOrder'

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

export const drugsOf = ({ products }: KeptOrder): PrescriptionDrug[] =>
  products
    .filter(({ isOtc }) => isOn(isOtc))
    .map(({ id, title, quantity, pic }) => ({
      drugName: title,
      ...drugs[id],
      number: quantity,
      imgUrl: pic,
    }))
