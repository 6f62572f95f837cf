/*
 * Registers a business's own program, and keeps its name, picture, introduction and service
 * categories. Everything hangs on one row per staff id, which the first post of any kind creates.
 * Sending the registration sets status 1 and puts the row before the reviewer, who moves it to 2
 * or, with a message, to 3. The status route derives its three flags from that row.
 */
import { same } from '@/rules/loose'
import { listOf, mobile, readFields, text } from '../../fields'
import { area, type Call } from '../../platform'
import { miniPrograms } from '../../tables/store/miniPrograms'

/** A business has one program of its own on the messaging platform. */
const own = (call: Call) => call.rows(miniPrograms).find(({ uid }) => uid === call.staff.id)

/**
 * Spread into each new row, so rows don't share this object.
 */
const EMPTY = {
  name: '',
  codeType: '',
  code: '',
  legalPersonaWechat: '',
  legalPersonaName: '',
  componentPhone: '',
  status: '' as const,
  errMsg: '',
}
/** What is told about a program that was made elsewhere has a place too. */
function ownOrNew(call: Call) {
  const all = call.rows(miniPrograms)
  if (!own(call)) all.push({ id: call.newId(), uid: call.staff.id, ...EMPTY })
  // The row was found or has just been pushed, so the second look can't miss.
  return own(call)!
}

export default area(({ get, post, platform }) => {
  get('/manage/v3/developers/info', (call) => own(call) ?? null)

  post('/manage/v3/developers/open', (call) => {
    const sent = readFields(call, {
      name: text('企业名不能为空'),
      codeType: text('选择企业代码类型'),
      code: text('企业代码不能为空'),
      legalPersonaWechat: text('法人微信号不能为空'),
      legalPersonaName: text('法人姓名不能为空'),
      componentPhone: mobile('请输入正确的联系电话'),
    })
    // Sending again after a refusal returns the row to status 1 and wipes the message, which
    // brings it back to the reviewer. The fields are read first, so a refused form creates no row.
    Object.assign(ownOrNew(call), sent, { status: 1, errMsg: '' })
    return { status: 1 }
  })

  /** How far it has come; 0 is not done. */
  get('/manage/v3/developers/getInfoStatus', (call) => {
    // Without a row all three flags are 0.
    const { status, info, categoryList } = own(call) ?? {}
    return {
      registerStatus: status === 2 ? 1 : 0,
      nameStatus: info ? 1 : 0,
      categoryStatus: categoryList ? 1 : 0,
    }
  })

  post('/manage/v3/developers/settingOpenInfo', (call) => {
    const info = readFields(call, {
      nick_name: text('请输入小程序名称'),
      avatar: text('请上传小程序头像'),
      signature: text('请输入小程序介绍内容', 2000),
    })
    ownOrNew(call).info = info
  })

  get('/manage/v3/developers/getCategoryList', (call) => {
    void call.staff
    const kinds = {
      商业服务: ['公关推广', '会展服务'],
      食品饮料: ['食品销售', '茶饮'],
      医疗: ['健康咨询'],
    }
    // Ids come from the positions: the second group is 11 and its children are 110 and 111.
    // Reordering kinds would therefore change the ids, and also which group has sensitive_type 0,
    // namely the first.
    return Object.entries(kinds).map(([name, children], index) => ({
      id: 10 + index,
      name,
      childrenData: children.map((child, place) => ({
        id: (10 + index) * 10 + place,
        name: child,
        sensitive_type: index ? 1 : 0,
      })),
    }))
  })
  post('/manage/v3/developers/settingCategory', (call) => {
    const { categoryList } = readFields(call, {
      categoryList: listOf({ first: text(), second: text('请选择服务类目') }, '请选择服务类目'),
    })
    // Replaces the whole earlier list; the registration status in the row stays as it is.
    ownOrNew(call).categoryList = categoryList
    return { status: 1 }
  })

  platform.roles.push({
    title: '审核小程序注册',
    // Either step changes the status away from 1, so a decided program leaves the list.
    rows: ({ rows }) =>
      rows(miniPrograms)
        .filter(({ status }) => same(status, 1))
        .map((program) => ({
          text: `${program.name} 注册小程序`,
          steps: {
            通过: () => void (program.status = 2),
            不通过: () => Object.assign(program, { status: 3, errMsg: '法人信息与营业执照不符' }),
          },
        })),
  })
})
