/*
 * Adds customers to the shared book and logs the changes of their renovation sites. A new customer
 * is tied to a member of staff where one can be determined. The log is kept apart from the book,
 * in a map by customer id that lives as long as its world.
 */
import { isStoreStaff } from '../cart/material-list'
import { addCustomer, checkIsNew, type BookedCustomer } from '../customers/book'
import { sendCode } from '../login/sign-in'
import { records, timeText, type Area } from '../world'
import { callerOf } from './people'
import { sellers } from './sellers'

// The customers whom staff look after.

/** How the renovation site of a customer went on, the oldest change first. */
export const statusRecords = records(
  () =>
    new Map<
      string,
      { updateName: string; updateTime: string; followStatus: string; followReason: string }[]
    >(),
)

export const main: Area = server => {
  server.route(
    '/app/user/add/customer/sjs',
    { fields: ['userId', 'identityType', 'name', 'mobile', 'empMobile', 'customerType'] },
    ({ world, session, fields }) => {
      const { name, mobile, customerType } = fields as Record<string, string> &
        Pick<BookedCustomer, 'customerType'>
      checkIsNew(world, mobile)
      const seller = sellers(world).find(one => one.mobile === fields.empMobile)
      // A seller with the given phone number comes first, then the signed-in user if that is store
      // staff. Otherwise the customer has no seller.
      const empId = seller?.empId ?? (isStoreStaff(session) ? session.userId : undefined)
      const { cusId } = addCustomer(world, { name: name!, mobile: mobile!, customerType, empId })
      return { cusId, name, mobile, customerType }
    },
  )

  server.route('/app/sms/verifyCode/send/third', { fields: ['mobile'] }, ({ world, fields }) =>
    sendCode(world, fields.mobile!),
  )

  server.route(
    '/app/employee/updateCustomerStatus',
    { fields: ['userId', 'identityType', 'cusId', 'followStatus', 'followReason?'] },
    call => {
      const { world } = call
      const { cusId = '', followStatus = '', followReason = '' } = call.fields
      const updateName = callerOf(call).user.userName ?? ''
      const updateTime = timeText(world)
      const known = statusRecords(world).get(cusId) ?? []
      // Appending keeps the oldest change first. The list is replaced by a longer copy, so an
      // array that was read earlier doesn't grow.
      statusRecords(world).set(cusId, [...known, { updateName, updateTime, followStatus, followReason }])
    },
  )
}
