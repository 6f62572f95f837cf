/*
 * Drives a store keeper's work on goods: entering a product, correcting it, pricing its SKUs,
 * drafting, deleting and restoring it, and arranging categories. The first tests call the rules
 * directly; the later ones open the app against a platform, act through labels and placeholders or
 * a posted request, and then read the page or the platform's tables. Rows taken from
 * `platform.rows` are live records, so a test can change one behind an open form and later see in
 * the same object what a save did. A state to compare with must therefore be copied with
 * `structuredClone` before the action.
 */
import { waitFor } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { createPlatform } from '@server/index'
import type { Platform } from '@server/platform'
import { cardOf, products } from '@server/tables/product/products'
import { windows } from '@server/tables/product/windows'
import { topPage } from '@/kit/pages'
import type { BusinessSku } from '@/records/businessProduct'
import { newProduct, productRecord } from '@/rules/product/business'
import { combined, skuProblem, typesOf, withKnownIds } from '@/rules/product/specification'
import { postRequest, setStorage } from '@/utils/request'
import {
  answer,
  fault,
  openApp,
  route,
  screen,
  seen,
  sees,
  settled,
  tap,
  tapTwice,
  toast,
  type,
} from '../support/app'
import { play } from '../support/backstage'
import { chooses, picture } from '../support/files'

const KEEPER = 1002
const MANAGER = 1005
/** His second store; the platform files its goods among those of brands. */
const TEA_HOUSE = 12
/**
 * Hands out the live row, not a copy: writing to it changes what the platform holds. The `!` hides
 * a miss, so an unknown id shows up as an error at the first property read.
 */
const product = (platform: Platform, id: number) =>
  platform.rows(products).find((each) => each.id === id)!

/**
 * `properties` is JSON text, with the property's name doubling as its id; empty `values` give
 * '[]'. `more` is spread last and so overrides any default, which lets a case put in an empty or
 * malformed price.
 */
const sku = (values: Record<string, string>, more: Partial<BusinessSku> = {}): BusinessSku => ({
  stock: 1,
  salePrice: 2,
  costPrice: 1,
  marketPrice: 3,
  properties: JSON.stringify(
    Object.entries(values).map(([name, value]) => ({ name, value, id: name })),
  ),
  skuPic: '',
  state: 1,
  isDefault: 1,
  ...more,
})

test('every combination is a SKU; one that was there keeps all that is known of it', () => {
  const rows = [sku({ 颜色: '红', 尺码: 'S' }, { id: 7 }), sku({ 颜色: '蓝', 尺码: 'M' })]
  const types = typesOf(rows)
  const made = combined(types, rows)
  // Two colours times two sizes give four SKUs, the first type varying slowest. 红|S and 蓝|M
  // existed and keep their stock of 1, though 蓝|M had no id to keep. The two new pairs start with
  // an empty stock, not 0, so that a missing entry can still be noticed.
  expect(made.map(({ name, id, stock }) => [name, id, stock])).toEqual([
    ['红|S', 7, 1],
    ['红|M', undefined, ''],
    ['蓝|S', undefined, ''],
    ['蓝|M', undefined, 1],
  ])
  // With the sizes deselected one type remains, so the names shrink from pairs to the bare
  // colours.
  types[1]!.isSelected = false
  expect(combined(types, made).map(({ name }) => name)).toEqual(['红', '蓝'])

  // The first SKU lists size before colour, yet it gets id 7 from 红|S: the match goes by the
  // properties, not by their order or the raw JSON text. 绿 matches no earlier row and keeps the id
  // 9 it came with.
  const anew = [sku({ 尺码: 'S', 颜色: '红' }), sku({ 颜色: '绿' }, { id: 9 })]
  expect(withKnownIds(anew, rows).map(({ id }) => id)).toEqual([7, 9])
})

// Zero is a valid price and a valid stock, so a plain truthiness check would wrongly refuse the
// second case. Text that is no number, a fractional stock and a negative cost get the same message
// as an empty field.
test.each([
  [{ salePrice: '' }, '销售价不能为空'],
  [{ salePrice: 0, stock: 0 }, undefined],
  [{ marketPrice: 'abc' }, '划线价不能为空'],
  [{ stock: '1.5' }, '库存不能为空'],
  [{ costPrice: '-1' }, '成本价不能为空'],
])('a SKU with %j', (more, problem) => {
  expect(skuProblem(sku({}, more))).toBe(problem)
})

