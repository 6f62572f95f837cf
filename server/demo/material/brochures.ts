/*
 * Composes the demo's brochures out of blocks, each a `key` that names its kind and a `value` with
 * its content. The small builders below fill in what the blocks have in common, and the brochures
 * list the results in `jsonContent`, from top to bottom. Questions, teas and coupon settings are
 * shared between blocks, so a change to one of them shows in several places.
 */
import { picture, teaOf, type Piece } from './piece'

/**
 * The label of the database goes in as a number and comes out as a string. `more` is spread last,
 * so it can add `required` or `option` and would also win over the three fields before it.
 */
const field = (type: number, databaseLabel: number, label: string, more: object = {}) => ({
  type,
  databaseLabel: String(databaseLabel),
  label,
  ...more,
})

/** One question of each type. */
const everyField = [
  field(1, 9101, '您的姓名', { required: true }),
  field(1, 9102, '手机号码', { required: true, dataType: 1 }),
  field(2, 9103, '想了解', { option: ['礼盒定制', '茶叶团购', '门店加盟'] }),
  field(3, 9104, '送给谁', { option: ['客户', '员工', '家人, 朋友'] }),
  field(5, 9105, '所属行业', { option: [{ label: '大健康' }, { label: '快销品' }] }),
  field(8, 9106, '希望交货', {}),
  field(9, 9107, '所在地区', {}),
  field(7, 9108, '参考图片', {}),
  field(4, 9109, '其他要求', {}),
]

/**
 * Names are given below the static folder and without an ending, such as 'article/herb'; `picture`
 * adds the rest.
 */
const carousel = (...names: string[]) => ({
  key: 'banner',
  value: { imageList: names.map((name) => ({ src: picture(name) })) },
})
/**
 * The content is HTML, so a `<` or `&` that is meant as text has to be escaped.
 */
const words = (content: string) => ({ key: 'text', value: { content } })
const wide = (name: string) => ({ key: 'images', value: { src: picture(name) } })
/**
 * Only type '1' is given a target and an id here, in 2842. The other brochures pass just a type
 * and leave both as empty strings.
 */
const service = (type: string, target = '', id = '') => ({
  key: 'customerService',
  value: { type, target, id },
})
/**
 * Every form names the same database, 9100, so a question keeps its label from one brochure to the
 * next: 9105 is 所属行业 in `everyField` and in 2843, though with other options. Leave out
 * `buttonName` and the button says 立即预约.
 */
const form = (title: string, formItemList: object[], buttonName = '立即预约') => ({
  key: 'applicationForm',
  value: { title: { isShow: true, value: title }, formItemList, buttonName, database: '9100' },
})
/**
 * Looked up once, when the module loads. Both ids must exist among the shop's teas, because
 * `teaOf` takes its result apart without a check and would throw here.
 */
const teas = [2001, 2009].map(teaOf)
/**
 * Shows the same two teas each time and varies only the layout: 2 in 2841, 1 in 2843 and 3 in
 * 2844. The block for simple buying in 2844 is written out there, as it has no `layoutNum`.
 */
const goods = (layoutNum: number) => ({
  key: 'product',
  value: { layoutNum, productList: teas },
})

/**
 * Spread into both the coupon block and the pinned one of 2844, so that the two look alike. Each
 * adds its own `couponList`.
 */
const tickets = {
  couponTitle: '到店礼',
  buttonName: '立即领取',
  btnBackground: ['#ff8a3d', '#e8431f'],
}
/** Stands at the bottom of the screen as long as its block is out of sight. */
const pinned = (type: string, value: object) => ({
  key: 'fixedNode',
  value: { type, contentObj: { key: type, value } },
})

/** What the tenant's people compose of blocks. The last one has a block of each kind. */
export const brochures: Piece[] = [
  {
    id: 2841,
    rootCode: 'brochure',
    categoryId: 2741,
    title: '春茶礼盒定制季',
    brief: '五十个起订，三天出样',
    pic: 'article/wrapped-gift',
    params: {
      shareText: '春茶礼盒定制季，三天看到实物',
      jsonContent: [
        carousel('article/wrapped-gift', 'article/gift-workshop', 'article/tea-field'),
        words('<h2>把春天送到客户桌上</h2><p>选盒型、选茶、印上你的名字，五十个也做。</p>'),
        goods(2),
        form('留下需求，顾问两小时内回电', everyField),
        service('0'),
      ],
    },
  },
  {
    id: 2842,
    rootCode: 'brochure',
    categoryId: 2741,
    title: '门店合伙人邀请函',
    brief: '和我们一起把好茶带回家乡',
    pic: 'article/convenience-store',
    params: {
      shareText: '一封邀请函，等你拆开',
      jsonContent: [
        carousel('article/convenience-store', 'article/lantern'),
        words('<h2>开一家小而美的茶店</h2><p>选址、装修、进货、培训，每一步都有人陪。</p>'),
        wide('article/sunrise'),
        service('1', 'https://work.example.com/kf/1', 'ww0000000001'),
      ],
    },
  },
  {
    id: 2843,
    rootCode: 'brochure',
    categoryId: 2741,
    title: '诊所数字化解决方案',
    brief: '预约、问诊、随访，一个平台就够',
    pic: 'article/herb',
    params: {
      jsonContent: [
        wide('article/person-in-lotus-position'),
        words('<h2>让每位患者都被记得</h2><p>从挂号到随访，医生只管看病。</p>'),
        form(
          '免费申请演示',
          [
            field(1, 9101, '您的姓名', { required: true }),
            field(1, 9102, '手机号码', { required: true, dataType: 1 }),
            field(5, 9105, '所属行业', {
              required: true,
              option: [{ label: '诊所' }, { label: '养生馆' }, { label: '连锁门店' }],
            }),
            field(8, 9106, '方便的日期', { required: true }),
            field(4, 9109, '想解决的问题', {}),
          ],
          '提交申请',
        ),
        goods(1),
        carousel('article/herb', 'article/tea-field'),
      ],
    },
  },
  {
    id: 2844,
    rootCode: 'brochure',
    categoryId: 2741,
    title: '周末品鉴会，先领券再来喝茶',
    brief: '到场就有一泡新茶，充值另有礼',
    pic: 'article/teapot',
    by: 1005,
    params: {
      shareText: '这个周末，留一个茶位给你',
      jsonContent: [
        carousel('article/teapot', 'article/tea-field', 'article/lantern'),
        words('<h2>两小时，喝遍今年的春茶</h2><p>五款茶、一位茶师、十二个座位。</p>'),
        { key: 'coupon', value: { ...tickets, couponList: [{ id: 1801 }, { id: 1804 }] } },
        form('给您留个座位', everyField, '我要参加'),
        {
          key: 'recharge',
          value: {
            rechargeTitle: '存茶金，随时来喝',
            showSymbol: true,
            placeholderText: '',
            fastRechargeList: [100, 300, 500],
            buttonName: '立即充值',
            mainColor: '#c2571a',
          },
        },
        {
          key: 'product',
          value: { simpleBuy: true, showOriginalPrice: true, productList: teas },
        },
        goods(3),
        wide('article/sunrise'),
        service('3'),
        pinned('applicationForm', { buttonName: '我要参加' }),
        pinned('coupon', { ...tickets, couponList: [{ id: 1802, isFixedNode: true }] }),
      ],
    },
  },
]
