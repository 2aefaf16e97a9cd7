/*
 * Keeps visit notes exactly as the form sends them and returns those of one customer. Ids and
 * types are therefore compared as text, and both must match.
 */
import { records, serverTimeText, type Area, type Fields } from '../world'

// Visits to customers, as older screens record them.

const interviews = records((world): Fields[] => [
  {
    cusId: '600',
    cusType: '6',
    interviewTime: serverTimeText(world, 50),
    interviewType: '工地',
    address: '武侯区天府大道200号',
    remarks: '量了客厅',
  },
])

export const main: Area = server => {
  const who = ['userId', 'identityType', 'cusId', 'cusType']
  // These names serve twice, as fields of the form and as the only ones in the answer; the user
  // and customer ids stay out of it.
  const noted = ['interviewTime', 'interviewType', 'address', 'remarks']
  server.route(
    '/app/user/customer/add/interview',
    { fields: [...who, ...noted] },
    ({ world, fields }) => void interviews(world).unshift(fields),
  )
  server.route(
    '/app/user/customer/query/interview',
    { fields: who },
    ({ world, fields: { cusId, cusType } }) =>
      interviews(world)
        .filter(one => one.cusId === cusId && one.cusType === cusType)
        .map(one => Object.fromEntries(noted.map(name => [name, one[name]]))),
  )
}
