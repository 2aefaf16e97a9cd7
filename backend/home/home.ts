/*
 * Puts together the signed-in user's data for the home page from the areas that own them: people,
 * balances, coins, coupons, points and jobs. Nothing is stored here; each request reads the
 * current values. A second route returns a fixed list of ranks.
 */
import type { Profile } from '../../src/core/server/feeds'
import { balanceOf } from '../wallet/balances'
import { cities } from '../company/company'
import { canSignInToday, coinBalance } from '../loyalty/coins'
import { unusedCoupons } from '../loyalty/coupons'
import { callerOf, people } from '../company/people'
import { userStanding } from '../loyalty/points'
import { couponUnitsLeft } from '../loyalty/product-coupons'
import { profileDetails } from '../account/profile'
import { finishedJobCount } from '../delivery/jobs'
import type { Area } from '../world'

// The signed-in user's data for the home page and the personal centre.

export const main: Area = server => {
  const fields = ['userId', 'identityType']

  server.route('/app/user/homepage', { fields }, (call): Profile => {
    const { user, account } = callerOf(call)
    // A user without a consultant gets no guide; both guide fields are then undefined and drop out
    // of the JSON.
    const guide = people(call.world).find(one => one.user.userId === user.salesConsultId)?.user
    // The user's type selects some values. Type 2 sees the balance of the firm, which users with
    // the same `storeId` share; others see their own. Only type 1 gets a count of finished jobs.
    // Without an account, user 12 has the number HY12.
    return {
      name: user.name,
      number: account ?? `HY${user.userId}`,
      mobile: user.mobile,
      picUrl: profileDetails(call.world, user).picUrl,
      cityId: user.cityId,
      cityName: cities.find(({ id }) => id === user.cityId)?.name,
      guideName: guide?.name,
      guideMobile: guide?.mobile,
      canSign: canSignInToday(call.world, call.session),
      ...userStanding(call.world, callerOf(call)),
      sendQty: user.type === 1 ? finishedJobCount(call.world) : 0,
      balance: balanceOf(call.world, user.type === 2 ? `firm ${user.storeId ?? 0}` : `member ${user.userId}`),
      cashCouponQty: unusedCoupons(call.world, call.session).length,
      productCouponQty: couponUnitsLeft(call.world, call.session),
      lb: coinBalance(call.world, call.session),
    }
  })

  server.route('/app/employee/store/rankClassification', { fields }, () => [
    { rankName: '成都/重庆/西安钻石会员', rankCode: 'ZZZZZ', rankUrl: '' },
    { rankName: '专供A级', rankCode: 'A', rankUrl: '' },
  ])
}
