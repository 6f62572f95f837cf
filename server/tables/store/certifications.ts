/*
 * Keeps the proofs of identity of users and of stores in one table, where `bindType` and `bindId`
 * together say whose a proof is. Small builders fill in what the seeded proofs have in common, and
 * `certificationOf` looks one up by that pair.
 */
import type { Certification } from '@/records/contract'
import type { Loose } from '@/records/loose'
import { same } from '@/rules/loose'
import type { Platform } from '../../platform'
import { OUTSIDE, table } from '../../table'

/** Whose proof it is: `bindType` 1000 is a user, 1001 a store. */
export interface KeptCertification extends Certification {
  bindType: number
  /**
   * May be a number or text, which is why lookups compare it with `same` and the owner is taken
   * through `Number`.
   */
  bindId: Loose
}

export const certifications = table<KeptCertification>(
  'certifications',
  () => {
    const store = (
      bindId: number,
      title: string,
      creditCode: string,
      name: string,
      card: string,
    ) => ({
      bindType: 1001,
      bindId,
      state: 2,
      company: { title, creditCode, license: `${OUTSIDE}/static/licence/${title}.png` },
      user: { name, idNumber: card },
    })
    // Everybody shows the same two pictures and the same dates; only name and number differ.
    const papers = (name: string, idNumber: string) => ({
      name,
      idNumber,
      frontUri: `${OUTSIDE}/static/licence/身份证人像面.png`,
      backUri: `${OUTSIDE}/static/licence/身份证国徽面.png`,
      start: '2018-06-12',
      end: '2099-12-31',
    })
    // The contact is the person of the papers, and his phone ends in the last digit of `bindId`:
    // 1003 gives 13800000003. Ids with the same last digit would share a phone.
    const owner = (
      bindId: number,
      state: number,
      title: string,
      creditCode: string,
      user: ReturnType<typeof papers>,
    ) => ({
      bindType: 1000,
      bindId,
      state,
      type: 2,
      title,
      user,
      company: {
        title,
        creditCode,
        license: `${OUTSIDE}/static/licence/${title}.png`,
        address: { address: '浙江省杭州市西湖区文三路 90 号 6 幢' },
        start: '2020-01-05',
        end: '2099-12-31',
        business: '文化创意服务；日用百货销售；包装材料及制品销售',
        contacts: user.name,
        contactNumber: `1380000000${bindId % 10}`,
      },
    })
    // The refused proof of user 1002 is written out, since it has a `failedMsg` and no company,
    // which `owner` would add.
    return [
      store(11, 'Morvane云平台科技有限公司', '91330108MA2H0011X1', '沈知行', '330106198505120014'),
      store(12, '杭州青屿茶业有限公司', '91330106MA2H0012X2', '周启明', '33010619790316021X'),
      store(13, '东莞禾木包装制造有限公司', '91441900MA2H0013X3', '沈知行', '330106198505120014'),
      {
        bindType: 1000,
        bindId: 1002,
        state: 3,
        type: 1,
        title: '周启明',
        failedMsg: '身份证人像面照片不清晰，请重新拍摄',
        user: papers('周启明', '33010619790316021X'),
      },
      owner(
        1003,
        2,
        '晴川文化有限公司',
        '91330106MA2B0QC14X',
        papers('苏雨晴', '330106199204180026'),
      ),
      owner(1004, 1, '陈立商贸工作室', '92330106MA2C8L0R3T', papers('陈立', '330106199507070031')),
      owner(
        1005,
        2,
        'Morvane云平台科技有限公司',
        '91330108MA2H0011X1',
        papers('沈知行', '330106198505120014'),
      ),
    ]
  },
  {
    // A user's proof belongs to that user; a store's gives false here, as its `bindId` is no
    // person's id.
    ownerOf: ({ bindType, bindId }) => same(bindType, 1000) && Number(bindId),
    // Both parts are needed: a user and a store may have the same id.
    onceBy: ({ bindType, bindId }) => [bindType, bindId],
  },
)

export type Bound = Pick<KeptCertification, 'bindType' | 'bindId'>

export const certificationOf = (
  { rows }: Pick<Platform, 'rows'>,
  of: Bound,
): KeptCertification | undefined =>
  rows(certifications).find(
    ({ bindType, bindId }) => same(bindType, of.bindType) && same(bindId, of.bindId),
  )
