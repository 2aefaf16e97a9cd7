/*
 * Records each status that a user reports for a customer's site, with the name of who reported it
 * and the time.
 */
import { callerOf } from '../company/people'
import { records, timeText, type Area } from '../world'

/** How the renovation site of a customer went on, the oldest change first. */
export const statusRecords = records(
  () =>
    new Map<
      string,
      { updateName: string; updateTime: string; followStatus: string; followReason: string }[]
    >(),
)

export const main: Area = server =>
  server.route(
    '/app/employee/updateCustomerStatus',
    { fields: ['userId', 'identityType', 'cusId', 'followStatus', 'followReason?'] },
    call => {
      const { world } = call
      const { cusId = '', followStatus = '', followReason = '' } = call.fields
      const updateName = callerOf(call).user.userName ?? ''
      const updateTime = timeText(world)
      // A new list replaces the old one, so a list that somebody has already read stays as it was.
      const known = statusRecords(world).get(cusId) ?? []
      statusRecords(world).set(cusId, [...known, { updateName, updateTime, followStatus, followReason }])
    },
  )
