/*
 * Seeds a settings table of type and value pairs: first the parameters that the setups bring, one
 * row per key, then the fixed switches and texts. A setup without parameters adds no rows. Nothing
 * here merges rows of the same type, so a key that a setup shares with a fixed entry gives two
 * rows, the setup's standing first.
 */
import { setups } from '../setups'
import { table } from '../table'

/**
 * Lines go into the markup as they are, unescaped; that is how a heading can bring its own bold
 * tags.
 */
const paragraphs = (...lines: string[]) => lines.map((line) => `<p>${line}</p>`).join('')

/** Texts and switches that the platform hands out one by one. */
export const parameters = table<{ type: string; value: unknown }>(
  'parameters',
  () => [
    ...setups.flatMap(({ parameters }) =>
      Object.entries(parameters ?? {}).map(([type, value]) => ({ type, value })),
    ),
    { type: 'Open_Points_Mall', value: 1 },
    { type: 'shop_config', value: { deliverWay: [1, 2, 3] } },
    {
      type: 'refund_explain_desc',
      value: paragraphs(
        '退款审核通过后，款项按原支付方式退回，一般三个工作日内到账。',
        '退货请保持商品与包装完好，并保留寄回的快递单号。',
      ),
    },
    {
      type: 'APPOINTMENT_NOTICE',
      value: paragraphs(
        '请在预约时间前十分钟到店，迟到可能影响服务时长。',
        '需要改期或取消，请至少提前两小时在订单中操作。',
      ),
    },
    {
      type: 'PROTOCOL',
      value: paragraphs(
        '<strong>一、服务内容</strong>',
        'Morvane云平台为企业与其客户提供商城、智能包装定制、预约与社区等服务。',
        '<strong>二、账号</strong>',
        '首次以手机号验证登录即注册账号。请妥善保管手机与验证码，账号内的操作视为本人所为。',
        '<strong>三、交易</strong>',
        '商品由所选门店供货与发货；价格、库存与配送方式以提交订单时页面所示为准。',
        '<strong>四、协议变更</strong>',
        '协议调整后会在此公布，继续使用即表示同意。',
      ),
    },
    {
      type: 'PRIVACY_AGREEMENT',
      value: paragraphs(
        '<strong>我们收集什么</strong>',
        '登录所需的手机号，下单所需的收货信息，以及您主动填写的资料。',
        '<strong>我们如何使用</strong>',
        '仅用于完成您所请求的服务，并在您同意后改进体验；不会向无关的第三方出售。',
        '<strong>您的权利</strong>',
        '您可随时在“我的”中查看、更正资料，或注销账号，注销后资料会被删除。',
      ),
    },
  ],
  { settings: true },
)