test('a service goes out to be used at the store; codes open nothing by themselves', () => {
  expect(productRecord(newProduct(2), 0)).toMatchObject({
    deliverWay: '[1]',
    secondaryCard: { cardRule: 1 },
  })
  expect(productRecord(newProduct(3), 0).fictitiousRule).toEqual({
    openMode: 1,
    params: { openId: '', openType: '' },
  })
  // An emptied choice of delivery stays empty: it is saved as the text '[]' and not replaced by a
  // default.
  expect(productRecord({ ...newProduct(1), deliverWay: [] }, 1).deliverWay).toBe('[]')
})

test('a new tea is entered with its weights, approved once, and sold at its price', async () => {
  const platform = createPlatform()
  const count = platform.rows(products).length
  // Written before the app opens, so that the page finds the store in storage when it starts.
  setStorage('inMerchantId', TEA_HOUSE)
  await openApp({ route: '/businessProduct/addProduct/addProduct?type=1', user: KEEPER, platform })
  await tap('保存')
  expect(toast()).toBe('请填写商品标题')
  await type('请输入商品标题', '雨前狮峰')
  // The file has to be laid ready before the tap that asks for it, and once again for the next
  // picker.
  chooses(picture())
  await tap('封面图')
  chooses(picture())
  await tap('商品图', 1)
  // Title and pictures are there now, so the check gets past the title and stops at the missing
  // sale price.
  await tap('保存')
  expect(toast()).toBe('销售价不能为空')

  await tap('+ 添加多规格')
  await tap('+添加新规格')
  await type('添加规格名称', '净含量')
  await tap('确认')
  // One type with two values makes two SKUs, 50g and 100g.
  for (const weight of ['50g', '100g']) {
    await tap('+添加具体规格')
    await type('添加具体规格名称', weight)
    await tap('确认')
  }
  // One entry here fills both SKUs. The typed '128' and '20' come back from the table as '128.00',
  // text with two decimals, and 20, a number.
  await tap('批量设置')
  await type('请输入销售价格', '128')
  await type('请输入成本价格', '60')
  await type('划线价建议高于销售价格', '168')
  await type('请输入库存', '20')
  await tap('确认')
  await tap('完成')
  await tap('产品分类')
  await tap('绿茶白茶')
  await tap('确定')
  await tap('橱窗分类')
  await tap('绿茶白茶')
  await tap('确定')
  await sees('已添加1个分类')

  // The next save fails once. The form must stay open with its contents, because the following
  // save sends them without anything being typed again.
  fault(platform, { path: '/manage/v3/product', kind: 'fail', times: 1 })
  await tap('保存')
  expect(route()).toBe('businessProduct/addProduct/addProduct')
  // Two quick taps must create one product: the table may grow by exactly one row, although a
  // failed attempt came before.
  await tapTwice('保存')
  await sees('等待审核中')
  expect(platform.rows(products)).toHaveLength(count + 1)
  const tea = platform.rows(products).find(({ title }) => title === '雨前狮峰')!
  expect(tea.skus.map(({ salePrice, stock }) => [salePrice, stock])).toEqual([
    ['128.00', 20],
    ['128.00', 20],
  ])
  // Customer 1001 looks at the page before and after the approval. The title must be absent the
  // first time, otherwise seeing it later would prove nothing about the approval.
  await openApp({ route: `/product/detail/detail?id=${tea.id}`, user: 1001, platform })
  expect(seen()).not.toContain('雨前狮峰')
  play(platform, '雨前狮峰', '通过')
  await openApp({ route: `/product/detail/detail?id=${tea.id}`, user: 1001, platform })
  await sees('雨前狮峰')
  await sees('128')
})

// The coupon can be picked once activation is set to 自动完成 and 优惠券 is chosen as what it opens; the
// form then confirms that a coupon is linked.
test('an online purchase opens the coupon that was chosen for it', async () => {
  await openApp({ route: '/businessProduct/addProduct/addProduct?type=3', user: KEEPER })
  await tap('激活方式')
  await tap('自动完成')
  await tap('优惠券')
  await tap('关联优惠券')
  await tap(/新人见面礼/)
  await tap('确定')
  expect(seen()).toContain('关联优惠券已选择')
})

