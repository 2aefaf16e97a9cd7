import type { BranchCompany, Jurisdiction, PricedStore } from '../../src/buying/price-lists'
import type { StoreType, User } from '../../src/core/user'
import { refuse, type Area } from '../world'
import { companies, storeOf, stores } from './company'
import { callerOf } from './people'

/** Franchise stores hand out goods by themselves, and one of the company's own. */
const keepsBooks = (id: number, type: StoreType) => type !== 'ZY' || id === 300

/** Region managers, and who works for the whole company, see all branches of their city, everybody else his own. */
export function companiesInChargeOf(user: User) {
  const seesCity = user.postType === 'FUNCTIONAL_POSITION' || user.postType === 'MANAGEMENT_POST'
  return companies.filter(({ number, cityId }) =>
    seesCity ? cityId === user.cityId : number === user.number,
  )
}

/** The stores and decoration companies whose price lists staff may look at. */
export const main: Area = server =>
  server.route(
    '/app/employee/getJurisdictionList',
    { fields: ['userId', 'identityType', 'visitType', 'structureNumber?', 'storeId?'] },
    (call): Jurisdiction => {
      const { visitType, structureNumber, storeId = '' } = call.fields
      const inCharge = companiesInChargeOf(callerOf(call).user)
      if (visitType === 'init')
        return {
          structureNameList: inCharge.map(({ number, name }): BranchCompany => ({
            number,
            structureName: name,
          })),
        }

      const number = visitType === 'xz' ? storeOf(storeId)?.company : structureNumber
      if (!inCharge.some(company => company.number === number)) refuse('您没有查看该公司的权限')
      return {
        storeNameList: stores
          .filter(({ company, type }) => company === number && (type === 'ZS') === (visitType === 'xz'))
          .map(({ id, name, type }): PricedStore => ({
            storeId: id,
            storeName: name,
            openKeepAccounts: keepsBooks(id, type),
          })),
      }
    },
  )
