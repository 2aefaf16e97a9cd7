/*
 * Makes up the answers on each request from fixed question lists and the order's own dates, so no
 * survey is stored. The list route finds the orders, turns each into two, one or no surveys by its
 * status, and then drops those dated later than the world's clock. The other route answers an
 * order number with the address of a drawing, and refuses a missing number.
 */
import type { SurveyAnswer as SentAnswer, Rating } from '../../src/artpaint/field/schedule/ratings'
import { artOrders } from '../artpaint/orders'
import type { ArtOrder } from '../artpaint/order'
import { drawingUrl } from '../drawings'
import { refuse, type Area, type Call } from '../world'

// The survey in which owners and designers rate an art-paint order.

type Answer = [whom: 'SELLER' | 'TECHNICIAN', title: string, score: number, directions: string]

const ofSeller: Answer[] = [
  ['SELLER', '您对客户经理的服务是否满意？', 10, '热情,专业'],
  ['SELLER', '您对方案讲解是否满意？', 8, ''],
]
const ofWorkers: Answer[] = [
  ['TECHNICIAN', '您对技师的施工质量是否满意？', 9, '做工细致,效果还原'],
  ['TECHNICIAN', '您对现场整洁是否满意？', 7, '垃圾未清理'],
]

/**
 * The result type makes `createTime` required, so that `listSurveys` can compare it without a
 * check for a missing value.
 */
const survey = (
  mobile: string,
  createTime: number,
  answers: Answer[],
  satisfy?: string,
  notSatisfy?: string,
): Required<Pick<Rating, 'createTime'>> & Rating => ({
  mobile,
  createTime,
  questionnaireDetailList: answers.map(([objectType, title, score, directions]): SentAnswer => ({
    objectType,
    title,
    score,
    directions,
  })),
  satisfy,
  notSatisfy,
})

/**
 * Returns the ratings of an order. When the work is complete, the designer rates the seller. After the acceptance, the
 * owner rates the seller and the workers.
 */
function surveysOf({ status, placedAt, site }: ArtOrder) {
  // Counts in milliseconds: `days(2)` adds 172,800,000 to `placedAt`. An order finished 36 hours
  // after it was placed therefore shows the designer's survey, but not yet the owner's.
  const days = (count: number) => placedAt + count * 24 * 3600_000
  const designers = survey('13800004003', days(1), ofSeller, '响应很快')
  if (status === 'COMPLETED') return [designers]
  if (status !== 'FINISHED') return []
  const owners = survey(site.ownerPhone ?? '', days(2), [...ofSeller, ...ofWorkers], '墙面质感很好', '工期长')
  return [owners, designers]
}

/**
 * Compares `number` with the order's first payment only, not with later ones.
 */
const listSurveys = ({ world, fields }: Call) =>
  artOrders(world)
    .filter(({ payments }) => payments[0]?.orderNumber === fields.number)
    .flatMap(surveysOf)
    .filter(({ createTime }) => createTime <= world.now().getTime())

export const main: Area = server => {
  server.route('/qdr/applets/get/code', { fields: ['orderNum'] }, ({ fields: { orderNum } }) =>
    orderNum ? drawingUrl('card', '333333', '小程序码') : refuse('订单号不能为空'),
  )
  server.route('/qdr/applets/get/satisfactionSurvey', { fields: ['number'] }, listSurveys)
}
