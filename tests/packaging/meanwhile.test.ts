/*
 * Hands keepsBoth a table of pages on which a user edits something while the stored record changes
 * behind the open page. Each entry's `meanwhile` alters the platform's tables directly, `typed`
 * works the page, and `held` reads the row back for comparison with `both`. The expected values
 * combine the two edits, so a save that wrote the page's older copy back whole would fail.
 */
import { expect } from 'vitest'
import type { Platform } from '@server/platform'
import { contractOfRequest } from '@server/steps/packaging/contract'
import { fileExchanges, packagingRequests } from '@server/tables/packaging/requests'
import { contracts } from '@server/tables/store/contracts'
import type { Quotation } from '@/records/packaging'
import { tap, type } from '../support/app'
import { keepsBoth } from '../support/meanwhile'

const MANAGER = 1005
const FACTORY = 13

const request = ({ rows }: Platform, id: number) =>
  rows(packagingRequests).find((each) => each.id === id)!
const quotation = (platform: Platform) => JSON.parse(request(platform, 7202).content!) as Quotation
const file = (name: string) => ({ name: `${name}.pdf`, size: 1, path: name })

keepsBoth({
  'a quotation': {
    route: '/order/priceSheet/index?id=7202',
    user: MANAGER,
    store: FACTORY,
    shows: '交付方式',
    // The row holds its content as a JSON string, so the change must be parsed, altered and
    // written back; altering what quotation() returns would leave the row as it was.
    meanwhile(platform) {
      const changed = quotation(platform)
      changed.forms.at(-1)!.deliver!.deliveryDate = '2099-01-01'
      changed.forms[0]!.columnVos[0]!.amount = 1234
      request(platform, 7202).content = JSON.stringify(changed)
    },
    async typed() {
      await tap('修改总价')
      await type('总价', '700')
    },
    save: '确认生成报价单',
    confirms: true,
    held(platform) {
      const { amount, forms } = quotation(platform)
      return [amount, forms[0]!.columnVos[0]!.amount, forms.at(-1)!.deliver!.deliveryDate]
    },
    both: ['700.00', 1234, '2099-01-01'],
  },
  'terms of a contract': {
    route: (platform) =>
      `/order/packageContractEdit/index?code=${contractOfRequest(platform, request(platform, 7203)).code}`,
    user: MANAGER,
    store: FACTORY,
    shows: '签订日期',
    meanwhile: ({ rows }) => void (rows(contracts).at(-1)!.terms = { freight: '需方承担' }),
    typed: () => type('签订日期', '2099-12-01'),
    confirms: true,
    held: ({ rows }) => rows(contracts).at(-1)!.terms,
    both: expect.objectContaining({ freight: '需方承担', date: '2099-12-01' }),
  },
  'files on their way': {
    route({ rows }) {
      rows(fileExchanges).push({ fileId: 'f1', fileList: [file('甲')] })
      return '/other/fileUpload/index?uploadFileId=f1'
    },
    shows: '上传',
    // Puts a new array in place instead of pushing, so a list the page took earlier still names 甲
    // alone. Deleting 甲.pdf must then leave 乙, not an empty list.
    meanwhile: ({ rows }) => void (rows(fileExchanges)[0]!.fileList = [file('甲'), file('乙')]),
    typed: async () => {},
    save: '删除甲.pdf',
    held: ({ rows }) => rows(fileExchanges)[0]!.fileList,
    both: [file('乙')],
  },
})
