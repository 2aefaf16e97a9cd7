import type { CompanyCode } from '../../src/core/user/codes'
import { findBranchCompany, findStore, type Store } from '../company/company'
import { callerOf } from '../company/people'
import { companiesOfStores, namesByCode, sellersAt, visibleStores, storeTypes } from '../performance/sales'
import { matchesFilter, refuse, type Area, type Call } from '../world'

// The sellers whose sheets a user may see, and those whose sheets a request asks for.

/** Returns the code of a branch company with the prefix that the meeting's requests need. */
const fullCompanyCode = (company: CompanyCode) => `QDR001|${company}`

/** A seller in a store sees only their own sheets. */
function visibleSellers(call: Call) {
  const { user } = callerOf(call)
  const isAlone = user.sellerType === 'SELLER' && user.postType === 'SALES_POST_STORE'
  const stores = visibleStores(user)
  const sellers = sellersAt(call.world, stores).filter(({ empId }) => !isAlone || empId === user.userId)
  return { user, isAlone, stores, sellers }
}

export const figureRequestFields =
  'userId identityType storeId empId sellerType selectTime operationType structureNumber? storeType? storeIds?'.split(
    ' ',
  )

/**
 * Returns the sellers whose figures a request asks for: those of the chosen stores (`MD`), one of them (`DG`), or the
 * caller (`ME`).
 */
export function requestedSellers(call: Call) {
  const { operationType, empId, structureNumber, storeType, storeIds } = call.fields
  const { user, isAlone, stores, sellers } = visibleSellers(call)
  if (operationType === 'MD') {
    if (isAlone) refuse('您没有查看门店数据的权限！')
    const chosen = stores.filter(
      ({ id, type, company }) =>
        matchesFilter(structureNumber, fullCompanyCode(company)) &&
        matchesFilter(storeType, type) &&
        matchesFilter(storeIds, id),
    )
    return sellers.filter(({ storeId }) => chosen.some(({ id }) => id === storeId))
  }
  const wanted = operationType === 'ME' ? user.userId : operationType === 'DG' ? Number(empId) : undefined
  const found = sellers.filter(one => one.empId === wanted && one.empId === Number(empId))
  return found.length ? found : refuse('您没有查看该客户经理的权限！')
}

export const main: Area = server =>
  server.route('/app/employee/rest/findEmployeeList', { fields: ['sellerId', 'identityType'] }, call => {
    const { sellers, stores } = visibleSellers(call)
    const placeOf = ({ id, name, type, company }: Store) => ({
      storeId: id,
      storeName: name,
      storeType: type,
      structureNumber: fullCompanyCode(company),
    })
    return {
      employeeList: sellers.map(({ empId, name, mobile, storeId }) => {
        const store = findStore(storeId)!
        return {
          empId,
          name,
          mobile,
          ...placeOf(store),
          structureName: findBranchCompany(store.company).name,
        }
      }),
      structureCodeList: companiesOfStores(stores).map(one => ({
        ...one,
        structureNumber: fullCompanyCode(one.number),
      })),
      storeTypeList: namesByCode(
        stores.map(({ type }) => type),
        storeTypes,
      ),
      storeList: stores.map(placeOf),
    }
  })
