import type { BranchCompany, PriceListChoices, PricedStore } from '../../src/buying/price-lists'
import type { StoreType, User } from '../../src/core/user'
import { refuse, type Area } from '../world'
import { companies, findStore, stores } from './company'
import { callerOf } from './people'

/**
 * Returns whether a store hands out its goods itself: one of the company's own stores does, and all stores of other
 * owners.
 */
const handsOutGoods = (id: number, type: StoreType) => type !== 'ZY' || id === 300

/** Region managers and staff of the whole company see all branches in their city, other users only their own. */
export function visibleBranchCompanies(user: User) {
  const seesCity = user.postType === 'FUNCTIONAL_POSITION' || user.postType === 'MANAGEMENT_POST'
  return companies.filter(({ number, cityId }) =>
    seesCity ? cityId === user.cityId : number === user.number,
  )
}

/** Lists the stores and decoration companies whose price lists the user may see. */
export const main: Area = server =>
  server.route(
    '/app/employee/getJurisdictionList',
    { fields: ['userId', 'identityType', 'visitType', 'structureNumber?', 'storeId?'] },
    (call): PriceListChoices => {
      const { visitType, structureNumber, storeId = '' } = call.fields
      const inCharge = visibleBranchCompanies(callerOf(call).user)
      if (visitType === 'init')
        return {
          structureNameList: inCharge.map(({ number, name }): BranchCompany => ({
            number,
            structureName: name,
          })),
        }

      const number = visitType === 'xz' ? findStore(storeId)?.company : structureNumber
      if (!inCharge.some(company => company.number === number)) refuse('您没有查看该公司的权限')
      return {
        storeNameList: stores
          .filter(({ company, type }) => company === number && (type === 'ZS') === (visitType === 'xz'))
          .map(({ id, name, type }): PricedStore => ({
            storeId: id,
            storeName: name,
            openKeepAccounts: handsOutGoods(id, type),
          })),
      }
    },
  )
