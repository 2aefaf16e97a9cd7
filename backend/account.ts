/*
 * Serves the city list and the balance record of one customer, who is looked up among the people
 * of the world and joined with the name of the store.
 */
import { cities, storeOf } from './company'
import { people } from './people'
import type { Area } from './world'

// What the personal centre shows, and the cities that visitors can choose from.

export const main: Area = server => {
  const fields = ['userId', 'identityType']

  server.route('/app/customer/rest/findCityList', { takes: 'query', open: true }, () =>
    cities.map(({ id, name }) => ({ cityId: id, name })),
  )

  const holder = [...fields, 'cusId', 'type?']
  server.route('/app/integral/exchange/integral/store', { fields: holder }, ({ world, fields }) => {
    const { cusId, type } = fields
    const member = people(world).find(({ user }) => user.userId === Number(cusId) && user.type === undefined)
    const storeId = member?.user.storeId
    // An empty list stands for no record: when `cusId` matches no user without a `type`, when that
    // user has no store, and for user 1.
    if (!storeId || member.user.userId === 1) return []
    return [
      {
        id: Number(cusId) * 10,
        storeId,
        storeName: storeOf(storeId)?.name,
        cusId,
        type,
        balance: 2380,
        freezeBalance: 100,
        status: true,
        isRealAuthentication: false,
        levelName: '白银',
      },
    ]
  })
}
