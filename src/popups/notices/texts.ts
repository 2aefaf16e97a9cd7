/*
 * Holds the texts of the general notices and finds the text for a key. The art paint agreements
 * are asked first, since they depend on the signed-in user, and the table here answers for the
 * remaining keys. Sentences that several notices share are constants, and item numbers are added
 * last, when a list is complete.
 */
import { artPaintAgreementText } from './art-paint-agreements'
import { withItemNumbers, type NoticeText } from './notice-text'

/**
 * Has no punctuation at the end, because one notice continues the sentence with a further
 * condition while the others close it with a full stop.
 */
const callAhead = '配送员送货前会电话确认时间和地点；客户不在现场的，经客户同意后拍照即视为验收'
/**
 * Ends with a semicolon, so another item has to follow it in a list.
 */
const bookedTime = '实际送达日期以仓库预约的配送时间为准；'

/** Returns the delivery times for cities where orders that arrive before this hour are delivered on the same day. */
const sameDayDelivery = (hour: number) => [
  `前一日18:00至当日${hour}:00的订单，当日下午配送；`,
  `当日${hour}:00至18:00的订单，次日上午配送；`,
  '装饰公司客户17:00前下单的，次日配送；',
  bookedTime,
]

/**
 * Used twice: as the second item of `goods4`, and alone in `prices` for readers who shouldn't see
 * the rule about store policies.
 */
const prices = '商品标价和成交价格的最终解释权归Quendry运营公司所有。'

/**
 * Entries may leave out fields, which `findNoticeText` fills in. Numbers come from the position in
 * the list, so inserting an item renumbers those after it: `logistics1` gets four items from
 * `sameDayDelivery` and `callAhead` as number 5.
 */
const texts: Record<string, Partial<NoticeText>> = {
  goods1: {
    title: '一、退换货条件及流程',
    subTitle: '调色、特配及定制产品，非质量问题不予退换；如有质量问题，请按以下流程申请，审核通过后办理：',
    tipsArray: withItemNumbers([
      '电话联系客服，说明商品的问题；',
      '在App内上传问题照片或其他凭证；',
      '接受技术人员上门鉴定：属于质量问题的，鉴定费用由Quendry承担；不属于质量问题的，由用户承担。',
    ]),
  },
  goods2: {
    subTitle: '2、以下情况视为影响二次销售，不可以退换：',
    tipsArray: withItemNumbers([
      '密封包装已打开，或一次性封条、封带已破损（质量问题除外）；',
      '最小独立包装已使用（质量问题除外）。',
    ]),
  },
  goods3: {
    subTitle: '3、其他不予退换货商品',
    tipsArray: withItemNumbers([
      '服务、运费、人工等项目；',
      '非本平台销售的商品（序列号或批号不符）；',
      '超过质保期的商品，详见App内辅材退货政策；',
      '超过外观验收期后，对外观、规格、型号或数量提出异议的商品；',
      '因擅自维修、误用、碰撞、疏忽、滥用、进液、事故、改动或安装不当而损坏的商品，或标签、序列号、防伪标记被撕毁、涂改的商品；',
      '没有发票或保修卡，或发票、保修卡与商品不符、被涂改的商品；',
      '以瑕疵品或临期品销售的商品；',
      '促销商品，非质量问题不单独退货；',
      '法律规定的其他不予退换的情形。',
    ]),
  },
  goods4: {
    tipsArray: [
      '本平台所有协议和政策的最终解释权归Quendry运营公司所有；门店的做法与之不一致的，以公司最新政策为准。',
      prices,
    ],
  },
  prices: { tipsArray: [prices] },
  artPaint: { title: '效果单流程及协议', tipsArray: ['请咨询门店客户经理或下载App查看！'] },
  money: {
    subTitle: '符合退换货规则的商品，请在Quendry平台提交退货申请，审核通过后3至7天内退款：',
    tipsArray: withItemNumbers([
      '退回的商品经确认符合退货条件后，办理退款；',
      '支付宝、微信、银联支付的，按订单实付金额原路退回；',
      '会员预存款支付的，按订单实付金额退回会员预存款；',
      '现金、刷卡支付的，由门店退还现金。',
    ]),
  },
  coupons: {
    tipsArray: withItemNumbers([
      '请在产品券有效期内提货；',
      '产品券自付款之日起六个月内有效；',
      '到期前30天、15天各发送一次短信提醒，到期前7天每天提醒；',
      '到期未使用的产品券，于到期后第二天按实付金额退回会员预存款。',
    ]),
  },
  getMoney: {
    tipsArray: withItemNumbers([
      '客户经理代会员下单的，未付款项仍由会员承担，客户经理有权追讨；',
      '客户经理下单时填写代收金额，订单生成后，平台短信告知会员应付金额；',
      '配送员送货时代收该款项；不能代收的，由配送员发起欠款申请，客户经理审核；',
      '客户经理不同意欠款的，配送员可将商品带回。',
    ]),
  },
  taxRate: {
    tipsArray: withItemNumbers([
      '油漆的税率可默认为0；',
      '税率为必填项；',
      '税率的单位为%；',
      '税率的范围为0%～13%；',
      '税额 =（订单小计 - 运费）× 税率 ÷ 100。',
    ]),
  },
  noSample: {
    title: '无样板说明',
    tipsArray: ['温馨提示：不打样施工，颜色及效果以现场实际的为准！'],
  },
  logistics1: {
    subTitle: '成都及重庆配送原则：',
    tipsArray: withItemNumbers([...sameDayDelivery(12), `${callAhead}。`]),
  },
  logistics2: {
    subTitle: '四川配送原则：',
    tipsArray: withItemNumbers(['前一日的订单，次日配送；', bookedTime, `${callAhead}。`]),
  },
  logistics3: {
    subTitle: '郑州配送原则：',
    tipsArray: withItemNumbers([
      ...sameDayDelivery(14),
      `${callAhead}；20分钟内未收货的，商品将带回，并按空跑收取运费。`,
    ]),
  },
  logistics4: {
    subTitle: '备注：',
    tipsArray: withItemNumbers([
      '遇交通管制、雨雪天气，配送会延迟，配送部将提前与客户另约时间；',
      '商品签收即视为外观完好交付，之后不再受理外观、数量方面的异议；',
      '本政策与Quendry最新通知不一致的，以最新通知为准。',
    ]),
  },
}

/** Returns the text as the signed-in user's company uses it, or an empty one for an unknown key. */
export function findNoticeText(key: string): NoticeText {
  // The order of the spread matters: the empty defaults come first, so the found text overrides
  // them, and spreading undefined for an unknown key leaves them as they are. Callers can
  // therefore read all three fields without checks. The agreement is looked up anew on each call,
  // so a change of user takes effect at once. The outer object is new, but a `tipsArray` from the
  // table is the shared one and must not be changed.
  return { title: '', subTitle: '', tipsArray: [], ...(artPaintAgreementText(key) ?? texts[key]) }
}
