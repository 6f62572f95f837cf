/** Articles in short, newest first within their category. */
export interface Piece {
  /**
   * Unique across all the columns, not just within one: the news has 301 to 304, the next column
   * 311 to 314, and so on. Other demo files name articles by this number, such as `id=353` in the
   * course setup and '301' in the past behaviour, so renumbering an article breaks those
   * references.
   */
  id: number
  /**
   * For an article this is a headline or a question, but in the last three columns it holds the
   * name of the assistant, the group or the adviser.
   */
  title: string
  /**
   * In the help column this is the short answer, and the paragraphs tell it in full. The two have
   * to change together: 333 gives 100 points for 1 yuan in both places.
   */
  brief: string
  /** Names the picture below `/static/article/`. */
  pic: string
  /** How many days ago it came out. */
  age: number
  /**
   * Comes as a number or as digits in a string, such as 3862 in 301 and '2150' in 302. Convert it
   * before adding or comparing, since '2150' + 1 gives '21501'.
   */
  browse: number | string
  /** How many pictures its list row shows besides the cover. */
  pictures?: number
  /**
   * One string for each paragraph, in reading order and without markup, so whoever shows the
   * article has to wrap them. Every article here has at least one.
   */
  paragraphs: string[]
  /** Its cover is the picture of a code that says this. */
  coverCode?: string
  /**
   * Only the adviser, 353, has these. The label packs three phrases into one string, parted by 、,
   * and the qrcode has the same form as a `coverCode`, not that of a picture's name. The object
   * and both of its fields may be missing, so check each level before reading.
   */
  fieldValues?: { label?: string; qrcode?: string }
}

/**
 * An article has no field for its category; its place in this nesting is the only record of it.
 * Moving an article to another column therefore changes its category, while its id can stay as it
 * is.
 */
export interface Column {
  /**
   * The key of the column, different in each. Some keys are pinyin and some are English words, so
   * use them as written here rather than deriving them from the title.
   */
  code: string
  title: string
  /** Questions and guarantees stay out of the general list. */
  hidden?: boolean
  /**
   * Kept by hand in rising order of `age`, as in 平台公告 with 0, 4 and 8 days. Nothing here sorts
   * them, so a new article has to go in at the place that its age gives it.
   */
  articles: Piece[]
}

/**
 * Ages instead of dates keep the demo from growing old: 321 with age 0 came out today, whenever
 * the demo runs. The first three columns are open, the other five hidden. Pictures are shared
 * between articles, so replacing one changes several: `tea-field` serves 301, 334, 341 and 353.
 */
