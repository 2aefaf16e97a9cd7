/*
 * Registers customers in two ways, a short one during an order and a full form, and lets staff
 * change them later. Both ways check the phone number before they add anything. The full form and
 * the update share `customerFromForm`, which also makes the signed-in user the customer's seller.
 * Becoming a member can need a code that was sent by text message, so the sending route comes
 * first.
 */
import { isStoreStaff } from '../cart/material-list'
import { sellers } from '../company/sellers'
import { mustBeLastCode, sendCode } from '../login/sign-in'
import { refuse, type Area, type Call } from '../world'
import { addCustomer, changeCustomer, checkPhoneIsNew, findCustomer, type BookedCustomer } from './book'

// Staff register customers, change them, and claim customers who have registered alone.

function customerFromForm({ fields, session }: Call) {
  // Form values arrive as text, so the rebate counts as chosen only if it is exactly 'true'. A
  // birthday keeps its first ten characters: '1990-05-01 00:00:00' becomes '1990-05-01'.
  const { name = '', mobile = '', profession, professionDesc, IDNumber, birthday } = fields
  const { customerType, sex } = fields as unknown as Pick<BookedCustomer, 'customerType' | 'sex'>
  return {
    name,
    mobile,
    customerType,
    profession,
    professionDesc,
    sex,
    idnumber: IDNumber,
    birthday: birthday?.slice(0, 10),
    onlineRebate: fields.onlineRebate === 'true',
    empId: session.userId,
  }
}

export const main: Area = server => {
  server.route('/app/sms/verifyCode/send/third', { fields: ['mobile'] }, ({ world, fields }) =>
    sendCode(world, fields.mobile!),
  )

  // Adds a customer while staff enter an order. The app then names this customer in the order.
  server.route(
    '/app/user/add/customer/sjs',
    { fields: ['userId', 'identityType', 'name', 'mobile', 'empMobile', 'customerType'] },
    ({ world, session, fields }) => {
      const { name = '', mobile = '', empMobile } = fields
      const { customerType } = fields as unknown as Pick<BookedCustomer, 'customerType'>
      checkPhoneIsNew(world, mobile)
      const seller = sellers(world).find(one => one.mobile === empMobile)
      // The seller with the entered phone number comes first, then the signed-in user if that is
      // store staff. Otherwise the customer has no seller yet and can be claimed through the
      // update route.
      const empId = seller?.empId ?? (isStoreStaff(session) ? session.userId : undefined)
      const { cusId } = addCustomer(world, { name, mobile, customerType, empId })
      return { cusId, name, mobile, customerType }
    },
  )

  const person = ['userId', 'identityType', 'name', 'mobile', 'customerType', 'sex', 'IDNumber', 'birthday?']
  const form = [...person, 'profession', 'professionDesc', 'onlineRebate', 'mobileCode?']

  server.route('/app/user/add/customer', { fields: form }, call => {
    const { world, fields } = call
    const entered = customerFromForm(call)
    checkPhoneIsNew(world, entered.mobile)
    // The code belongs to the entered number, since the customer isn't in the book yet.
    if (entered.customerType === 'MEMBER') mustBeLastCode(world, entered.mobile, fields.mobileCode)
    addCustomer(world, entered)
  })

  server.route('/app/user/update/customer', { fields: [...form, 'cusId'] }, call => {
    const { world, session, fields } = call
    const customer = findCustomer(world, fields.cusId, 'HY')
    // A customer without a seller passes. The change below then stores the user as `empId`, which
    // is how a customer is claimed.
    if (customer.empId && customer.empId !== session.userId) refuse('该会员由其他客户经理负责！')
    const entered = customerFromForm(call)
    const becomesMember = customer.customerType === 'RETAIL' && entered.customerType === 'MEMBER'
    // This checks the number on record, not the one in the form, which may differ. A customer with
    // an `acctId` needs no code.
    if (becomesMember && !customer.acctId) mustBeLastCode(world, customer.mobile, fields.mobileCode)
    // A ZG member stays ZG, a new member becomes FZG, and a customer who is no member loses the
    // type.
    const memberType = entered.customerType === 'MEMBER' ? (customer.memberType ?? 'FZG') : undefined
    changeCustomer(world, customer, { ...entered, memberType })
  })
}
