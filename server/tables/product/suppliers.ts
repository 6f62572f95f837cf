/*
 * Holds a fixed list of suppliers, in which an entry states its id, name, trade and region, and
 * the closing `map` adds the fields that are derived or alike.
 */
import { OUTSIDE } from '../../table'

/**
 * The logo is addressed by name, so a renamed supplier needs a picture under the new name. Id 31
 * gives the number GYS20233108.
 */
export const suppliers = [
  { id: 31, name: '青屿茶事', businessScope: '茶叶、茶具、花草茶', areaAdd: '浙江省杭州市' },
  {
    id: 32,
    name: '半夏养生',
    businessScope: '滋补食品、护理仪器、理疗服务',
    areaAdd: '浙江省杭州市',
  },
  { id: 33, name: '云朵礼造', businessScope: '商务礼品、节令礼盒、文创', areaAdd: '上海市' },
  { id: 34, name: '山禾田', businessScope: '点心、水果、粮油干货', areaAdd: '江苏省南京市' },
  { id: 35, name: '晨屿生活', businessScope: '香氛、洗护、家居日用', areaAdd: '浙江省宁波市' },
  { id: 36, name: '禾木包装', businessScope: '礼盒、纸袋、纸箱、瓶罐', areaAdd: '广东省东莞市' },
  {
    id: 37,
    name: '微芯标签',
    businessScope: '感应标签、防伪溯源、会员卡',
    areaAdd: '广东省深圳市',
  },
  { id: 38, name: '晨屿印务', businessScope: '名片、画册、展会物料', areaAdd: '浙江省宁波市' },
].map((supplier) => ({
  ...supplier,
  logo: `${OUTSIDE}/static/logo/${supplier.name}.png`,
  haveLicenseNo: 1,
  number: `GYS2023${supplier.id}08`,
}))
