/*
 * Defines the questions that a buyer answers for each kind of packaging, and fills a settings
 * table with them. The forms are written as short tuples; filling the table gives them ids by
 * their place and adds the defaults that a column leaves out. A kind has several forms, tied
 * together by its code, and formsOf lists them without their columns. Since ids come from places,
 * and one rule names a column by its id, the order of forms and columns matters.
 */
import type { ColumnOption, PackagingColumn, PackagingForm } from '@/records/packaging'
import { fieldTypes } from '@/rules/packaging/requests'
import type { Platform } from '../../platform'
import { OUTSIDE, table } from '../../table'

/** What a buyer is asked about each kind of packaging. */
export interface KeptForm extends PackagingForm {
  /** Names the kind. */
  code: string
  columns: PackagingColumn[]
}

/**
 * Each form in the list below carries one of these codes, and formsOf compares it exactly.
 */
export const formCodes = { smart: 'znbz0001', plain: 'ptbz0001', chips: 'xpdz0001' }

type More = Partial<PackagingColumn>
/**
 * The last part is spread over the defaults, so a column without it is optional, with dataType and
 * isQuote at 0.
 */
type Column = [name: string, type: keyof typeof fieldTypes, more?: More]

const picture = (name: string) => `${OUTSIDE}/static/product/${name}.png`
/**
 * Gives the JSON text that fieldValue holds, not a list. A bare string is short for an option with
 * a title alone: '亮膜' becomes {"title":"亮膜"}.
 */
const options = (list: (string | ColumnOption)[]) =>
  JSON.stringify(list.map((option) => (typeof option === 'string' ? { title: option } : option)))
/**
 * For columns, whose flag is isRequired; forms spell theirs isRequire, so this can't be spread
 * into a form.
 */
const MUST: More = { isRequired: 1 }
/**
 * A column that needs another hint must set its brief after spreading this.
 */
const COUNTED: More = { ...MUST, dataType: 5, brief: '请输入数量（个）' }

/**
 * Shared by the materials and the chip models; options writes it out as text, so neither list can
 * change the other's.
 */
const ownText: ColumnOption = { title: '其他', isText: 1, brief: '请写明您需要的，厂商会与您确认' }

/** Lists show the second, the fourth and the third of them. */
const goods: Column[] = [
  [
    '包装类型',
    'single',
    {
      ...MUST,
      brief: '请选择包装类型',
      fieldValue: options([
        { title: '礼盒', icon: picture('giftbox_herb_jade_礼') },
        { title: '手提袋', icon: picture('shopping-bags_amber') },
        { title: '瓦楞纸箱', icon: picture('package_sand') },
        { title: '铁罐', icon: picture('tin_herb_sky_茶') },
        { title: '彩盒(覆膜)', icon: picture('giftbox_lotion-bottle_rose_美') },
      ]),
    },
  ],
  ['产品名称', 'text', { ...MUST, brief: '如：明前龙井礼盒' }],
  ['定制数量', 'text', COUNTED],
  ['成品尺寸', 'text', { ...MUST, brief: '长×宽×高，单位毫米' }],
  [
    '材质',
    'single',
    {
      ...MUST,
      isQuote: 1,
      brief: '请选择材质',
      fieldValue: options([
        { title: '灰板裱特种纸', note: '挺括，适合礼盒' },
        { title: '350克白卡', note: '色彩还原好' },
        { title: '五层瓦楞', note: '耐压，适合运输' },
        { title: '马口铁', note: '密封防潮' },
        ownText,
      ]),
    },
  ],
  [
    '印刷工艺',
    'several',
    {
      isQuote: 1,
      brief: '请选择印刷工艺',
      fieldValue: options([
        { title: '四色印刷', brief: '适合照片与渐变' },
        { title: '专色印刷', brief: '品牌色更准，每个专色另计版费' },
        { title: '烫金', brief: '请在设计稿中单独标出烫金部分' },
        { title: '击凸', brief: '纸张需在300克以上' },
      ]),
    },
  ],
]
/**
 * The backslash keeps the first ${ as plain text, so the rule for the coating reads
 * ${101_type}=='彩盒(覆膜)'. 101 is the first column of form 1, the kind of packaging, and the value
 * must match the title of its option to the letter. Moving that form or that column, or renaming
 * the option, breaks the rule.
 */
const chosen = (name: string, value: string) =>
  JSON.stringify({ showRules: `\${${name}}=='${value}'` })

/**
 * Used by three forms. The table builds new column objects for each, so the ids differ: 301 to
 * 305, 601 to 605 and 801 to 805.
 */
