/*
 * Keeps the payment applications of stores together with their outcome. The seeds go through one
 * builder, which fills a complete entry, varies the names, the person and the store's number, and
 * stores the entry as JSON text. A second table, for sharing out receipts, is declared without
 * seed rows.
 */
import type { FiledEntry, LakalaEntry, SplitApplication } from '@/records/lakala'
import type { Loose } from '@/records/loose'
import { OUTSIDE, table } from '../../table'

/** A store's application at the payment channel, and the channel that comes of it. */
export interface KeptEntry extends Omit<FiledEntry, 'id'> {
  settlementId: number
  /**
   * Matches an id in the stores table; the seeds cover stores 12, 13 and 15.
   */
  merchantId: number
  /** How the applicant's office knows him; its store's number where none was sent. */
  supplierId?: Loose
  /**
   * The seeds use 0, 1 and 2, and only the row with 2 carries an error message.
   */
  settleStatus: number
  /**
   * The whole entry as JSON text: parse it to read a field, and write the whole text back to
   * change one.
   */
  params: string
}

const picture = (name: string) => `${OUTSIDE}/static/licence/${name}.png`

/**
 * The tuple's order matters, since all four are plain strings: short name, registered name,
 * person, number of his identity card. The person is used as certificate holder, legal person and
 * card holder alike.
 */
function channel(
  settlementId: number,
  merchantId: number,
  settleStatus: number,
  [name, merchantName, person, card]: [string, string, string, string],
  errorMsg?: string,
): KeptEntry {
  // bankCode and clearingCode follow the pattern of branchesIn: bank 308, area 330100, then 001
  // for the main office and 000 for clearing. The mcc list is JSON text inside an object that is
  // itself turned into JSON, so reading it takes a second parse.
  const entry: LakalaEntry = {
    name,
    phone: '13800000002',
    settlement: {
      email: `shop${merchantId}@morvane.test`,
      haveLicenseNo: 1,
      merchantName,
      provCode: '330000',
      areaCode: '330100',
      countryCode: '330106',
      address: '文三路 90 号 6 幢',
      lat: '30.2741',
      lng: '120.1307',
      legalCertName: person,
      legalCertId: card,
      legalCertStartExpires: '2018-06-12',
      legalCertIdExpires: '9999-12-31',
      socialCreditCode: `91330106MA2H00${merchantId}X1`,
      legalPerson: person,
      socialCreditStartExpires: '2020-01-05',
      socialCreditCodeExpires: '9999-12-31',
      businessScope: '食品销售；日用百货销售；包装材料及制品销售',
      bankAcctType: 2,
      province: '330000',
      city: '330100',
      bankName: '招商银行',
      bankCode: '308330100001',
      clearingCode: '308330100000',
      cardNo: '6225880066668888',
      cardName: person,
      legalMp: '13800000002',
    },
    attachFile: {
      legalPersonidPositivePic: picture('身份证人像面'),
      legalPersonidOppositePic: picture('身份证国徽面'),
      licensePic: picture(merchantName),
      checkStandImg: `${OUTSIDE}/static/store/${merchantId}.png`,
      merchantPhoto: `${OUTSIDE}/static/store/${merchantId}_2.png`,
      shopInner: `${OUTSIDE}/static/store/${merchantId}_3.png`,
      bankPic: picture('银行卡'),
      networkXy: picture('开户许可协议'),
    },
    bizContent: { mcc: JSON.stringify(['1000', '1001']) },
  }
  return { settlementId, merchantId, settleStatus, errorMsg, params: JSON.stringify(entry) }
}

/**
 * Kept as text, because eighteen digits are more than a number can hold exactly.
 */
const zhou = '330106198511230016'
export const payChannels = table<KeptEntry>('payChannels', () => [
  channel(8002, 12, 1, ['青屿茶事', '杭州青屿茶业有限公司', '周启明', zhou]),
  channel(8004, 15, 0, ['半夏养生', '杭州半夏健康管理有限公司', '夏望舒', '330102198803040028']),
  channel(
    8003,
    13,
    2,
    ['禾木包装', '东莞禾木包装制造有限公司', '沈知行', '330106198505120014'],
    '收银台照片不清晰，请重新拍摄',
  ),
])

/** Who wants his receipts shared out as they come in. */
export const splitApplications = table<SplitApplication>('splitApplications')