export const columns: Column[] = [
  {
    code: 'zixun',
    title: '行业资讯',
    articles: [
      {
        id: 301,
        title: '一枚小标签，让每罐春茶都能找到自己的茶园',
        brief: '轻触手机，看到采摘那天的天气和炒茶师傅的名字。',
        pic: 'tea-field',
        age: 1,
        browse: 3862,
        pictures: 3,
        paragraphs: [
          '今年春天，青屿茶事给每一罐明前龙井贴上了感应标签。消费者用手机轻触罐盖，就能看到这罐茶来自哪片茶园、哪天采摘、由谁炒制。',
          '“以前总有人问是不是真的明前茶，现在不用解释了，碰一下就知道。”店长周启明说。上线一个月，复购率提高了近三成。',
          '标签由微芯标签提供，出厂时写入唯一编码，撕开即失效，无法回收再用。',
        ],
      },
      {
        id: 302,
        title: '礼盒打样从两周缩到三天，他们做对了什么',
        brief: '在线选型、自动出刀版图，第一版就能看到实物。',
        pic: 'gift-workshop',
        age: 3,
        browse: '2150',
        pictures: 3,
        paragraphs: [
          '过去定制一款礼盒，光确认尺寸就要来回好几趟。现在客户在平台上填好尺寸和工艺，工厂当天出刀版图，第三天寄出白样。',
          '禾木包装把常用盒型做成了模块，改尺寸不再重新开模。小到五十个的订单，也能用上烫金和压凹。',
        ],
      },
      {
        id: 303,
        title: '可降解餐盒怎么选？看懂这三个标识就够了',
        brief: '纸浆、淀粉基、聚乳酸，适合的食物并不一样。',
        pic: 'green-box',
        age: 6,
        browse: 987,
        paragraphs: [
          '选餐盒先看装什么：汤面选纸浆模塑，冷饮选聚乳酸，油炸食品要注意防油涂层。',
          '再看标识：食品接触用、可堆肥、耐温范围，三项缺一不可。',
        ],
      },
      {
        id: 304,
        title: '春季包装展回顾：轻一点，美一点，聪明一点',
        brief: '减重、单一材质与感应标签，是今年的三个关键词。',
        pic: 'exhibition',
        age: 10,
        browse: 5210,
        pictures: 3,
        paragraphs: [
          '三天展期里，我们走访了六十多家展商。轻量化纸罐、免胶纸箱和单一材质软袋最受关注。',
          'Morvane云平台带去的验真体验台前一直排着队：拿起酒盒轻触手机，真假立现。',
        ],
      },
    ],
  },
  {
    code: 'zfbf',
    title: '政府帮扶',
    articles: [
      {
        id: 311,
        title: '助农专场上线：十二个县的好物在这里集合',
        brief: '平台免收入驻费用，并提供免费包装设计。',
        pic: 'harvest',
        age: 2,
        browse: 4308,
        pictures: 3,
        paragraphs: [
          '本次助农专场联合十二个县的合作社，首批上架稻米、香菇、脐橙等四十余款农产品。',
          '平台为每个合作社免费设计一款包装，并赠送首批溯源标签一万枚。',
          '即日起至月底，专场商品满99元包邮。',
        ],
      },
      {
        id: 312,
        title: '小微企业包装升级补贴，申请流程一图看懂',
        brief: '最高补贴设计与打样费用的一半。',
        pic: 'subsidy',
        age: 5,
        browse: 1876,
        paragraphs: [
          '凡在本地注册满一年的小微企业，均可申请包装升级补贴，涵盖设计费与首次打样费。',
          '申请材料：营业执照、产品资质、设计方案。线上提交后十个工作日内答复。',
        ],
      },
      {
        id: 313,
        title: '乡村直播间开课：三天教会你把家乡味道卖出去',
        brief: '免费培训，结业即可开店。',
        pic: 'live-class',
        age: 9,
        browse: '1320',
        paragraphs: [
          '课程包括选品、拍摄、直播话术与售后处理，由平台讲师现场带练。',
          '结业学员可直接开通店铺，前三个月免佣金。',
        ],
      },
      {
        id: 314,
        title: '冷链进山，鲜果当日下枝次日到家',
        brief: '三座产地仓投入使用，损耗降低一半。',
        pic: 'cold-chain',
        age: 16,
        browse: 2044,
        paragraphs: [
          '新建的三座产地仓配备预冷与分选设备，果农采下的鲜果两小时内入库。',
          '从产地仓直发，长三角地区次日即可送达。',
        ],
      },
    ],
  },
  {
    code: 'gonggao',
    title: '平台公告',
    articles: [
      {
        id: 321,
        title: '新人礼包上线：注册即领三张优惠券',
        brief: '满减券、品牌券、免邮券，登录后自动到账。',
        pic: 'new-gift',
        age: 0,
        browse: 8420,
        paragraphs: ['新用户首次登录即可领取三张优惠券，有效期三十天。', '每个账号限领一次。'],
      },
      {
        id: 322,
        title: '节假日发货安排',
        brief: '仓库照常发货，定制订单顺延。',
        pic: 'delivery',
        age: 4,
        browse: 3011,
        paragraphs: [
          '节假日期间现货商品照常发出，定制类订单的交期顺延三天。',
          '客服在线时间调整为每日 9:00 至 18:00。',
        ],
      },
      {
        id: 323,
        title: '会员日升级：每月8日全场会员价再减',
        brief: '会员专享，无需领券。',
        pic: 'member-day',
        age: 8,
        browse: '2760',
        paragraphs: ['每月8日为会员日，会员下单时自动享受折上折。', '部分特价商品除外。'],
      },
    ],
  },
  {
    code: 'help',
    title: '帮助中心',
    hidden: true,
    articles: [
      {
        id: 331,
        title: '下单后多久发货？',
        brief: '现货48小时内发出。',
        pic: 'delivery',
        age: 60,
        browse: 620,
        paragraphs: ['现货商品在付款后48小时内发出；预售商品以商品页标注的时间为准。'],
      },
      {
        id: 332,
        title: '怎样申请退款或退货？',
        brief: '在订单详情里点“申请售后”。',
        pic: 'subsidy',
        age: 61,
        browse: 874,
        paragraphs: [
          '打开“我的订单”，进入订单详情，点“申请售后”并选择原因。',
          '审核通过后款项原路退回，一般一至三个工作日到账。',
        ],
      },
      {
        id: 333,
        title: '积分怎么用？',
        brief: '100积分抵1元。',
        pic: 'new-gift',
        age: 62,
        browse: 1530,
        paragraphs: ['下单时会自动用积分抵现，100积分抵1元。也可以在积分商城兑换礼品。'],
      },
      {
        id: 334,
        title: '怎样查询商品真伪？',
        brief: '手机轻触包装上的感应标签。',
        pic: 'tea-field',
        age: 63,
        browse: 2201,
        paragraphs: [
          '在首页点“真伪查询与溯源”，将手机背面贴近包装上的感应标签，即可看到验真结果。',
        ],
      },
      {
        id: 335,
        title: '企业采购可以开发票吗？',
        brief: '支持电子普票与专票。',
        pic: 'member-day',
        age: 64,
        browse: 410,
        paragraphs: ['订单完成后请联系客服开具，电子发票会发到您的邮箱。'],
      },
    ],
  },
  {
    code: 'baozhang',
    title: '服务保障',
    hidden: true,
    articles: [
      {
        id: 341,
        title: '正品保障',
        brief: '所有商品由品牌方或授权商家直供，假一赔十。',
        pic: 'tea-field',
        age: 90,
        browse: 300,
        paragraphs: ['平台对每个入驻品牌查验授权文件。如购得假货，凭鉴定结果十倍赔付。'],
      },
      {
        id: 342,
        title: '七天无理由退货',
        brief: '签收之日起七天内，商品完好即可退货。',
        pic: 'delivery',
        age: 91,
        browse: 280,
        paragraphs: ['生鲜、定制与已激活的数字商品除外。退回运费由买家承担，质量问题由商家承担。'],
      },
      {
        id: 343,
        title: '破损包赔',
        brief: '签收当日拍照反馈，免费补发。',
        pic: 'green-box',
        age: 92,
        browse: 190,
        paragraphs: ['收到商品如有破损，请在签收当日拍照联系客服，核实后免费补发或退款。'],
      },
      {
        id: 344,
        title: '极速退款',
        brief: '未发货订单申请退款，当日到账。',
        pic: 'subsidy',
        age: 93,
        browse: '150',
        paragraphs: ['订单未发货时申请退款，系统自动审核，款项当日原路退回。'],
      },
    ],
  },
  {
    code: 'zhuli',
    title: '小助理',
    hidden: true,
    articles: [
      {
        id: 351,
        title: '小助理',
        brief: '添加小助理，领取专属顾问。',
        pic: 'member-day',
        age: 30,
        browse: 210,
        paragraphs: ['工作日九点到十八点在线。'],
        coverCode: 'contact:assistant',
      },
    ],
  },
  {
    code: 'group',
    title: '福利群',
    hidden: true,
    articles: [
      {
        id: 352,
        title: '茶友福利群',
        brief: '每周三晚八点发新品试用。',
        pic: 'member-day',
        age: 20,
        browse: 480,
        paragraphs: ['扫码进群，备注所在城市。'],
        coverCode: 'contact:group',
      },
    ],
  },
  {
    code: 'guwen',
    title: '金牌顾问',
    hidden: true,
    articles: [
      {
        id: 353,
        title: '周清和',
        brief: '高级评茶员，陪您挑一罐合口的茶。',
        pic: 'tea-field',
        age: 40,
        browse: 930,
        paragraphs: ['从业二十年，尝过三百多座茶山的茶。'],
        fieldValues: { label: '高级评茶员、二十年经验、随时在线', qrcode: 'contact:2607' },
      },
    ],
  },
]
