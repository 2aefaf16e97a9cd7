/*
 * Keeps the book of customers that the other customer modules read and change. A person can also
 * have an app account in `people`, and the two copies are kept equal from both sides:
 * `allCustomers` copies the account into the book before each read, and `changeCustomer` writes
 * the book's change into the account. Lookups go through `allCustomers`, so they see fresh data. A
 * name, phone or seller set in the book alone would be lost at the next read if the person has an
 * account.
 */
import type { Customer, CustomerKind } from '../../src/customers/customer'
import type { User } from '../../src/core/user'
import { storeFields } from '../company/company'
import { decorationCompanies } from '../company/decoration-companies'
import { people } from '../company/people'
import { sellers } from '../company/sellers'
import { customerStanding } from '../loyalty/points'
import { records, refuse, serverTimeText, type World } from '../world'

// All customers of the stores: members, other customers and decoration companies.

export interface BookedCustomer extends Customer {
  /**
   * Not unique by itself: for a company it is the `storeId`, which can equal a person's id.
   */
  cusId: number
  /**
   * `6` is a person, any other code a company.
   */
  type: Exclude<CustomerKind, ''>
  name: string
  mobile: string
  customerType: NonNullable<Customer['customerType']>
  /** The customer manager. Missing until a seller claims a customer who has registered alone. */
  empId?: number
  /** An id. `professionDesc` has the name. */
  profession?: string
  /** The id of another customer, who recommended the store. */
  broughtBy?: number
}

export const professions = {
  1: '业主',
  2: '设计师',
  3: '工长',
  4: '油漆工',
  5: '瓦工',
  6: '水电工',
  7: '其他',
}

/**
 * Takes the id as number or text. An id that isn't in `professions` leaves `professionDesc`
 * undefined.
 */
export const professionFields = (id: number | string) => ({
  profession: String(id),
  professionDesc: professions[Number(id) as keyof typeof professions],
})

const customerRecords = records((world): BookedCustomer[] => {
  // `more` comes last and overrides the defaults. The phone is made from the id: 4002 gives
  // 13800004002, and 4006, being above 4005, gives 13600004006.
  const person = (
    cusId: number,
    name: string,
    daysAgo: number,
    empId?: number,
    more: Partial<BookedCustomer> = {},
  ): BookedCustomer => ({
    cusId,
    type: '6',
    name,
    mobile: `${cusId > 4005 ? 136 : 138}0000${cusId}`,
    customerType: 'MEMBER',
    memberType: more.customerType === 'RETAIL' ? undefined : 'FZG',
    createTime: serverTimeText(world, daysAgo * 24),
    empId,
    ...more,
  })
  const retail = { customerType: 'RETAIL' } as const
  const owner = { ...professionFields(1), sex: 'FEMALE' } as const
  const designer = { ...professionFields(2), sex: 'MALE' } as const
  return [
    person(600, '李业主', 400, 100, {
      ...professionFields(1),
      cusLabel: '老客户,别墅',
      birthday: '1988-05-20',
    }),
    person(601, '钱业主', 380, 100),
    person(4001, '王女士', 500, 100, { ...owner, cusLabel: '爱环保' }),
    person(4002, '王建国', 200, 100, retail),
    person(4003, '张设计', 700, 100, designer),
    person(4004, '李小龙', 650, 100, { ...professionFields(3), memberType: 'ZG', cusLabel: '工程,量大' }),
    person(4005, '赵敏', 150, 100, { ...retail, broughtBy: 4001 }),
    person(4006, '孟浩', 900, 100, { ...designer, idnumber: '510107198203154417', birthday: '1982-03-15' }),
    person(4007, '苏婉', 12, 100, owner),
    person(4011, '叶青', 320, 116, { ...owner, cusLabel: '二次装修' }),
    person(4021, '段宁', 260, 120, retail),
    person(4022, '岳山', 20, 120, retail),
    person(4031, '程朗', 340, 124, { ...designer, cusLabel: '老客户' }),
    person(4032, '戴维', 30, 124, retail),
    person(4033, '季然', 410, 1501, { ...owner, cusLabel: '别墅,爱环保' }),
    person(4034, '闻笛', 90, 1501, retail),
    person(4041, '韦雪', 280, 125, designer),
    person(4042, '雷岩', 240, 125, { ...retail, ...professionFields(3) }),
    person(4051, '陶然', 3, undefined, { ...owner, acctId: 4051 }),
    person(4052, '华笙', 6, undefined, { ...retail, acctId: 4052 }),
    ...decorationCompanies(world).map(({ storeId, storeName, fitCompayType, employeeVOList }, index) => {
      const isLarge = fitCompayType === 'MONTHLY'
      // The first employee stands for the company with id and phone, so a company needs at least
      // one employee, or this fails.
      const [manager] = employeeVOList
      // Each company is 30 days younger in the book than the one before: 800 days, then 770.
      return person(storeId, storeName, 800 - index * 30, manager!.empId, {
        type: isLarge ? '21' : '2',
        customerType: isLarge ? 'DZ' : 'XZ',
        memberType: undefined,
        mobile: manager!.mobile,
        profession: 'ZSGS',
        professionDesc: '装饰公司',
      })
    }),
  ]
})

