/*
 * Holds the demo's stores and the rules by which an address is joined to its area. Each seed
 * states what is particular to it, and open fills in the rest, pictures included. fullAddress puts
 * the distinct area names before the street, after streetOf has cut those that were typed already.
 * With the area 上海市-上海市-静安区 and the typed text 静安区南京西路 1266 号, the names are 上海市 and 静安区; the
 * first does not begin the text and is passed over, the second is cut, and the result is
 * 上海市静安区南京西路 1266 号. Without an area the typed text comes back unchanged.
 */
import type { StoreDetail } from '@/records/store'
import { OUTSIDE, table } from '../../table'

/** A small shop names its parent store by id; answers carry the whole parent record. */
export interface KeptStore extends Omit<StoreDetail, 'merchantDTO'> {
  /**
   * Other tables refer to a store by this number, and open derives its picture paths and default
   * erpCode from it, so changing it affects all of these.
   */
  id: number
  /**
   * Among the seeds only store 16 has a parent, the flagship store 11.
   */
  parentId?: number
  /** Branch of trade, and what directories order by. */
  industryId?: number
  /**
   * Several seeds leave this out, as stores 13 and 14 do, so code that sorts or adds up must cope
   * with undefined.
   */
  salesVolume?: number
  /**
   * No seed sets this.
   */
  weChat?: string
  /** Where the address begins: names joined by "-", and their codes. */
  area?: Record<'areaDetail' | 'province' | 'city' | 'district', string>
  /** How far it ships, in kilometres. */
  distance?: string
}

/** Beijing is a province and its own city: an address names it once. */
const namesIn = (areaDetail = '') => [...new Set(areaDetail.split('-'))]

/** What an address says beside its area. */
export const streetOf = (areaDetail: string | undefined, address = ''): string =>
  namesIn(areaDetail).reduce(
    (rest, name) => (rest.startsWith(name) ? rest.slice(name.length) : rest),
    address,
  )

/** Whoever types a street may have begun with the area that he chooses beside it. */
export const fullAddress = (areaDetail?: string, typed?: string): string =>
  namesIn(areaDetail).join('') + streetOf(areaDetail, typed)

/**
 * The path includes the folder but no extension: logo/12 becomes static/logo/12.png under the
 * outside address.
 */
const picture = (path: string) => `${OUTSIDE}/static/${path}.png`

/** What every store of the demo is, with its pictures. */
function open(store: Omit<KeptStore, 'type'> & { type?: number }): KeptStore {
  // Store 12 gets store/12, store/12_2, store/12_3 and store/12_4. The first becomes the main
  // picture and the second goes into the descriptive text, so their order matters.
  const views = ['', '_2', '_3', '_4'].map((view) => picture(`store/${store.id}${view}`))
  // The store is spread last, so whatever a seed states replaces the default: store 13 keeps
  // HM0013 instead of MD0013, and store 16 is of type 5 instead of 1. A key that is present but
  // undefined would replace the default too. The diagram and the album hold the same array, so
  // changing it in place shows in both, while environment is a separate copy as JSON text. The
  // descriptive text falls back to the title for a store without an introduction, such as 24.
  return {
    type: 1,
    isDefault: 0,
    isBusiness: 1,
    isGoods: 1,
    isDistance: 1,
    addressBrief: store.address,
    erpCode: `MD${String(store.id).padStart(4, '0')}`,
    logo: picture(`logo/${store.id}`),
    mainGraph: views[0],
    diagram: views,
    album: { diagram: views, promotionalVideo: store.id },
    environment: JSON.stringify(views),
    editorContent:
      `<p>${store.briefIntroduction ?? store.title}</p><p><img src="${views[1]}" style="width:100%"></p>` +
      '<p>欢迎到店参观，也可以在线下单，由门店直接发货。</p>',
    ...store,
  }
}

