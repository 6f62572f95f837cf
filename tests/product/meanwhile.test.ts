/*
 * Checks what a save does when the record has changed since its form was opened. `forms` describes
 * each case as data, which `keepsBoth` and the later tests share. The usual course is: open the
 * form, change the platform's live row directly, type, save, then read the row. Changes to
 * different fields must both survive; a clash in the same field is put to the user, and a deletion
 * is reported. The last tests cut the connection before or after the server has acted.
 */
import { expect, test, vi } from 'vitest'
import type { Platform } from '@server/platform'
import { products } from '@server/tables/product/products'
import { windows } from '@server/tables/product/windows'
import { answer, connect, cutOff, dialog, screen, tap, toast, toasts, type } from '../support/app'
import { type Form, keepsBoth, openForm } from '../support/meanwhile'

const TEA_HOUSE = 12

/**
 * `rows` is taken off the platform here and below, so it has to work without `this`.
 */
const tea = ({ rows }: Platform) => rows(products).find(({ id }) => id === 2001)!
/**
 * A row without `pid` has no parent: this is the store's first top-level category.
 */
const shelf = ({ rows }: Platform) =>
  rows(windows).find(({ merchantId, pid }) => merchantId === TEA_HOUSE && !pid)!
const shelves = ({ rows }: Platform, pid: number) => rows(windows).filter((row) => row.pid === pid)

/**
 * In an entry, `meanwhile` is the other party's change, `typed` the user's own, `held` reads the
 * outcome and `both` is what must stand there if neither was lost. `satisfies` checks the shape
 * but keeps the exact keys, so later tests can pick a form by name.
 */
const forms = {
  'a product': {
    route: '/businessProduct/addProduct/addProduct?id=2001',
    shows: '商品标题',
    // Touches the price and the freight, while the user types a title: three values in one record,
    // none of which may push out another.
    meanwhile: (platform) => {
      tea(platform).skus[0]!.salePrice = '300.00'
      tea(platform).freightId = 2
    },
    typed: () => type('请输入商品标题', '明前狮峰'),
    held: (platform) => [
      tea(platform).title,
      tea(platform).skus[0]!.salePrice,
      tea(platform).freightId,
    ],
    both: ['明前狮峰', '300.00', 2],
  },
  'prices and stocks': {
    route: '/businessProduct/specificationSetting/specificationSetting?isEdit=true&id=2001',
    shows: '详细规格',
    // `void` drops the value of the assignment, so the function returns nothing.
    meanwhile: (platform) => void (tea(platform).skus[0]!.salePrice = '300.00'),
    typed: () => type(/的库存$/, '7'),
    save: '完成',
    held: (platform) => [tea(platform).skus[0]!.stock, tea(platform).skus[0]!.salePrice],
    both: [7, '300.00'],
  },
  subcategories: {
    // A function, because the id is read from the platform's own rows.
    route: (platform) => `/businessProduct/sortChildren/sortChildren?id=${shelf(platform).id}`,
    shows: '添加子分类',
    meanwhile: (platform) => {
      const { id, merchantId } = shelf(platform)
      platform.rows(windows).push({ id: 99, pid: id, merchantId, name: '秋茶' })
    },
    typed: () => type('请输入', '春茶'),
    // The new row may come before or after the other, so `both` asks for the two names in any
    // order and allows further ones.
    held: (platform) => shelves(platform, shelf(platform).id).map(({ name }) => name),
    both: expect.arrayContaining(['春茶', '秋茶']),
  },
  'a category of a store': {
    route: (platform) => {
      const { id, name } = shelf(platform)
      return `/businessProduct/editSort/editSort?groupId=${id}&title=${name}`
    },
    shows: '分类名称',
    // The edit form gets nothing but a new name, so a save that sent its loaded icon and `isTop`
    // back would overwrite these two.
    meanwhile: (platform) =>
      void Object.assign(shelf(platform), { icon: 'https://a/b.png', isTop: 1 }),
    typed: () => type('请输入分类名称', '好茶'),
    held: shelf,
    both: expect.objectContaining({ name: '好茶', icon: 'https://a/b.png', isTop: 1 }),
  },
} satisfies Record<string, Form>
keepsBoth(forms)

