import type { Shelf } from './goods'

/** What customers exchange their points for; each costs a little money too. */
export const pointsGoods: Shelf[] = [
  {
    categoryId: 0,
    brandName: '云朵礼造',
    orgType: 6,
    facts: { 兑换说明: '积分兑换商品不支持使用优惠券', 发货: '现货48小时内' },
    story: '用积分换一份小心意，数量有限，先到先得。',
    goods: [
      ['旅行便携茶具 一壶两杯', '出差也能好好喝茶', 'teapot_mint', 260, 9.9, 88, 120, 436],
      ['随行保温杯 316不锈钢', '早上的热茶，下午还烫', 'thermos_sky', 180, 19.9, 129, 300, 1208],
      ['棉麻购物袋 加厚款', '能装下一周的菜', 'bag_seedling_amber', 60, 1, 29, 500, 2310],
      [
        '手冲挂耳咖啡 五包',
        '换换口味，也提提神',
        'pouch_hot-beverage_sand_挂耳咖啡',
        80,
        5,
        39,
        420,
        980,
      ],
      ['竹制茶盘 小号', '桌上一方清净', 'tray_mint', 320, 29, 158, 60, 212],
      ['香薰蜡烛 桂花味', '点一支，屋里是秋天', 'candle_amber', 150, 9.9, 69, 180, 655],
      ['定制马克杯 印上名字', '开会时不会拿错', 'mug_smiling-face_rose', 120, 9.9, 59, 240, 731],
      ['真皮钥匙扣', '掉在包底也摸得到', 'key_sand', 50, 1, 25, 800, 1502],
      ['便签礼盒 四色', '写给别人的小纸条', 'memo_amber', 40, 1, 19.9, 600, 890],
      ['折叠雨伞 防晒款', '晴雨两用，巴掌大小', 'umbrella_sky', 200, 19.9, 99, 0, 1999],
      ['桌面绿植 随机一盆', '给屏幕旁边添点绿', 'potted-plant_mint', 90, 6.6, 36, 75, 318],
      ['毛绒小熊挂件', '陪你挤早高峰', 'teddy-bear_rose', 110, 3, 49, 150, 524],
    ].map(([title, brief, pic, integral, sale, market, stock, sold], index) => ({
      id: 2951 + index,
      title: String(title),
      brief: String(brief),
      pic: String(pic),
      integral: Number(integral),
      price: [Number(sale), Number(market)],
      stock: Number(stock),
      sold: Number(sold),
      attrs: index < 4 ? ['sell_well'] : [],
    })),
  },
]
