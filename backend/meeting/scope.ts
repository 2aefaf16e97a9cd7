import type { CompanyCode } from '../../src/core/user/codes'
import { companyOf, storeOf, type Store } from '../company/company'
import { callerOf } from '../company/people'
import { companiesAmong, named, sellersAt, storesFor, storeTypes } from '../performance/sales'
import { isAmong, refuse, type Area, type Call } from '../world'

// Whose sheets somebody may see, and whose he asks for.

/** Companies are known here by the code of the group with their own. */
const wholeCode = (company: CompanyCode) => `QDR001|${company}`

/** A seller sees himself alone; others see everybody in their stores. */
function inSight(call: Call) {
  const { user } = callerOf(call)
  const isAlone = user.sellerType === 'SELLER' && user.postType === 'SALES_POST_STORE'
  const stores = storesFor(user)
  const sellers = sellersAt(call.world, stores).filter(({ empId }) => !isAlone || empId === user.userId)
  return { user, isAlone, stores, sellers }
}

/** The fields of a question for figures. */
export const questionFields =
  'userId identityType storeId empId sellerType selectTime operationType structureNumber? storeType? storeIds?'.split(
    ' ',
  )

/** The sellers whose figures a question means: those of stores (MD), one of them (DG), or whoever asks (ME). */
export function sellersMeant(call: Call) {
  const { operationType, empId, structureNumber, storeType, storeIds } = call.fields
  const { user, isAlone, stores, sellers } = inSight(call)
  if (operationType === 'MD') {
    if (isAlone) refuse('您没有查看门店数据的权限！')
    const chosen = stores.filter(
      ({ id, type, company }) =>
        isAmong(structureNumber, wholeCode(company)) && isAmong(storeType, type) && isAmong(storeIds, id),
    )
    return sellers.filter(({ storeId }) => chosen.some(({ id }) => id === storeId))
  }
  const wanted = operationType === 'ME' ? user.userId : operationType === 'DG' ? Number(empId) : undefined
  const found = sellers.filter(one => one.empId === wanted && one.empId === Number(empId))
  return found.length ? found : refuse('您没有查看该客户经理的权限！')
}

export const main: Area = server =>
  server.route('/app/employee/rest/findEmployeeList', { fields: ['sellerId', 'identityType'] }, call => {
    const { sellers, stores } = inSight(call)
    const placeOf = ({ id, name, type, company }: Store) => ({
      storeId: id,
      storeName: name,
      storeType: type,
      structureNumber: wholeCode(company),
    })
    return {
      employeeList: sellers.map(({ empId, name, mobile, storeId }) => {
        const store = storeOf(storeId)!
        return { empId, name, mobile, ...placeOf(store), structureName: companyOf(store.company).name }
      }),
      structureCodeList: companiesAmong(stores).map(one => ({
        ...one,
        structureNumber: wholeCode(one.number),
      })),
      storeTypeList: named(
        stores.map(({ type }) => type),
        storeTypes,
      ),
      storeList: stores.map(placeOf),
    }
  })
