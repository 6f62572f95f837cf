import { same } from '@/rules/loose'
import { people, peopleToTry } from '../people'
import { area } from '../platform'
import { refuse } from '../table'
import { banners } from '../tables/banners'
import { configuration } from '../tables/config'
import { articles } from '../tables/course/articles'
import { choiceOf } from '../lines'

/** Texts kept on a category itself, by its code. */
const guides: Record<string, string> = {
  jjzn: `<p>进件只需四步，一般三个工作日内完成审核：</p>
    <ol><li>准备营业执照、法人身份证和结算银行卡的清晰照片。</li>
    <li>填写商户信息，名称须与营业执照一致。</li>
    <li>核对结算账户，对公账户请填写开户支行。</li>
    <li>提交后留意短信，资料有误会说明原因，修改后可再次提交。</li></ol>
    <p>照片请在光线充足处拍摄，四角完整、文字可读。</p>`,
  jyzn: `<h3>就诊前</h3>
    <p>请携带本人身份证件与既往病历。初诊请提前十五分钟到店，前台会协助建档。</p>
    <h3>就诊当天</h3>
    <ol><li>在前台报姓名或就诊序号，确认到店。</li>
    <li>在候诊区等候叫号，过号请联系前台重新安排。</li>
    <li>就诊后按医嘱取药或预约下一次治疗。</li></ol>
    <h3>取消与退号</h3>
    <p>请在“我的挂号”中办理，各院区的截止时间见预约须知。</p>`,
  zylc: `<h3>四步抓好一副药</h3>
    <ol><li>拍下医生开具的处方，上传并选择收货地址。</li>
    <li>医生或药师审核处方，并根据药材报价。</li>
    <li>查看报价，确认后付款。</li>
    <li>门店抓药，需要时代煎，再送到您手上。</li></ol>
    <p>处方须有医生签名，并在有效期内。</p>`,
}

export default area(({ get }) => {
  get('/api/config', ({ rows }) => ({
    ...rows(configuration)[0],
    demo_people: JSON.stringify(peopleToTry(rows(people))),
  }))

  get('/api/banner', ({ rows, data }) =>
    rows(banners).filter((banner) =>
      data.groupId ? same(banner.groupId, data.groupId) : banner.code === data.code,
    ),
  )

  get('/api/content/list', ({ rows, page, data }) => {
    const found = rows(articles).filter(({ code, hidden }) =>
      data.code ? code === data.code : !hidden,
    )
    const newestFirst = found.toSorted((a, b) => b.createDate.localeCompare(a.createDate))
    return page(newestFirst).map(({ text, ...row }) => row)
  })

  get('/api/content/detail', ({ rows, data }) => {
    return rows(articles).find(({ id }) => same(id, data.id)) ?? refuse('内容不存在或已下架')
  })

  get('/api/category/detail', ({ data }) => choiceOf(guides, data.code) ?? '')
})