const company: Column[] = [
  ['企业名称', 'text', MUST],
  ['企业地址', 'text', MUST],
  ['企业联系人', 'text', MUST],
  ['联系电话', 'text', { ...MUST, dataType: 1 }],
  ['电子邮箱', 'text', { dataType: 4, brief: '用于接收合同' }],
]

/**
 * Not required as it stands; the smart kind adds isRequire when it spreads this.
 */
const companyForm = { title: '企业信息', brief: '签订合同时使用', btnName: '去填写', submitNum: 1 }

/**
 * For the plain and chips kinds. The smart kind asks for the address in its second form instead,
 * as column 202.
 */
const deliveryForm = { title: '收货信息', btnName: '去填写', submitNum: 1, isRequire: 1 }

/**
 * The place in this list gives the id, from 1 to 10, and the hundreds of the column ids. A new
 * form belongs at the end, even if others of its kind stand further up, as the two delivery forms
 * do; put in between, it would renumber all that follow.
 */
const forms: [code: string, form: Omit<PackagingForm, 'id'>, columns: Column[]][] = [
  [
    formCodes.smart,
    {
      title: '定制产品',
      icon: picture('package_sky'),
      brief: '每种规格填写一项，厂商按项报价',
      isRequire: 1,
      isQuote: 1,
      submitNum: -1,
    },
    [
      ...goods,
      [
        '覆膜方式',
        'single',
        {
          rules: chosen('101_type', '彩盒(覆膜)'),
          brief: '请选择覆膜方式',
          fieldValue: options(['亮膜', '哑膜', '触感膜']),
        },
      ],
      [
        '芯片位置',
        'long',
        {
          isQuote: 1,
          txtLen: 100,
          brief: '感应芯片贴在哪里',
          fieldValue: '盒盖内侧,开口封签,瓶身标签',
          referenceBtn: '查看示例',
          reference: picture('giftbox_herb_jade_礼_2'),
        },
      ],
    ],
  ],
  [
    formCodes.smart,
    { title: '设计与交付', btnName: '去填写', submitNum: 1, isRequire: 1 },
    [
      ['期望交货日期', 'moment', { ...MUST, brief: '请选择日期和时间' }],
      ['收货地址', 'address', MUST],
      [
        '设计稿',
        'files',
        {
          fieldValue: 'pdf,doc,docx,zip',
          templateUri: `${OUTSIDE}/outside/packaging/设计稿要求.pdf`,
        },
      ],
      ['补充说明', 'long', { txtLen: 200 }],
    ],
  ],
  [formCodes.smart, { ...companyForm, isRequire: 1 }, company],
  [
    formCodes.smart,
    { title: '打样需求', brief: '最多三款，打样费可抵货款', submitNum: 3, isQuote: 1 },
    [
      ['打样款式', 'text', MUST],
      ['打样说明', 'long', { isQuote: 1, fieldValue: '数码打样,白样,实物印刷样' }],
      ['打样数量', 'text', COUNTED],
    ],
  ],
  [
    formCodes.plain,
    { title: '定制产品', brief: '每种规格填写一项', isRequire: 1, isQuote: 1, submitNum: -1 },
    goods,
  ],
  [formCodes.plain, companyForm, company],
  [
    formCodes.chips,
    { title: '芯片需求', isRequire: 1, isQuote: 1, submitNum: -1 },
    [
      ['芯片型号', 'single', { ...MUST, fieldValue: options(['NTAG213', 'NTAG424 DNA', ownText]) }],
      ['采购数量', 'text', COUNTED],
      [
        '封装形式',
        'single',
        { ...MUST, isQuote: 1, fieldValue: options(['湿标签', '干标签', '易碎标签']) },
      ],
    ],
  ],
  [formCodes.chips, companyForm, company],
  [formCodes.plain, deliveryForm, [['收货地址', 'address', MUST]]],
  [formCodes.chips, deliveryForm, [['收货地址', 'address', MUST]]],
]

/** The columns of form 1 are 101, 102 … */
export const packagingForms = table<KeptForm>(
  'packagingForms',
  () =>
    forms.map(([code, form, columns], index) => ({
      id: index + 1,
      code,
      ...form,
      columns: columns.map(([fieldName, type, more], place) => ({
        id: (index + 1) * 100 + place + 1,
        fieldName,
        fieldType: fieldTypes[type],
        dataType: 0,
        isRequired: 0,
        isQuote: 0,
        ...more,
      })),
    })),
  { settings: true },
)

/** The forms of a kind of packaging, without what each asks for. */
export const formsOf = ({ rows }: Pick<Platform, 'rows'>, kind: string): PackagingForm[] =>
  rows(packagingForms)
    .filter(({ code }) => code === kind)
    .map(({ columns, code, ...form }) => form)
