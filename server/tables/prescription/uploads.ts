/*
 * Keeps photographed prescriptions and turns one into a payable order once its total is known.
 * Pricing reads the upload and its store, pushes an order with one product line and one purchase,
 * and then notes the order's id on the upload, which is the link from one to the other.
 */
import { receiverAt } from '../account/addresses'
import type { PrescriptionUpload } from '@/records/prescription'
import { MAIL } from '@/rules/delivery'
import { cents, yuan } from '@/rules/money'
import { orderTypes } from '@/rules/orderTypes'
import { dateText, type Platform } from '../../platform'
import { OUTSIDE, table } from '../../table'
import { newOrderCode, orders } from '../order/orders'
import { stores } from '../store/stores'

/** A paper prescription that a customer has photographed. */
export interface KeptUpload extends PrescriptionUpload {
  uid: number
  merchantId: number
}

const paper = `${OUTSIDE}/static/product/clipboard_sand.png`
const home = {
  address: '浙江省 杭州市 西湖区 ',
  house: '文三路 90 号 6 幢 1203 室',
  name: '林小满',
  phone: '13800000001',
}
/**
 * Spreading copies the top level only, so both sample rows are built with the same address object.
 */
const shared = { uid: 1001, merchantId: 11, drugImgUrl: paper, isPregnant: 0, addressDTO: home }

export const uploads = table<KeptUpload>(
  'prescriptionUploads',
  ({ daysAgo }) => [
    {
      ...shared,
      id: 3402,
      isFrying: 1,
      remarks: '请分装成七袋',
      state: 0,
      createDate: daysAgo(0.1),
    },
    { ...shared, id: 3401, isFrying: 0, state: 2, reason: '字迹不清', createDate: daysAgo(9) },
  ],
  { stays: true },
)

/** The store has weighed it up: there is an order to be paid like any other. */
export function price(platform: Platform, upload: KeptUpload, total: string): void {
  const { uid, merchantId, isFrying, addressDTO, remarks } = upload
  // Taken before the push because the order and the upload both need it.
  const id = platform.newId()
  // A store that is not found does not stop the pricing; the order then has no merchant name or
  // phone.
  const store = platform.rows(stores).find((each) => each.id === merchantId)
  // Goes into the product twice: as JSON text in properties and as objects in propertiesList.
  const values = [{ value: isFrying ? '代煎' : '自煎' }]
  platform.rows(orders).push({
    id,
    uid,
    merchantId,
    code: newOrderCode(platform),
    orderType: orderTypes.ordinary,
    mode: MAIL,
    createDate: dateText(platform.now()),
    note: remarks,
    money: yuan(cents(total)),
    actualMoney: 0,
    payMoney: yuan(cents(total)),
    ...receiverAt(addressDTO),
    merchantName: store?.title,
    merchantPhone: store?.phone,
    isEvaluate: 0,
    products: [
      {
        id: 0,
        title: '按方抓药',
        pic: `${OUTSIDE}/static/product/herb_mint.png`,
        quantity: 1,
        salePrice: total,
        properties: JSON.stringify(values),
        propertiesList: values,
        refundStock: 0,
        productForm: 1,
      },
    ],
    purchases: [
      {
        id: platform.newId(),
        uid,
        productId: 0,
        skuId: 0,
        quantity: 1,
        merchantId,
        purchaseType: 1,
        addType: 1,
      },
    ],
  })
  // Changes the row that was passed in. Call this once per upload: each call pushes another order,
  // and orderId holds just the latest.
  Object.assign(upload, { state: 1, orderId: id })
}
