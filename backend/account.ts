import { cities, storeOf } from './company'
import { people } from './people'
import { records, type Area } from './world'

// What the personal centre shows, and the cities that visitors can choose from.

/** By user: orders to pay, to receive and to evaluate, and returns under way. */
export const orderCounts = records(
  () =>
    new Map([
      [100, [2, 1, 0, 0]],
      [102, [1, 3, 2, 0]],
      [600, [1, 1, 2, 1]],
    ]),
)

export const main: Area = server => {
  const fields = ['userId', 'identityType']

  // Staff ask for their customers too.
  server.route('/app/order/AppOrderQuantity', { fields }, ({ world, fields: { userId } }) => {
    const [unpaid, pendingReceive, isEvaluated, returning] = orderCounts(world).get(Number(userId)) ?? []
    return {
      unpaidOrderQuantity: unpaid ?? 0,
      pendingReceiveOrderQuantity: pendingReceive ?? 0,
      isEvaluatedOrderQuantity: isEvaluated ?? 0,
      returningOrderQuantity: returning ?? 0,
    }
  })

  server.route('/app/customer/rest/findCityList', { takes: 'query', open: true }, () =>
    cities.map(({ id, name }) => ({ cityId: id, name })),
  )

  const holder = [...fields, 'cusId', 'type?']
  server.route('/app/integral/exchange/integral/store', { fields: holder }, ({ world, fields }) => {
    const { cusId, type } = fields
    const member = people(world).find(({ user }) => user.userId === Number(cusId) && user.type === undefined)
    const storeId = member?.user.storeId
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
