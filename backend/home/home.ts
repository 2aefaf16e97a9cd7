import type { Profile } from '../../src/core/server/feeds'
import { balanceOf } from '../wallet/balances'
import { cities } from '../company/company'
import { canSign, coinsOf } from '../loyalty/coins'
import { couponsOf } from '../loyalty/coupons'
import { callerOf, people } from '../company/people'
import { standingOf } from '../loyalty/points'
import { couponsLeft } from '../loyalty/product-coupons'
import { detailsOf } from '../account/profile'
import { finishedCount } from '../delivery/jobs'
import type { Area } from '../world'

// What the home page and the personal centre show of the signed-in user.

export const main: Area = server => {
  const fields = ['userId', 'identityType']

  server.route('/app/user/homepage', { fields }, (call): Profile => {
    const { user, account } = callerOf(call)
    const guide = people(call.world).find(one => one.user.userId === user.salesConsultId)?.user
    return {
      name: user.name,
      number: account ?? `HY${user.userId}`,
      mobile: user.mobile,
      picUrl: detailsOf(call.world, user).picUrl,
      cityId: user.cityId,
      cityName: cities.find(({ id }) => id === user.cityId)?.name,
      guideName: guide?.name,
      guideMobile: guide?.mobile,
      canSign: canSign(call.world, call.session),
      ...standingOf(call.world, callerOf(call)),
      sendQty: user.type === 1 ? finishedCount(call.world) : 0,
      balance: balanceOf(call.world, user.type === 2 ? `firm ${user.storeId ?? 0}` : `member ${user.userId}`),
      cashCouponQty: couponsOf(call.world, call.session).length,
      productCouponQty: couponsLeft(call.world, call.session),
      lb: coinsOf(call.world, call.session),
    }
  })

  server.route('/app/employee/store/rankClassification', { fields }, () => [
    { rankName: '成都/重庆/西安钻石会员', rankCode: 'ZZZZZ', rankUrl: '' },
    { rankName: '专供A级', rankCode: 'A', rankUrl: '' },
  ])
}
