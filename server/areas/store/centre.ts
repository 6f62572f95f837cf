/*
 * Lets a store's people see its figures and edit what it tells its customers. Each edit finds the
 * store through `storeOf`, reads and checks its whole section, and only then assigns to the kept
 * row, so a refused input leaves the store as it was. `profileOf` is the way back: it gathers the
 * kept fields into the sections that the edits take. A chore beside the routes stamps orders that
 * are over.
 */
import { isOn, readJson, same } from '@/rules/loose'
import { yuan } from '@/rules/money'
import { daysOf, during, type Days } from '@/rules/periods'
import { oneOf, readFields, readRecord, text } from '../../fields'
import { tellStoreName } from '../../people'
import { area, dateText, type Call } from '../../platform'
import { refuse } from '../../table'
import { askedStores } from '../../tables/member/staff'
import { storeOfProduct } from '../../steps/product/business'
import { products } from '../../tables/product/products'
import { contracts } from '../../tables/store/contracts'
import { occupations } from '../../tables/store/occupations'
import { figuresOf, pointsOf, receiptsOf } from '../../steps/store/receipts'
import { returnAddresses } from '../../tables/store/returnAddresses'
import { contractRecord, keeps, templateOf } from '../../steps/store/signing'
import { orders } from '../../tables/order/orders'
import { isOver } from '../../tables/order/orderState'
import { fullAddress, stores, streetOf, type KeptStore } from '../../tables/store/stores'

/** The store that a call means; the first of the caller's where it names none. */
function storeOf(call: Call, named: unknown = call.data.merchantId): KeptStore {
  // With no store in charge the id is undefined, the search finds nothing, and the call ends in
  // the same refusal as for an unknown store.
  const id = askedStores(call, named)[0]
  return call.rows(stores).find((store) => store.id === id) ?? refuse('您没有管理的门店')
}

/** What a store's own people change as it stands; a new field has its place here and in `StoreProfile`. */
const facts = {
  logo: text(),
  title: text('请填写商户名称', 60),
  phone: text('请填写联系方式', 30),
  weChat: text('', 60),
  erpCode: text('', 30),
  businessTime: text('请选择营业时间', 20),
  isBusiness: oneOf([0, 1], '请选择营业状态'),
  label: text(),
}
/**
 * Goes by the keys of `facts`, so what the edit reads and what the profile shows cannot drift
 * apart.
 */
const factsOf = (store: KeptStore) =>
  Object.fromEntries(Object.keys(facts).map((name) => [name, store[name as keyof typeof facts]]))

/** What a store tells about itself, as its own people edit it. */
function profileOf(call: Call, store: KeptStore) {
  const { id } = store
  // The return address lives in a table of its own, with the store's id as its key, and may be
  // absent.
  const back = call.rows(returnAddresses).find(({ merchantId }) => merchantId === id)
  const { address = '', lat, lng } = store
  // The short address is sent empty when it equals the full one, because the edit stores the full
  // address there if none is typed; otherwise it would come back as if somebody had entered it.
  // `deliver` is filled once there is a return address or a distance.
  return {
    id,
    ...factsOf(store),
    abbr: store.titleBrief,
    address: {
      ...store.area,
      abbr: store.addressBrief === store.address ? '' : store.addressBrief,
      address: streetOf(store.area?.areaDetail, address),
      location: { lat, lng },
    },
    brief: { brief: store.briefIntroduction, text: store.editorContent },
    album: {
      diagram: store.album?.diagram ?? [],
      environment: readJson<string[]>(store.environment, []),
      promotionalVideo: store.album?.promotionalVideo,
    },
    deliver: (back || store.distance) && {
      isDistance: store.isDistance,
      distance: store.distance,
      isGoods: store.isGoods,
      contactName: back?.contactName,
      contactTel: back?.contactPhone,
      returnAddress: back?.address,
    },
  }
}

