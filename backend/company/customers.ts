import { sendCode } from '../login/sign-in'
import { records, refuse, timeText, type Area } from '../world'
import { callerOf, people } from './people'

// The customers whom staff look after.

interface Customer {
  cusId: number
  name: string
  mobile: string
  customerType: 'MEMBER' | 'RETAIL'
}

/** Added by staff; they have no account yet. */
export const addedCustomers = records((): Customer[] => [])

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
    ({ world, fields }) => {
      const { name, mobile, customerType } = fields as Record<string, string> & Pick<Customer, 'customerType'>
      const added = addedCustomers(world)
      if ([...added, ...people(world).map(({ user }) => user)].some(one => one.mobile === mobile))
        refuse('该手机号已注册！')
      const customer = { cusId: world.nextId(), name: name!, mobile: mobile!, customerType }
      added.push(customer)
      return customer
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
      statusRecords(world).set(cusId, [...known, { updateName, updateTime, followStatus, followReason }])
    },
  )
}