test('where both have changed a field its user decides, once', async () => {
  const form = forms['prices and stocks']
  // A fresh platform for either answer: 'confirm' puts through the user's 280, stored as '280.00',
  // and 'cancel' leaves the 300.00 that came meanwhile. One answer has to be enough for the save
  // to finish.
  for (const [button, price] of [
    ['confirm', '280.00'],
    ['cancel', '300.00'],
  ] as const) {
    const platform = await openForm(form)
    form.meanwhile(platform)
    await type(/的销售价$/, '280')
    await tap('完成')
    expect(dialog()).toMatchObject({
      title: '50g|单罐 销售价',
      content: '期间已变为“300.00”，您填写的是“280”',
    })
    await answer(button)
    expect([toast(), tea(platform).skus[0]!.salePrice]).toEqual(['修改成功', price])
  }
})

test('who has changed a specification that was deleted meanwhile is told', async () => {
  const platform = await openForm(forms['prices and stocks'])
  // The references are kept because `shift` takes the first SKU out of the live list, and it is
  // needed again below.
  const [gone, next] = tea(platform).skus
  tea(platform).skus.shift()
  await type(/的销售价$/, '280')
  await tap('完成')
  const told = { title: '50g|单罐', content: '期间已被删除，您对它的修改不会保存' }
  expect(dialog()).toMatchObject(told)
  await answer('confirm')
  // No toast means that no success was reported. The deleted specification has also left the form,
  // so the user can go on with the rest.
  expect([toasts, screen().queryByText('50g|单罐')]).toEqual([[], null])

  // The SKU comes back on the platform after the form has dropped it. The next save changes the
  // price of the one typed into, 290.00, and must neither remove the returned one nor give it the
  // discarded 280.
  tea(platform).skus.push(gone!)
  await type(/的销售价$/, '290')
  await tap('完成')
  const prices = tea(platform).skus.map(({ skuId, salePrice }) => [skuId, salePrice])
  expect(prices).toContainEqual([next!.skuId, '290.00'])
  expect(prices).toContainEqual([gone!.skuId, gone!.salePrice])
})

test('what was deleted meanwhile is not saved', async () => {
  const platform = await openForm(forms['a product'])
  // The deletion is written to the row itself, with the form already open. Saving must notice it
  // and leave the title alone.
  Object.assign(tea(platform), { deletedFrom: 1, state: 2 })
  await type('请输入商品标题', '明前狮峰')
  await tap('保存')
  expect([toast(), tea(platform).title]).toEqual([
    '商品已被删除',
    expect.not.stringContaining('狮峰'),
  ])
})

test('without an answer about the record nothing is sent, and its user reads so', async () => {
  const platform = await openForm(forms['a product'])
  // The save reads the record again before sending. With that reading cut off it cannot tell what
  // has changed, so it must stop with a message and send nothing.
  cutOff('/manage/v3/product/detail')
  await type('请输入商品标题', '明前狮峰')
  await tap('保存')
  expect(toast()).toMatch(/网络|失败/)
  connect(platform)
  expect(tea(platform).title).not.toBe('明前狮峰')
  // The typed title is still in the form; a second tap is enough once the connection is back.
  await tap('保存')
  expect([toast(), tea(platform).title]).toEqual(['修改成功', '明前狮峰'])
})

test('a subcategory whose answer was lost is there once', async () => {
  const form = forms['subcategories']
  const platform = await openForm(form)
  // Taken before the spy replaces it; calling `platform.fetch` inside the mock would call the mock
  // itself without end.
  const serve = platform.fetch
  const sent = '/manage/v3/merchant/product/category/child'
  // The request is served first and the error thrown afterwards, so the row exists although the
  // page believes the save failed. Once a toast is showing, replies pass through again, which lets
  // the second save succeed.
  vi.spyOn(platform, 'fetch').mockImplementation(async (request) => {
    const reply = await serve(request)
    if (new URL(request.url).pathname !== sent || toast()) return reply
    throw new TypeError('offline')
  })
  await tap('+添加子分类')
  const added = screen().getAllByPlaceholderText<HTMLInputElement>('请输入').at(-1)!
  added.value = '春茶'
  added.dispatchEvent(new Event('input', { bubbles: true }))
  await tap('保存')
  expect(toast()).toMatch(/网络|失败/)
  await tap('保存')
  // Sending the new row blindly a second time would leave 春茶 here twice.
  const names = shelves(platform, shelf(platform).id).map(({ name }) => name)
  expect([toast(), names.filter((name) => name === '春茶')]).toEqual(['保存成功', ['春茶']])
})
