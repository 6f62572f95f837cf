/*
 * Takes a user's application for a station and lets the platform's role accept or turn it down.
 * Until it is accepted, the future store lives in `planned` on the station row; `openStore` then
 * receives it and `planned` is emptied. The station and its store go by the same id, which is how
 * a later save finds the right record.
 */
import { same } from '@/rules/loose'
import { mobile, readFields, text } from '../../fields'
import { tellStoreName } from '../../people'
import { area } from '../../platform'
import { refuse } from '../../table'
import { openStore } from '../../steps/store/entry'
import { ownStation, stations } from '../../tables/store/stations'
import { stores, type KeptStore } from '../../tables/store/stores'

/** Somebody applies with a station of his own. */
export default area(({ post, platform }) => {
  // 0 tells the app that this user has no station yet.
  post('/api/merchant/isMerchant', (call) => ownStation(call)?.id ?? 0)

  post('/api/merchant/save', (call) => {
    const { rows, user, data, newId } = call
    const sent = readFields(call, {
      logo: text('请上传驿站LOGO'),
      title: text('驿站名称不能为空', 60),
      businessTime: text('营业开始时间不能为空', 20),
      erpCode: text('会员编号不能为空', 30),
      phone: mobile('请输入正确的手机号码'),
      address: text(),
    })
    const station = ownStation(call)
    // An id that is sent must be that of the caller's own station. Without one, the save still
    // goes to the station he already has.
    if (data.id && !same(station?.id, data.id)) refuse('该驿站不存在')
    const id = station?.id ?? newId()
    // Codes must be unique among open stores and those still planned. The record with this id is
    // left out, so saving again with an unchanged code passes.
    const others = [...rows(stores), ...rows(stations).flatMap(({ planned }) => planned ?? [])]
    if (others.some((store) => store.id !== id && store.erpCode === sent.erpCode))
      refuse('该会员编号已被使用')
    // A coordinate that is missing, 0 or not a number becomes undefined, and `Object.assign` below
    // writes that over an earlier position as well.
    const fields = {
      ...sent,
      lat: Number(data.lat) || undefined,
      lng: Number(data.lng) || undefined,
    }
    // The open store comes first; the plan is edited only while no store has this id.
    const store = rows(stores).find((one) => one.id === id) ?? station?.planned
    if (store) tellStoreName(call, Object.assign(store, fields))
    else {
      const planned: KeptStore = { id, isDefault: 0, isBusiness: 1, isGoods: 1, type: 1, ...fields }
      rows(stations).push({ id, uid: user.id, planned, state: 0 })
    }
    return id
  })

  platform.roles.push({
    title: '平台：审核驿站商户',
    // A station waits here only once its `account` is filled in; either answer moves `state` away
    // from 0 and so takes the row off the list.
    rows: ({ rows }) =>
      rows(stations)
        .filter(({ state, account }) => state === 0 && account)
        .map((station) => ({
          text: `${station.account!.merchantName}的驿站`,
          steps: {
            通过: () => {
              // The plan is read before the row is changed, because `planned` is cleared below.
              const { planned, uid } = station
              if (planned) openStore(platform, planned, uid)
              Object.assign(station, { state: 1, planned: undefined })
            },
            // The plan stays on the row, so its code remains taken and the applicant can still
            // edit it.
            不通过: () =>
              void Object.assign(station, { state: 2, errMsg: '银行卡与法人姓名不一致' }),
          },
        })),
  })
})
