/*
 * Builds the caller's list of contacts: the common numbers, then the customer manager if the
 * user's record names one, and last the user's own store, whose entry carries an address instead
 * of a phone number.
 */
import type { Hotline } from '../../src/core/user'
import type { Area } from '../world'
import { findStore } from './company'
import { callerOf, hotlines } from './people'

export const main: Area = server => {
  server.route('/app/customer/supportHotline', { fields: ['userId', 'identityType'] }, call => {
    const { user } = callerOf(call)
    const { name, address } = findStore(user.storeId!)!
    const manager: Hotline = {
      name: `客户经理 ${user.salesConsultName ?? ''}`,
      supportHotline: user.salesConsultPhone ?? '',
      type: '2',
    }
    return [
      ...hotlines,
      ...(user.salesConsultId ? [manager] : []),
      { name, supportHotline: address, type: '3' },
    ]
  })
}