/**
 * Companies have no account here. `user.type` must be undefined, so that somebody of another type
 * with the same id isn't taken for the customer.
 */
const findAppAccount = (world: World, { cusId, type }: BookedCustomer): User | undefined =>
  type === '6'
    ? people(world).find(({ user }) => user.type === undefined && user.userId === cusId)?.user
    : undefined

/** Returns all customers. First copies the changes that members have made in their own app account. */
export function allCustomers(world: World) {
  for (const one of customerRecords(world)) {
    const account = findAppAccount(world, one)
    if (!account) continue
    const { userId, name = '', mobile = '', salesConsultId } = account
    // The account decides on the seller too: without `salesConsultId` the customer has none,
    // whatever the book said.
    Object.assign(one, { acctId: userId, name, mobile, empId: salesConsultId })
  }
  // These are the records themselves, not copies, so callers should change them through
  // `changeCustomer`.
  return customerRecords(world)
}

export const isDecorationCompany = ({ type }: Pick<BookedCustomer, 'type'>) => type !== '6'

/**
 * Returns a customer, or refuses the request. A person and a company can have the same id: `kind` is `6` or `HY` for a
 * person, and another code for a company.
 */
export function findCustomer(world: World, cusId?: number | string, kind = '') {
  // Without a kind, the first customer with the id wins; the example persons stand before the
  // companies. A missing id becomes NaN, which equals nothing, and is refused.
  const isPerson = kind === '6' || kind === 'HY'
  return (
    allCustomers(world).find(
      one => one.cusId === Number(cusId) && (!kind || isPerson !== isDecorationCompany(one)),
    ) ?? refuse('顾客不存在！')
  )
}

/** Returns all customers except decoration companies. */
export const individualCustomers = (world: World) =>
  allCustomers(world).filter(one => !isDecorationCompany(one))

/**
 * Returns undefined for an unknown id, while `findCustomer` refuses.
 */
export const findIndividualCustomer = (world: World, id?: number | string) =>
  individualCustomers(world).find(({ cusId }) => cusId === Number(id))

export const findCustomerByPhone = (world: World, phone?: string) =>
  individualCustomers(world).find(({ mobile }) => mobile === phone)

/** Refuses a phone number that already belongs to a customer or to staff. */
export const checkPhoneIsNew = (world: World, phone?: string) =>
  (!findCustomerByPhone(world, phone) && !people(world).some(({ user }) => user.mobile === phone)) ||
  refuse('该手机号已注册！')

type NewCustomer = Partial<BookedCustomer> & Pick<BookedCustomer, 'name' | 'mobile' | 'customerType'>

/**
 * Doesn't check the phone, so `checkPhoneIsNew` has to come first. Fields of `customer` replace
 * the defaults, even the id.
 */
export function addCustomer(world: World, customer: NewCustomer) {
  const added: BookedCustomer = {
    cusId: world.nextId(),
    type: '6',
    memberType: customer.customerType === 'MEMBER' ? 'FZG' : undefined,
    createTime: serverTimeText(world),
    ...customer,
  }
  customerRecords(world).push(added)
  return added
}

/** Also changes the customer's own app account. */
export function changeCustomer(world: World, customer: BookedCustomer, changes: Partial<BookedCustomer>) {
  Object.assign(customer, changes)
  const account = findAppAccount(world, customer)
  if (!account) return
  // Read after the assignment above, so these are the new values.
  const { name, mobile } = customer
  Object.assign(account, { name, mobile })
  const seller = customerSeller(world, customer)
  // With a new seller, the account also moves to the seller's store. A customer without a known
  // seller leaves the account's seller as it is.
  if (seller && seller.empId !== account.salesConsultId)
    Object.assign(account, storeFields(seller.storeId), {
      salesConsultId: seller.empId,
      salesConsultName: seller.name,
      salesConsultPhone: seller.mobile,
    })
}

/**
 * Undefined for a customer whom nobody has claimed, so callers must allow for that.
 */
export const customerSeller = (world: World, { empId }: Pick<BookedCustomer, 'empId'>) =>
  sellers(world).find(one => one.empId === empId)

/** Returns the customer's level at the store of the customer manager. */
export const standingAtSellersStore = (world: World, customer: BookedCustomer) =>
  customerStanding(
    world,
    { type: isDecorationCompany(customer) ? 'XZ' : 'HY', cusId: customer.cusId },
    customerSeller(world, customer)?.storeId,
  )