/**
 * Values that mean a number come as numbers in some seeds and as text in others: the score is
 * '4.9' for store 12 but 4.7 for store 15, whose heat is '9915', and isGoods is '0' for the
 * warehouse. Convert them before comparing or sorting. Store 15 is open from 14:00 to 02:00, so a
 * closing time may be earlier than the opening time and then belongs to the next day. The
 * industryId values are those of the child trades in the industries list, such as 9101.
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
    industryId: 9101,
    score: '4.9',
    heat: 8260,
    salesVolume: 5120,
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
    erpCode: 'HM0013',
    industryId: 9301,
    heat: 3120,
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
    industryId: 9302,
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
    industryId: 9201,
    score: 4.7,
    heat: '9915',
    salesVolume: 2048,
    phone: '0571-80000015',
    address: '浙江省杭州市上城区延安路 258 号',
    label: '持证理疗师,过期退,深夜营业',
    businessTime: '14:00-02:00',
    website: 'https://banxia.example',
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
  open({
    id: 17,
    title: '云朵礼造·外滩礼品馆',
    titleBrief: '云朵礼造',
    organizationType: 6,
    industryId: 9401,
    score: 4.8,
    heat: 6402,
    salesVolume: 7300,
    phone: '021-80000017',
    address: '上海市黄浦区中山东一路 18 号',
    label: '商务定制,免费刻字,当日打包',
    businessTime: '10:00-21:30',
    briefIntroduction: '把心意装进盒子里，从一份到一万份',
    lat: 31.2397,
    lng: 121.4908,
  }),
  open({
    id: 18,
    title: '山禾田粮油生活馆',
    titleBrief: '山禾田',
    organizationType: 6,
    industryId: 9102,
    score: '4.5',
    heat: 2210,
    salesVolume: 9021,
    phone: '025-80000018',
    address: '江苏省南京市玄武区中山路 268 号',
    label: '产地直发,当季现收',
    businessTime: '08:00-20:00',
    briefIntroduction: '八个产区的当季粮油果干，收了就发',
    lat: 32.0592,
    lng: 118.7836,
  }),
  open({
    id: 19,
    title: '晨屿生活·老外滩店',
    titleBrief: '晨屿生活',
    organizationType: 6,
    industryId: 9402,
    score: 4,
    heat: 1890,
    salesVolume: 1604,
    phone: '0574-80000019',
    address: '浙江省宁波市江北区人民路 132 号',
    businessTime: '10:00-22:00',
    briefIntroduction: '香氛与洗护，安静地过日子',
    lat: 29.8836,
    lng: 121.5594,
  }),
  open({
    id: 20,
    title: '晨屿印务',
    titleBrief: '晨屿印务',
    organizationType: 5,
    industryId: 9301,
    heat: 4510,
    phone: '0574-80000020',
    address: '浙江省宁波市鄞州区金源路 688 号',
    label: '小批量起印,次日打样',
    businessTime: '08:30-18:00',
    briefIntroduction: '名片、画册与展会物料，一百份也接',
    lat: 29.8167,
    lng: 121.5468,
  }),
  open({
    id: 21,
    title: '青屿茶事·良渚店',
    titleBrief: '良渚茶馆',
    organizationType: 1,
    phone: '0571-80000021',
    address: '浙江省杭州市余杭区良渚文化村玉鸟流苏 6 幢',
    label: '可品鉴',
    businessTime: '09:30-21:00',
    briefIntroduction: '玉鸟流苏里的小茶馆，周末有茶席课',
    lat: 30.3672,
    lng: 120.0354,
  }),
  open({
    id: 22,
    title: '半夏养生·大学城馆',
    titleBrief: '大学城馆',
    organizationType: 1,
    phone: '0571-80000022',
    address: '浙江省杭州市钱塘区学林街 558 号',
    label: '学生价',
    businessTime: '10:00-23:00',
    briefIntroduction: '坐久了来松松肩，学生证打八折',
    lat: 30.3158,
    lng: 120.3512,
  }),
  open({
    id: 23,
    title: 'Morvane云平台苏州体验店',
    titleBrief: '苏州体验店',
    organizationType: 1,
    phone: '0512-80000023',
    address: '江苏省苏州市姑苏区观前街 88 号',
    label: '官方直营,到店自提',
    businessTime: '10:00-21:00',
    briefIntroduction: '线上有的这里都能摸到',
    lat: 31.3113,
    lng: 120.6253,
  }),
  open({
    id: 24,
    title: '纸上山川包装',
    titleBrief: '纸上山川',
    organizationType: 5,
    industryId: 9301,
    heat: 980,
    phone: '0512-80000024',
    address: '江苏省苏州市吴中区东方大道 1288 号',
    businessTime: '08:00-17:30',
    lat: 31.2417,
    lng: 120.6671,
  }),
  // A warehouse: it has goods, but sells none.
  open({
    id: 25,
    title: '萧山中心仓',
    titleBrief: '中心仓',
    organizationType: 1,
    isGoods: '0',
    phone: '0571-80000025',
    address: '浙江省杭州市萧山区保税路 2 号',
    businessTime: '00:00-23:59',
    lat: 30.2336,
    lng: 120.4302,
  }),
])
