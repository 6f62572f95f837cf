/*
 * Holds six demo stores in a table. Each seed gives only what sets the store apart, and open
 * completes it with switches, picture paths and descriptive text before it is stored. A store's
 * number ties these together: its pictures are found by it, and a small shop points to its parent
 * with it.
 */
import type { StoreDetail } from '@/records/store'
import { OUTSIDE, table } from '../table'

/** A small shop names its parent store by id; answers carry the whole parent record. */
export interface KeptStore extends Omit<StoreDetail, 'merchantDTO'> {
  id: number
  /**
   * Store 16 is the one seed that sets this; it names store 11.
   */
  parentId?: number
}

const picture = (path: string) => `${OUTSIDE}/static/${path}.png`

/** What every store of the demo is, with its pictures. */
function open(store: Omit<KeptStore, 'type'> & { type?: number }): KeptStore {
  // Four pictures per store: store 11 gets store/11, store/11_2, store/11_3 and store/11_4. The
  // first serves as the main picture, the second is shown in the descriptive text.
  const views = ['', '_2', '_3', '_4'].map((view) => picture(`store/${store.id}${view}`))
  // Defaults come first and the seed last, so a seed's own value wins: store 11 turns isDefault to
  // 1, and store 16 changes type to 5. The introduction goes straight into the markup, so each
  // seed supplies one. The diagram and the album share one array, whereas environment holds it as
  // JSON text.
  return {
    type: 1,
    isDefault: 0,
    isBusiness: 1,
    isGoods: 1,
    isDistance: 1,
    addressBrief: store.address,
    logo: picture(`logo/${store.id}`),
    mainGraph: views[0],
    diagram: views,
    album: { diagram: views },
    environment: JSON.stringify(views),
    editorContent:
      `<p>${store.briefIntroduction}</p><p><img src="${views[1]}" style="width:100%"></p>` +
      '<p>欢迎到店参观，也可以在线下单，由门店直接发货。</p>',
    ...store,
  }
}

/**
 * Coordinates are text for store 12 and numbers for the others, so convert them before reckoning
 * distances.
 */
export const stores = table<KeptStore>('stores', () => [
  open({
    id: 11,
    title: 'Morvane云平台旗舰店',
    titleBrief: '旗舰店',
    isDefault: 1,
    organizationType: 1,
    phone: '0571-80000011',
    address: '浙江省杭州市滨江区江南大道 1088 号',
    label: '官方直营,正品保障,全国发货',
    businessTime: '09:00-21:00',
    briefIntroduction: '平台官方旗舰店，汇集入驻品牌的全部好物',
    lat: 30.2084,
    lng: 120.212,
  }),
  open({
    id: 12,
    title: '青屿茶事·西溪店',
    titleBrief: '青屿茶事',
    organizationType: 6,
    phone: '0571-80000012',
    address: '浙江省杭州市西湖区文二西路 700 号',
    label: '明前茶,可品鉴,礼盒定制',
    businessTime: '08:30-22:00',
    briefIntroduction: '自有茶园二百亩，从采摘到装罐都在山里完成',
    lat: '30.2853',
    lng: '120.0716',
  }),
  open({
    id: 13,
    title: '禾木包装制造',
    titleBrief: '禾木包装',
    organizationType: 5,
    phone: '0769-80000013',
    address: '广东省东莞市松山湖工业西路 26 号',
    label: '源头工厂,三天打样,免费刀版',
    businessTime: '08:00-18:00',
    briefIntroduction: '二十年纸品包装工厂，礼盒、纸袋、纸箱一站做完',
    lat: 22.9165,
    lng: 113.8783,
  }),
  open({
    id: 14,
    title: '微芯智能标签',
    titleBrief: '微芯标签',
    organizationType: 7,
    phone: '0755-80000014',
    address: '广东省深圳市南山区科苑南路 3099 号',
    label: '芯片原厂,一物一码,七天交付',
    businessTime: '09:00-18:30',
    briefIntroduction: '感应标签与防伪溯源方案，年产五亿枚',
    lat: 22.5286,
    lng: 113.9441,
  }),
  open({
    id: 15,
    title: '半夏养生·湖滨深夜馆',
    titleBrief: '半夏养生',
    organizationType: 6,
    phone: '0571-80000015',
    address: '浙江省杭州市上城区延安路 258 号',
    label: '持证理疗师,过期退,深夜营业',
    businessTime: '14:00-02:00',
    briefIntroduction: '下班后也来得及的理疗馆，营业到凌晨两点',
    lat: 30.2535,
    lng: 120.1633,
  }),
  open({
    id: 16,
    type: 5,
    parentId: 11,
    title: '陈立的精选小店',
    titleBrief: '精选小店',
    phone: '13800000004',
    address: '浙江省杭州市滨江区江南大道 1088 号',
    label: '店主精选',
    businessTime: '00:00-23:59',
    briefIntroduction: '我自己用过、觉得好的东西，都放在这里',
    lat: 30.2084,
    lng: 120.212,
  }),
])
