/*
 * Answers one route that shows a customer and three that change one. The reading route looks the
 * customer up in the book, then joins that entry with the deposits, the balances, the seller and,
 * for a decoration company, its papers. The changing routes find the customer with the same lookup
 * and hand the new values to `changeCustomer`, so they don't write to the customer themselves.
 */
import type { CustomerRecord } from '../../src/customers/record'
import { toDateParts } from '../../src/core/texts/dates'
import { isStoreStaff } from '../cart/material-list'
import { sum } from '../company/catalogue'
import { findStore } from '../company/company'
import { goodsDocumentUrl, drawingUrl } from '../drawings'
import { mustBeLastCode } from '../login/sign-in'
import { balanceOf } from '../wallet/balances'
import { depositAccount } from '../wallet/pre-deposits'
import { refuse, type Area, type World } from '../world'
import {
  changeCustomer,
  findCustomer,
  isDecorationCompany,
  customerSeller,
  standingAtSellersStore,
  type BookedCustomer,
} from './book'

// The details of a customer, as the server sends them.

const proposedTags = ['老客户', '爱环保', '别墅', '二次装修', '价格敏感'].map(labelName => ({
  labelName,
  status: labelName !== '价格敏感',
}))

/**
 * Only a member's text depends on `memberType`: MEMBER with ZG gives 专供会员, while MEMBER with FZG
 * gives 会员. The table needs an entry for each other customer type.
 */
function customerKindText({ customerType, memberType }: BookedCustomer) {
  if (customerType === 'MEMBER') return memberType === 'ZG' ? '专供会员' : '会员'
  return { RETAIL: '零售', XZ: '装饰公司', DZ: '家装公司' }[customerType]
}

/**
 * Returns the contract and the licences of a decoration company. The contract is a PDF or a photo, or there is none
 * yet.
 */
function companyPapers(world: World, { cusId }: BookedCustomer): Partial<CustomerRecord> {
  const year = world.now().getFullYear()
  // Only the ids 30001 and 30002 have a contract. For another id the lookup gives undefined, which
  // makes `signed` undefined too, so `none` is spread below.
  const contract = { 30001: drawingUrl('card', 'b0c4de', '合同'), 30002: goodsDocumentUrl(`${cusId}`) }[cusId]
  // Months count from 0. If the year is 2025, the contract of 30001 has the number HT202530001 and
  // runs from 1 January 2025 to 31 December 2026.
  const signed = contract && {
    attribute2: drawingUrl('card', 'd6b656', '营业执照'),
    attribute3: drawingUrl('card', '9aa7b0', '身份证'),
    attribute5: `HT${year}${cusId}`,
    startTime: toDateParts(new Date(year, 0, 1)),
    endTime: toDateParts(new Date(year + 1, 11, 31)),
    salesManagerName: '何经理',
  }
  const none = { attribute2: undefined, attribute3: undefined, startTime: undefined, endTime: undefined }
  return {
    attribute1: contract,
    attribute4: undefined,
    ...(signed ?? none),
    detailedAddress: findStore(cusId)?.address,
  }
}

function customerRecord(world: World, customer: BookedCustomer): CustomerRecord {
  const { cusId, name, mobile, picUrl, cusLabel, profession, professionDesc } = customer
  const deposits = depositAccount(world, cusId)
  // The cash of a decoration company is kept under its own `firm` key; for other customers it is
  // the balance of the deposit account.
  const cashBalance = isDecorationCompany(customer) ? balanceOf(world, `firm ${cusId}`) : deposits.balance
  const seller = customerSeller(world, customer)
  // `balance` must come after `...deposits`, because the total replaces the deposit balance of the
  // same name. For a customer who is no decoration company, the last spread gets false and adds
  // nothing.
  return {
    name,
    mobile,
    picUrl,
    customerType: customerKindText(customer),
    ...standingAtSellersStore(world, customer),
    ...deposits,
    cashBalance,
    balance: sum([cashBalance, deposits.unCashBalance, deposits.donationBalance]),
    salesConsultId: seller?.empId,
    guideName: seller?.name,
    guideMobile: seller?.mobile,
    cusLabel,
    cusLabelDOList: proposedTags,
    profession,
    professionDesc,
    ...(isDecorationCompany(customer) && companyPapers(world, customer)),
  }
}

export const main: Area = server => {
  const who = ['userId', 'identityType']

  server.route('/app/user/homeSalas', { fields: who }, ({ world, session, fields }) => {
    if (!isStoreStaff(session)) refuse('无权查看顾客！')
    return customerRecord(world, findCustomer(world, fields.userId, fields.identityType))
  })

  server.route('/app/customer/update/type', { fields: [...who, 'mobileCode?'] }, ({ world, fields }) => {
    const customer = findCustomer(world, fields.userId, fields.identityType)
    // The code from a text message to the customer. The app sends none if the customer has an account, or if the seller
    // came from a visit to the customer.
    if (fields.mobileCode !== undefined) mustBeLastCode(world, customer.mobile, fields.mobileCode)
    changeCustomer(world, customer, { customerType: 'MEMBER', memberType: 'FZG' })
  })

  // `cusId` and `cusType` name the customer to change. The handlers below don't read `userId` and
  // `identityType`.
  const change = [...who, 'cusId', 'cusType', 'isAppSource']
  server.route(
    '/app/user/customer/update/label',
    { fields: [...change, 'label'] },
    ({ world, fields: { cusId, cusType, label } }) =>
      changeCustomer(world, findCustomer(world, cusId, cusType), { cusLabel: label }),
  )
  server.route(
    '/app/user/customer/update/profession',
    { fields: [...change, 'profession', 'professionDesc'] },
    ({ world, fields: { cusId, cusType, profession, professionDesc } }) =>
      changeCustomer(world, findCustomer(world, cusId, cusType), { profession, professionDesc }),
  )
}
