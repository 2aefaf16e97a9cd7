/*
 * Answers the customer login with null and keeps nothing of it.
 */
import type { Area } from './world'

export const main: Area = server => {
  server.route('/app/customer/login', { fields: ['openId', 'deviceId', 'clientId', 'systemType'], open: true }, () => null)
}