test.each([
  ['a tea', 2001, KEEPER],
  ['a card for five visits', 2111, MANAGER],
])('whoever corrects the title of %s changes nothing else', async (_, id, user) => {
  const platform = createPlatform()
  await openApp({
    route: `/businessProduct/addProduct/addProduct?id=${id}`,
    user,
    platform,
  })
  await sees('商品标题')
  // Two are sold while the form lies open.
  const [sold] = product(platform, id).skus
  sold!.stock = Number(sold!.stock) - 2
  // Copied after the sale, so the expected stock already lacks the two sold. If the form loaded
  // 10, the record must still say 8 after saving; sending the loaded 10 back would undo the sale.
  const before = structuredClone(product(platform, id))
  await type('请输入商品标题', '明前龙井')
  await tap('保存')
  expect(toast()).toBe('修改成功')
  const after = product(platform, id)
  const { skus, freightId, deliverWay, merchantId, categoryId, title } = after
  expect(title).toBe('明前龙井')
  expect(cardOf(after)).toEqual(cardOf(before))
  // Saving may reorder the delivery ways, so the saved list is sorted first. The list from before
  // is compared as it stands and must already be in order.
  expect(JSON.parse(deliverWay!).toSorted()).toEqual(JSON.parse(before.deliverWay!))
  expect({ freightId, merchantId, categoryId }).toEqual({
    freightId: before.freightId,
    merchantId: before.merchantId,
    categoryId: before.categoryId,
  })
  // Prices are compared as numbers, since '300' and '300.00' are the same price in different
  // spelling. Joining the four facts makes a mismatch readable as one line per SKU.
  const facts = (list: typeof skus) =>
    list.map(({ skuId, stock, salePrice, membersPrice }) =>
      [skuId, stock, Number(salePrice), Number(membersPrice)].join(),
    )
  expect(facts(skus)).toEqual(facts(before.skus))
})

test('a new price leaves the stock as sales have left it, a new stock counts', async () => {
  const platform = createPlatform()
  const { skus } = structuredClone(product(platform, 2001))
  await openApp({
    route: '/businessProduct/specificationSetting/specificationSetting?isEdit=true&id=2001',
    user: KEEPER,
    platform,
  })
  const fields = (name: RegExp) => screen().getAllByLabelText<HTMLInputElement>(name)
  // The fields appear after the product has loaded. The sale below has to come later than this, or
  // the form would load the reduced stock and the test would lose its point.
  await waitFor(() => fields(/的销售价$/))
  product(platform, 2001).skus[0]!.stock = Number(skus[0]!.stock) - 1
  // Setting `value` from code fires no event; the bubbling `input` event is what tells the page
  // that something was typed.
  const put = (field: HTMLInputElement, text: string) => {
    field.value = text
    field.dispatchEvent(new Event('input', { bubbles: true }))
  }
  put(fields(/的销售价$/)[0]!, '300')
  put(fields(/的库存$/)[1]!, '7')
  await tap('完成')
  expect(toast()).toBe('修改成功')
  const after = product(platform, 2001).skus
  // The first SKU got a new price while one piece was sold: with 10 loaded, its stock must end at
  // 9, not 10. The second had its stock typed, so there the 7 counts.
  expect(after[0]).toMatchObject({ salePrice: '300.00', stock: Number(skus[0]!.stock) - 1 })
  expect(after[1]!.stock).toBe(7)
})

test('what a draft lacks is still missing when it is to be published', async () => {
  const platform = createPlatform()
  const tea = product(platform, 2303)
  // A single SKU with the properties 'DEFAULT_SKU' puts price and stock directly into the product
  // form, where the test can empty them.
  tea.skus = [{ ...tea.skus[0]!, properties: 'DEFAULT_SKU' }]
  const open = () =>
    openApp({ route: '/businessProduct/addProduct/addProduct?id=2303', user: KEEPER, platform })
  await open()
  await type('请输入销售价格', '')
  await type('请输入库存', '')
  await tap('保存为草稿')
  expect(toast()).toBe('已保存至草稿箱')
  // Opened anew so that the form shows what the draft stored. The blanks must have survived; had
  // they been saved as 0, publishing would pass, since 0 is valid.
  await open()
  await tap('保存')
  expect(toast()).toBe('销售价不能为空')
  await type('请输入销售价格', '88')
  await tap('保存')
  expect(toast()).toBe('库存不能为空')
  await type('请输入库存', '5')
  await tap('保存')
  expect(toast()).toBe('修改成功')
  expect(tea.skus[0]).toMatchObject({ salePrice: '88.00', stock: 5 })
})

