/*
 * Handles the application of a decoration company from the search for its customer manager to the
 * finished account. The inspection route only reports conflicts, the application route records
 * trial requests, and the registration route creates the store, the person who orders and the
 * company entry. Inspection and registration look for conflicts in the same company list and
 * accounts, so a finished registration blocks a second one under the same name.
 */
import type { FoundManager } from '../../src/company/application/application'
import type { OrderPlacer } from '../../src/company/people/people'
import { records, refuse, type Area, type World } from '../world'
import { addDecorationStore, storeFields, findStore } from './company'
import { decorationCompanies, hasAccount } from './decoration-companies'
import { addOrderPlacer, firmStaffFields } from './people'
import { sellers } from './sellers'

// Decoration companies apply for an account, and get it.

const fields = [
  'identityType',
  'isParticipate',
  'companyName',
  'companyAddress',
  'headName',
  'headMobile',
  'customerManager',
  'customerManagerMobile',
  'customerManagerId?',
  'storeId?',
  'storeName?',
  'orderPeopleName',
  'orderPeopleMobile',
  'orderPeopleType',
  'isTrial',
  'accountName?',
  'email?',
  'isTrialAgreement?',
]

/** Applications for a trial account of the design software, each with the customer manager who brought the company. */
export const trialApplications = records((world): { empId: number; time: number }[] =>
  [100, 100, 1201, 1601].map((empId, index) => ({
    empId,
    time: world.now().getTime() - index * 50 * 3_600_000,
  })),
)

/**
 * The name must match exactly; a part of a name finds nothing.
 */
const findCompanyByName = (world: World, name = '') =>
  decorationCompanies(world).find(({ storeName }) => storeName === name)

export const main: Area = server => {
  // An empty keyword matches all sellers, except those of stores of type `ZS`. A seller whose
  // store is not found stays in the list.
  server.route(
    '/app/customer/findEmpAndStore',
    { fields: ['keyword'], takes: 'query' },
    ({ world, fields: { keyword = '' } }) =>
      sellers(world)
        .filter(({ storeId }) => findStore(storeId)?.type !== 'ZS')
        .filter(({ name, mobile }) => name.includes(keyword) || mobile.includes(keyword))
        .map(({ empId, name, mobile, storeName, storeId }): FoundManager => ({
          id: empId,
          name,
          mobile,
          storeName,
          storesID: storeId,
        })),
  )

  server.route(
    '/app/customer/rest/subDesignerSharonOpinion/inspection',
    { fields },
    ({ world, fields: record }) => {
      // The order of the checks decides which code the app receives when several conflicts apply.
      // Code 4 has to come first: it requires an existing company, which alone would also lead to
      // code 2.
      const { companyName, headMobile, orderPeopleMobile } = record
      const company = findCompanyByName(world, companyName)
      // `4` means: this person already orders for this company. The app then sends only the application, and creates no
      // account.
      if (company?.employeeVOList.some(({ mobile }) => mobile === orderPeopleMobile)) refuse('', -1, 4)
      if (hasAccount(world, orderPeopleMobile)) refuse('App下货品订单人电话已存在，', -1, 1)
      if (company) refuse('公司名称已存在，', -1, 2)
      if (hasAccount(world, headMobile)) refuse('负责人电话已存在，', -1, 3)
    },
  )

  server.route(
    '/app/customer/rest/subDesignerSharonOpinion',
    { fields },
    ({ world, fields: { isTrial, customerManagerId } }) => {
      // Only a trial application leaves a record. Other applications succeed here without storing
      // anything. The fields are text, hence the comparison with `'true'`.
      if (isTrial === 'true')
        trialApplications(world).push({ empId: Number(customerManagerId), time: world.now().getTime() })
    },
  )

  server.route('/app/store/registryOfCashZS', { fields }, ({ world, fields: record }) => {
    const {
      companyName = '',
      companyAddress = '',
      headMobile,
      orderPeopleName = '',
      orderPeopleMobile = '',
    } = record
    // Repeats the conflict checks, since this route can be called without the inspection. All
    // refusals, including the one for an unknown manager, come before the first change, so a
    // refused registration leaves no half-made company.
    if (findCompanyByName(world, companyName)) refuse('该公司已有帐号！')
    if (hasAccount(world, headMobile)) refuse('负责人电话已注册其他帐号，请更换后再试！')
    if (hasAccount(world, orderPeopleMobile)) refuse('订单人电话已注册其他帐号，请更换后再试！')
    // A missing manager id becomes NaN, which equals no `empId`, and so ends in the refusal below.
    const seller = sellers(world).find(({ empId }) => empId === Number(record.customerManagerId))
    const { empId, name: empName, mobile: empPhone, storeId: soldBy } = seller ?? refuse('客户经理不存在！')
    const manager = { id: world.nextId(), name: orderPeopleName, mobile: orderPeopleMobile }
    const storeId = world.nextId()
    // The new store belongs to the same company as the store of its seller, which must be a known
    // store here.
    addDecorationStore(storeId, companyName, companyAddress, findStore(soldBy)!.company)
    const guide = { salesConsultId: empId, salesConsultName: empName, salesConsultPhone: empPhone }
    const company = { ...storeFields(storeId), ...firmStaffFields(soldBy, guide), buyingCoupons: false }
    // `manager.id` is used for the account and again in `employeeVOList` below, so that both refer
    // to the same person.
    addOrderPlacer(world, record as unknown as OrderPlacer, company, manager.id)
    decorationCompanies(world).push({
      storeId,
      storeName: companyName,
      fitCompayType: 'CASH',
      buyingCoupons: false,
      isMemberRebate: false,
      employeeVOList: [{ ...manager, empId, empName, empPhone }],
    })
  })
}
