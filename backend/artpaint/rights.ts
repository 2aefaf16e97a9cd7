/*
 * Derives from a user's position, seller type, company and store role which art-paint product
 * lines and actions the app offers, and serves this as one flat object of flags.
 */
import type { ArtRights } from '../../src/core/server/feeds'
import { isWestvale } from '../company/company'
import { artLines, intentDeposit, lineTraits } from '../company/effects'
import { isStoreStaff } from '../cart/material-list'
import { callerOf } from '../company/people'
import type { Area, Call } from '../world'

// What a user may see and do in the art-paint business.

export function artRightsOf(call: Call): ArtRights & Record<'isChangePrice-MV', number> {
  const { user } = callerOf(call)
  const isDispatcher = user.positionType === 'JFZX_DDY'
  const isOperations = user.sellerType === 'OPERATION_MANAGER'
  const isStoreManager = user.sellerType === 'MANAGER'
  // Names the sellers whose product lines this user must not sell. Lines with any other `soldBy`
  // value remain, so the test excludes rather than selects.
  const soldByOthers = isWestvale(user.number) ? 'others' : 'westvale'
  const own = artLines.filter(line => lineTraits[line].soldBy !== soldByOthers)
  // This is false for people who aren't store staff, and spreading false below adds no properties.
  const sells = isStoreStaff(call.session) && {
    ...Object.fromEntries(own.map(line => [line, line])),
    'XIAOGUO-DJ': String(intentDeposit.id),
  }
  return {
    companyFlag: isDispatcher || isOperations || isStoreManager ? 'MV,QDR,SN' : '',
    showAppData: isOperations,
    showJmsData: isOperations || isStoreManager,
    unpaidinfo: user.positionType === 'CWJL',
    ...Object.fromEntries([...artLines, 'ALL'].map(line => [`dispatch_${line}`, isDispatcher])),
    'isChangePrice-MV': sells ? 3 : 0,
    ...sells,
  }
}

export const main: Area = server =>
  server.route(
    '/app/artLacquer/getFwPayProportionConfigure',
    { fields: ['userId', 'identityType'] },
    artRightsOf,
  )