// The request goes straight to the platform, past the form's own checks. Its one SKU has a new
// property and the price 'abc'; the whole record is compared, so choices replaced before the price
// was refused would show.
test('a change that is refused leaves the choices as they were', async () => {
  const platform = await openApp({ user: KEEPER })
  const before = structuredClone(product(platform, 2001))
  const skuList = [sku({ 净含量: '1kg' }, { salePrice: 'abc' })]
  const reply = await postRequest('/manage/v3/product/sku', { id: 2001, skuList })
  expect([reply.ok, product(platform, 2001)]).toEqual([false, before])
})

test('a product leaves the shelf and the list, and comes back as it was', async () => {
  const platform = createPlatform()
  const tea = product(platform, 2303)
  const skus = structuredClone(tea.skus)
  await openApp({ route: '/businessProduct/sort/sort', user: KEEPER, platform })
  await type('搜索商品或者商品标签', tea.title)
  // The search starts on the Enter key, which typing into the field does not send.
  screen()
    .getByPlaceholderText('搜索商品或者商品标签')
    .dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }))
  await settled()
  await waitFor(() => screen().getByLabelText(`${tea.title}上架`))
  await tap(`${tea.title}上架`)
  expect([toast(), tea.state]).toEqual(['下架成功', 2])
  await tap(`${tea.title}更多`)
  await tap('删除产品')
  // In this dialog 'confirm' keeps the product and 'cancel' deletes it, as the two checks of the
  // outcome show.
  await answer('confirm')
  expect(tea.deletedFrom).toBeUndefined()
  await tap(`${tea.title}更多`)
  await tap('删除产品')
  await answer('cancel')
  expect(toast()).toBe('删除成功')
  expect(screen().queryByLabelText(`${tea.title}更多`)).toBeNull()

  await openApp({ route: '/businessProduct/recycleList/recycleList', user: KEEPER, platform })
  await tap('还原')
  await answer('confirm')
  // Restoring clears `deletedFrom` but leaves state 2, the state the product had after 下架: it
  // comes back to the list, not to the shelf.
  expect([toast(), tea.state, tea.deletedFrom]).toEqual(['恢复成功', 2, undefined])
  expect(tea.skus).toEqual(skus)
})

test('whoever acts for all stores reads whose a category is, and leaves its name as it was', async () => {
  const platform = createPlatform()
  setStorage('inMerchantId', '')
  // All rows are copied, since saving an untouched form must change none. The menu label carries
  // the store in brackets, and a name saved with that addition would differ from this copy.
  const before = structuredClone(platform.rows(windows))
  await openApp({ route: '/businessProduct/manageSort/manageSort', user: MANAGER, platform })
  await tap('礼品文创（晨屿印务）的菜单')
  await tap('编辑橱窗')
  await tap('保存')
  expect([toast(), platform.rows(windows)]).toEqual(['保存成功', before])
})

test('a category of the store gets a name, an icon and others below it; it stays on top', async () => {
  const platform = createPlatform()
  await openApp({ route: '/businessProduct/createSort/createSort', user: KEEPER, platform })
  await type('请输入分类名称', '本店春茶')
  await tap('创建')
  const made = platform.rows(windows).find(({ name }) => name === '本店春茶')!
  // Set on the live row behind the app's back. The rename further down does not touch this flag,
  // so the save has to leave it at 1.
  made.isTop = 1
  await openApp({ route: '/businessProduct/manageSort/manageSort', user: KEEPER, platform })
  await tap('本店春茶的菜单')
  await tap('管理子级')
  await type('请输入', '明前')
  await tap('保存')
  // A function, so that the rows are filtered again at the time of the check, after the
  // subcategory has been saved.
  const below = () => platform.rows(windows).filter(({ pid }) => pid === made.id)
  expect(below().map(({ name }) => name)).toEqual(['明前'])
  await sees('所有橱窗分类')
  await tap('本店春茶的菜单')
  await tap('编辑橱窗')
  await type('请输入分类名称', '春茶')
  await tap('保存')
  expect([toast(), made.name, made.isTop]).toEqual(['保存成功', '春茶', 1])
  expect(topPage()!.route).toBe('businessProduct/editSort/editSort')
})