const record = (value: unknown) => readJson<Record<string, unknown>>(value, {})
/**
 * Drops whatever is not a web address before it cuts the list, so unusable entries take no places:
 * of seven entries with three unusable, a limit of 5 keeps four.
 */
const pictures = (value: unknown, most: number) =>
  readJson<unknown[]>(value, [])
    .filter((one): one is string => typeof one === 'string' && /^https?:\/\//.test(one))
    .slice(0, most)

/** A store's day, and what it tells its customers about itself. */
export default area(({ get, post, platform }) => {
  // The test for an empty `overTime` keeps the first stamp from being overwritten by later runs.
  // The stamp is the time of the run that notices, not of the event that ended the order.
  platform.chores.push(({ rows, now }) => {
    for (const order of rows(orders))
      if (!order.overTime && isOver(order, platform)) order.overTime = dateText(now())
  })

  get('/manage/v3/morvane/merchant/center', (call) => {
    const store = storeOf(call)
    const { id, organizationType, title, logo, erpCode } = store
    const productNum = call
      .rows(products)
      .filter((product) => isOn(product.state) && storeOfProduct(call, product) === id).length
    return { id, organizationType, title, logo, erpCode, productNum }
  })

  /** Whether a factory has brought other merchants in. */
  get('/manage/v3/morvane/service/provider/isProvider', (call) => {
    // The test of `erpCode` matters: without it, a factory with no code would match any occupation
    // that has no parent code either.
    const { organizationType, erpCode } = storeOf(call)
    return (
      same(organizationType, 5) &&
      call.rows(occupations).some(({ parentCode }) => !!erpCode && parentCode === erpCode)
    )
  })

  /** This month. */
  get('/manage/v3/morvane/merchant/report', (call) => {
    const month = daysOf('month', call.now)
    const figures = figuresOf(receiptsOf(call, [storeOf(call).id]), during(...month))
    const { turnover, actualCollection, refund, validOrder, refundOrder } = figures
    return {
      turnover: yuan(turnover),
      validOrder,
      actualCollection: yuan(actualCollection),
      refundOrder,
      refund: yuan(refund),
    }
  })

  get('/manage/v3/morvane/merchant/salesKit', (call) => {
    const today = platform.today()
    // The period ends today. `start` is cut to its first ten characters, the day without the time,
    // and an empty one means today alone.
    const period: Days = [call.text('start').slice(0, 10) || today, today]
    const receipts = receiptsOf(call, [storeOf(call).id])
    const { receipts: num, turnover } = figuresOf(receipts, during(...period))
    // Each point brings its own test `holds` in the place where the total has `during`, so
    // `figuresOf` counts both from the same receipts.
    const points = pointsOf(period).map(({ dateTime: label, holds }) => {
      const { receipts: num, turnover: money } = figuresOf(receipts, holds)
      return { label, num, money }
    })
    return {
      num,
      amount: yuan(turnover),
      amountList: points.map(({ label, money }) => ({ label, value: yuan(money) })),
      numList: points.map(({ label, num: value }) => ({ label, value })),
    }
  })

  /** A store's contract, if one has been drawn up. */
  get('/api/v3/morvane/contract/get', (call) => {
    const { data, user, number } = call
    // 1001 is the code for a store; besides it, the user must be one who may act for the store
    // named.
    if (!same(data.bindType, 1001) || !keeps(call, user, data.bindId))
      refuse('您没有管理该商家的权限')
    const template = templateOf(call.text('code')).id
    const found = call
      .rows(contracts)
      .find((each) => each.template === template && each.merchantId === number('bindId'))
    return found && contractRecord(found)
  })

  get('/manage/v3/morvane/merchant/info', (call) => profileOf(call, storeOf(call)))

  post('/manage/v3/morvane/merchant', (call) => {
    // `||` lets an empty `id` give way to `merchantId`.
    const store = storeOf(call, call.data.id || call.data.merchantId)
    // `abbr` is taken out because the row keeps it as `titleBrief`; the other fields have the same
    // names there and can be assigned as they are.
    const { abbr, ...fields } = readFields(call, { ...facts, abbr: text('', 30) })
    const typed = record(call.data.address)
    const { location, ...address } = {
      ...readRecord(typed, {
        address: text('请填写注册详细地址'),
        abbr: text('', 60),
        areaDetail: text(),
        province: text(),
        city: text(),
        district: text(),
      }),
      location: record(typed.location),
    }
    const { rows } = call
    // The store itself is left out of the comparison, so saving an unchanged number is not
    // refused. An empty number may occur in many stores.
    if (fields.erpCode && rows(stores).some((o) => o !== store && o.erpCode === fields.erpCode))
      refuse('该门店编号已被使用')
    const { areaDetail, province, city, district } = address
    Object.assign(store, fields, {
      titleBrief: abbr,
      area: areaDetail ? { areaDetail, province, city, district } : undefined,
    })
    // Comes after the assignment, so the store handed over already carries the new title.
    tellStoreName(call, store)
    store.address = fullAddress(areaDetail, address.address)
    store.addressBrief = address.abbr || store.address
    const [lat, lng] = [Number(location.lat), Number(location.lng)]
    // A missing or unreadable coordinate gives NaN, and the old pair then stays; 0 is treated the
    // same way.
    if (lat && lng) Object.assign(store, { lat, lng })
  })

  post('/manage/v3/morvane/merchant/album', (call) => {
    const store = storeOf(call, call.data.id)
    const album = record(call.data.album)
    const diagram = pictures(album.diagram, 5)
    const environment = pictures(album.environment, 10)
    // Checked after the filter, so a list of nothing but unusable addresses is refused like an
    // empty one.
    if (!diagram.length || !environment.length) refuse('请上传品牌形象图或环境设施图')
    const promotionalVideo = text()(album.promotionalVideo) || undefined
    // The first brand picture doubles as `mainGraph`. The environment pictures are kept as JSON
    // text, which `profileOf` parses again.
    Object.assign(store, {
      diagram,
      mainGraph: diagram[0],
      album: { diagram, promotionalVideo },
      environment: JSON.stringify(environment),
    })
  })

  post('/manage/v3/morvane/merchant/brief', (call) => {
    const store = storeOf(call, call.data.id)
    const read = readRecord(record(call.data.brief), {
      brief: text('请填写品牌简介或补充详情', 5000),
      text: text('请填写品牌简介或补充详情', 200_000),
    })
    Object.assign(store, { briefIntroduction: read.brief, editorContent: read.text })
  })

  post('/manage/v3/morvane/merchant/deliver', (call) => {
    const store = storeOf(call, call.data.id)
    const sent = record(call.data.deliver)
    const { isDistance, distance, contactName, contactTel, returnAddress } = readRecord(sent, {
      isDistance: oneOf([0, 1], '请选择发货模式'),
      distance: text('', 10),
      contactName: text('请填写收件人', 60),
      contactTel: text('请填写联系电话', 30),
      returnAddress: text('请填写退货详细地址'),
    })
    // The distance is text. '0' passes, 'abc' gives NaN and fails, and '' would count as 0, so the
    // second test has to catch it. Nothing is checked while `isDistance` is 0.
    if (isDistance && !(Number(distance) >= 0 && distance)) refuse('请填写限制发货距离')
    Object.assign(store, { isDistance, distance })
    // A call that does not send `isGoods` leaves the kept value alone.
    if (sent.isGoods != null) store.isGoods = isOn(sent.isGoods as number) ? 1 : 0
    const all = call.rows(returnAddresses)
    const known = all.find(({ merchantId }) => merchantId === store.id)
    const place = { address: returnAddress, contactName, contactPhone: contactTel }
    // Changing the known row in place keeps a single return address for each store.
    if (known) Object.assign(known, place)
    else all.push({ merchantId: store.id, ...place })
  })
})
