import { pictureOf } from './drawings'
import { refuse, type Area } from './world'

// The survey in which owners and designers rate an art-paint order.

export const main: Area = server =>
  server.route('/qdr/applets/get/code', { fields: ['orderNum'] }, ({ fields: { orderNum } }) =>
    orderNum ? pictureOf('card', '333333', '小程序码') : refuse('订单号不能为空'),
  )
