/*
 * Presents the payment channels of two acquirers in one shape, so that a store reads them alike.
 * Each acquirer has its own mapper, which fills the shared fields from the record that it keeps;
 * the list joins both, leaves only the channels of the stores asked for and puts those in state 1
 * first. Both mappers share the card mask and the rate. One more helper goes the other way and
 * words a Huifu settlement as a Lakala one.
 */
import type { LakalaEntry } from '@/records/lakala'
import type { PayChannel } from '@/records/payChannel'
import { readJson } from '@/rules/loose'
import { bank } from '@/rules/bankArea'
import type { Platform } from '../../platform'
import { CHANNEL_FEE } from './account'
import { huifuApplications, outcomeOf, type HuifuApplication } from '../../tables/store/huifu'
import { payChannels, type KeptEntry } from '../../tables/store/payChannels'

export const HUIFU = 5
export const LAKALA = 8

/** A channel as its store reads it, whichever acquirer runs it. */
export interface Channel extends PayChannel {
  settlementId: number
  merchantId: number
  accountStatus: number
}

/**
 * Needs a run of at least nine digits and nothing else: 6222021234567890 becomes 6222 **** ****
 * 7890. Text of another form comes back as it is, and a missing card stays undefined.
 */
const masked = (card?: string) => card?.replace(/^(\d{4})\d+(\d{4})$/, '$1 **** **** $2')
/**
 * As a percentage: a fee of 0.006 reads as 0.6. A channel in another state than 1 has no rate to
 * show.
 */
const rateOf = (state: number) => (state === 1 ? CHANNEL_FEE * 100 : undefined)

function atLakala(channel: KeptEntry): Channel {
  const { settlementId, merchantId, settleStatus, errorMsg, params } = channel
  // Nearly all details sit in `params` as JSON text. The default for `settlement` lets an entry
  // without one give undefined fields instead of throwing below.
  const { name, phone, settlement = {} } = readJson<Partial<LakalaEntry>>(params, {})
  return {
    settlementId,
    merchantId,
    channelType: LAKALA,
    accountStatus: settleStatus,
    errorMsg,
    brief: '拉卡拉支付',
    entryMerType: settlement.haveLicenseNo,
    merShortName: name,
    merName: settlement.merchantName,
    licenseCode: settlement.socialCreditCode,
    bankAcctType: settlement.bankAcctType,
    cardIdMask: masked(settlement.cardNo),
    bankName: settlement.bankName,
    cardName: settlement.cardName,
    contPhone: phone,
    payScene: ['wx_lite', 'wx_scan'],
    serviceRate: rateOf(settleStatus),
  }
}

function atHuifu(application: HuifuApplication): Channel {
  const { settlementId, merchantId, merchantResident, merchantSettlement } = application
  // State and reason are worked out by `outcomeOf`, where the Lakala mapper reads them straight
  // from its row.
  const { state, reason } = outcomeOf(application)
  const { entryMerType, merShortName, merName, licenseCode, contPhone } = merchantSettlement
  const { bankAcctType, cardIdMask, bankCode, cardName } = merchantSettlement
  return {
    settlementId,
    merchantId,
    channelType: HUIFU,
    accountStatus: state,
    errorMsg: reason,
    brief: '汇付支付',
    entryMerType,
    merShortName,
    merName,
    licenseCode,
    bankAcctType,
    cardIdMask: masked(cardIdMask),
    bankCode,
    cardName,
    contPhone,
    payScene: Object.keys(readJson<object>(merchantResident.addValueList, {})),
    serviceRate: rateOf(state),
  }
}

/** The channels of these stores; those that have passed come first. */
export const channelsOf = ({ rows }: Pick<Platform, 'rows'>, storeIds: number[]): Channel[] =>
  [...rows(payChannels).map(atLakala), ...rows(huifuApplications).map(atHuifu)]
    .filter(({ merchantId }) => storeIds.includes(merchantId))
    .toSorted((a, b) => Number(b.accountStatus === 1) - Number(a.accountStatus === 1))

/** Who is behind a Huifu channel and where his money goes, in the words of the other acquirer. */
export function cardAtHuifu({ merchantSettlement }: HuifuApplication): LakalaEntry['settlement'] {
  // Huifu keeps a bank's code where Lakala has its name, so the name is looked up; an unknown code
  // leaves it undefined.
  const { legalName, legalIdno, bankCode, cardIdMask, legalMp } = merchantSettlement
  return {
    legalCertName: legalName,
    legalCertId: legalIdno,
    bankName: bank().find(({ code }) => code === bankCode)?.name,
    cardNo: cardIdMask,
    legalMp,
  }
}
