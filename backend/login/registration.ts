/*
 * Answers the requests that come before a first sign-in: codes by text message, password reset,
 * lookups by phone or inviter, and the registration itself. A code has to be sent first, because
 * password reset and registration stop at `mustBeLastCode` unless the newest code of that phone
 * comes back. Registration connects the customer book, which may already know the phone number,
 * with the `people` list, from which sign-in reads. An entry of `people` with an `account` is
 * staff and one without is a member.
 */
import { cities, companies, storeFields, stores } from '../company/company'
import { people } from '../company/people'
import {
  addCustomer,
  findCustomerByPhone,
  professionFields,
  professions,
  customerSeller,
} from '../customers/book'
import { sendDrawing } from '../drawings'
import { refuse, type Area, type World } from '../world'
import { mustBeLastCode, sendCode } from './sign-in'

// Registers new members, resets forgotten passwords, and sends the codes that prove a phone number.

const findManagerByPhone = (world: World, phone?: string) =>
  people(world).find(({ user }) => user.postType === 'SALES_POST_STORE' && user.mobile === phone)

export const main: Area = server => {
  const codes = {
    '/app/sms/verifyCode/send': ['mobile'],
    '/app/sms/verifyCode/send/four': ['mobile'],
    '/app/sms/verifyCode/send/five': ['mobile', 'type'],
    '/app/sms/verifyCode/send/new': ['mobile', 'type'],
  }
  // The four paths differ only in the fields they accept. `type` plays no part in the code that is
  // sent.
  for (const [path, fields] of Object.entries(codes))
    server.route(path, { fields, open: true }, call => sendCode(call.world, call.fields.mobile!))

  server.route(
    '/app/employee/password/modify',
    { fields: ['mobile', 'password', 'verificationCode'], open: true },
    ({ world, fields: { mobile, password = '', verificationCode } }) => {
      // `refuse` has to leave the handler by throwing, because the result of this check is ignored
      // and the next lines change the password.
      mustBeLastCode(world, mobile, verificationCode)
      // A member can have the same phone number as an employee, so entries without an account are
      // passed over.
      const person = people(world).find(({ account, user }) => account && user.mobile === mobile)
      if (!person) return refuse('该手机号不是员工账号！')
      // The app sends the password in Base64, and the login compares `btoa(person.password)` with
      // what it receives. So the decoded text is stored: `YWJj` becomes `abc`.
      person.password = atob(password)
      delete person.user.info
    },
  )

  server.route('/app/city/list', { open: true }, () =>
    cities.map(({ id, name }) => ({ cityId: id, cityName: name })),
  )

  server.route('/app/customer/get/customerProfession', { open: true }, () => professions)

  server.route('/app/customer/get/customer/info', { fields: ['phone'], open: true }, ({ world, fields }) => {
    // Returns what the stores know about a new member. Customers who already have an account are left out.
    const known = findCustomerByPhone(world, fields.phone)
    // An unknown phone gives undefined and a customer with an account gives false, so neither
    // answer has any details.
    return (
      known &&
      !known.acctId && {
        name: known.name,
        customerProfession: known.profession ?? 1,
        cityId: 1,
        salesPhone: customerSeller(world, known)?.mobile,
      }
    )
  })

  server.route('/app/employee/getSellerInByPhone', { fields: ['phone'], open: true }, ({ world, fields }) => {
    const manager = findManagerByPhone(world, fields.phone)
    return manager && { cityId: manager.user.cityId, mobile: fields.phone, loginName: manager.account }
  })

  server.route(
    '/app/customer/rest/scan',
    { fields: ['userId', 'type'], open: true },
    ({ world, fields: { userId, type } }) => {
      // Ids arrive as text. Text that is not a number becomes NaN, which equals no id, and is
      // refused like an unknown one.
      const inviter = people(world).find(({ user }) => user.userId === Number(userId))?.user
      if (!inviter) return refuse('二维码已失效！')
      const { userId: id, name, mobile, salesConsultId, salesConsultPhone } = inviter
      // When a member invites, the employee in the answer is that member's sales consultant, and
      // the member is named as the customer. Otherwise the inviter is the employee.
      return type === 'CUSTOMER'
        ? { empId: salesConsultId, empMobile: salesConsultPhone, cusId: id, cusName: name }
        : { empId: id, empMobile: mobile }
    },
  )

  const member = [
    'phone',
    'openId',
    'cityId',
    'picUrl',
    'nickName',
    'sex',
    'name',
    'profession',
    'guidePhone',
  ]
  server.route(
    '/app/customer/registryOfTwo',
    { fields: [...member, 'type', 'cusId?', 'verificationCode'], open: true },
    ({ world, fields }) => {
      const { phone = '', openId = '', name, guidePhone, cityId } = fields
      // Comes before any lookup or change, so a wrong code leaves no trace in the customer book or
      // in `people`.
      mustBeLastCode(world, phone, fields.verificationCode)
      const members = people(world).filter(({ account }) => !account)
      // A member whose WeChat identity was unbound registers again to bind one.
      const unbound = members.find(one => !one.openId && one.user.mobile === phone)
      // Must stay above the next check, which would find the same phone number and refuse. The
      // existing member keeps id and store; nothing new is created.
      if (unbound) return void (unbound.openId = openId)
      if (members.some(one => one.openId === openId || one.user.mobile === phone)) refuse('该手机号已注册！')
      const named = findManagerByPhone(world, guidePhone)?.user
      // A guide counts only if the guide manages a store in the chosen city. Otherwise the member
      // registers without a sales consultant.
      const manager = named?.cityId === Number(cityId) ? named : undefined
      const company = companies.find(one => one.cityId === Number(cityId))!
      // Without a manager, the member goes to the first listed store of the city's company. This
      // needs a company for `cityId`, and a store for that company.
      const storeId = manager?.storeId ?? stores.find(store => store.company === company.number)!.id
      const known = findCustomerByPhone(world, phone)
      // A customer whom a store has already entered is reused, so the id stays the same and no
      // duplicate arises.
      const customer = known ?? addCustomer(world, { name: name!, mobile: phone, customerType: 'MEMBER' })
      // Turns a known customer into a member too, but keeps a `memberType` that is already set.
      Object.assign(customer, professionFields(fields.profession!), {
        customerType: 'MEMBER',
        memberType: customer.memberType ?? 'FZG',
      })
      // The user takes the customer's id, which ties the login to the customer book. There is no
      // `account`, and that marks the entry as a member for `isStaff`.
      people(world).push({
        openId,
        password: '',
        user: {
          userId: customer.cusId,
          name,
          mobile: phone,
          isExist: true,
          attendIntegral: true,
          ...storeFields(storeId),
          salesConsultId: manager?.userId,
          salesConsultName: manager?.name,
          salesConsultPhone: manager?.mobile,
        },
      })
    },
  )
}

const seal = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 100" width="200" height="200" fill="#d8232a">
<circle cx="50" cy="50" r="46" fill="none" stroke="#d8232a" stroke-width="3"/>
<path d="M50 30l5 15h16l-13 9 5 15-13-9-13 9 5-15-13-9h16z"/>
<g font-size="11" text-anchor="middle"><text x="50" y="22">Quendry</text><text x="50" y="86">示例公章</text></g>
</svg>`

export const services: Area = server =>
  server.app.get('/storage/app/images/official_seal.png', context => sendDrawing(context, seal))
