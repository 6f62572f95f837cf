/*
 * Puts points into words and pictures: where a record came from, what a rule grants, and which
 * step a task allows next. Codes are looked up in tables as text, with a fallback for those that
 * have no entry.
 */
import type { PointsRecord, PointsRuleRow, PointsTask } from '@/records/points'
import { isOn, same } from '../loose'

const pictures: Record<string, string> = {
  1: 'integralSign',
  2: 'integralOrder',
  21: 'integralOrder',
  4: 'integralDetailed_yhq',
  20: 'integralDetailed_yhq',
}

/** The picture that says where points came from. */
export const pictureOf = ({ source }: PointsRecord): string =>
  pictures[String(source)] ?? 'extension'

/** What a rule is called, and what it says in a sentence. */
export function ruleText(rule: PointsRuleRow, levelName = ''): [name: string, sentence: string] {
  const {
    firstGiveIntegral: first = 0,
    fixedGiveIntegral: fixed = 0,
    superpositionIntegral: more = 0,
    maxFrequency: times = 0,
    proportionGiftsOrders: share = 0,
  } = rule
  const each = `首次赠送${first}积分，后续每次赠送${fixed}积分`
  const growing = `首次赠送${first}积分，连续叠加赠送${more}积分，最多叠加${times}次`
  // Only sign-in and the two referral rules depend on `giveMode`; type 99 uses `each` in either
  // mode.
  const repeated = same(rule.giveMode, 1) ? each : growing
  const texts: Record<string, [string, string]> = {
    1: ['签到送积分', repeated],
    2: ['下单送积分', `首单赠送${first}积分，下单消费1元赠送${share}积分`],
    3: ['现金兑换积分', `首次赠送${first}积分，现金兑换积分比例${share}`],
    4: ['积分兑换商品', ''],
    7: ['推荐会员', repeated],
    8: ['推荐分销商', repeated],
    99: ['其它', each],
    127: ['会员等级', `成为${levelName}等级的会员，赠送${fixed}积分`],
  }
  return texts[String(rule.type)] ?? ['', '']
}

/** What a customer can do about a task next. */
export function taskStep(task: PointsTask): 'take' | 'done' | 'go' | 'claim' {
  if (!isOn(task.isGet)) return 'take'
  if (isOn(task.isCompletion)) return 'done'
  // With `bindType` on, 2 of 3 completions give 'go' and 3 of 3 'claim'; with it off the counts
  // are ignored.
  return isOn(task.bindType) && !same(task.completionCount, task.taskCount) ? 'go' : 'claim'
}
