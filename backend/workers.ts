/*
 * Lets a request hand an order to one or more dispatchers, and keeps their ids for each world
 * under the order's number. A later request for the same order replaces the list.
 */
import { people } from './people'
import { records, refuse, type Area, type World } from './world'

/** Who hands art-paint orders out. */
export const dispatchers = (world: World) =>
  people(world)
    .filter(({ user }) => user.positionType === 'JFZX_DDY')
    .map(({ user }) => ({ id: user.userId, name: user.name, mobile: user.mobile }))

/** The dispatchers to whom an order was handed over, by its number. */
export const dispatchersOf = records(() => new Map<string, number[]>())

export const main: Area = server => {
  const fields = ['userId', 'identityType', 'fwOrderNo', 'orderNumber', 'dispatcherIds', 'dispatcherNames']
  server.route(
    '/app/artLacquer/changeDispatcher',
    { fields },
    ({ world, fields: { fwOrderNo, dispatcherIds } }) => {
      const ids = dispatcherIds!.split(',').map(Number)
      // One unknown id refuses the whole list before anything is stored. A part that isn't a
      // number became NaN, which equals no id.
      if (!ids.every(id => dispatchers(world).some(known => known.id === id))) refuse('调度人员不存在！')
      dispatchersOf(world).set(fwOrderNo!, ids)
    },
  )
}
