import type {
  ScheduledDay,
  ScheduledWork,
  ScheduledWorker,
} from '../../src/artpaint/field/schedule/timetable'
import { artWorkers } from '../company/workers'
import { dayText, refuse, type Area, type Call, type World } from '../world'
import { inspections, lastDispatch, linesIn, sellerOf, workerIdsOf, works } from './detail'
import { artOrders } from './orders'

// Who works at which art-paint order on which day.

const daysShown = 5

/** What somebody does on a day: an order stands once for each stage, with all who work on it. */
const workOf = (world: World, workerId: number, day: string) =>
  artOrders(world)
    .filter(({ status }) => status !== 'CANCELED')
    .flatMap(order =>
      [inspections, works].flatMap((stage): ScheduledWork[] => {
        const dispatches = linesIn(order).flatMap(line => lastDispatch(order, line, stage) ?? [])
        const sent = dispatches.filter(({ baseInspectTime, constructTime, finish }) => {
          const begin = baseInspectTime ?? constructTime
          return begin && dayText(begin) <= day && day <= dayText(finish ?? begin)
        })
        const workers = [...new Set(sent.flatMap(workerIdsOf))]
        if (!workers.includes(workerId)) return []
        return [
          {
            fwOrderNo: order.number,
            companyFlag: linesIn(order).join(),
            dispatchType: sent[0]!.fwDispatchType,
            constructorIds: workers.join(),
            sellerId: sellerOf(world, order)?.userId,
            isSpecialJurisdiction: Boolean(order.isOpenToAll),
          },
        ]
      }),
    )

function schedule({ world, session, fields }: Call) {
  const { scheduleType = '', startTime = '' } = fields
  if (!['constructor', 'seller', 'dispatch'].includes(scheduleType)) refuse('班表类型错误！')
  if (!/^\d{4}-\d\d-\d\d$/.test(startTime)) refuse('请选择日期！')
  const days = Array.from({ length: daysShown }, (_, place) => {
    const day = new Date(`${startTime}T12:00:00`)
    day.setDate(day.getDate() + place)
    return dayText(day.getTime())
  })
  // Workers read what their own group does.
  const group = artWorkers.find(({ id }) => id === session.userId)?.workerGroupId
  return artWorkers
    .filter(({ workerGroupId }) => scheduleType !== 'constructor' || workerGroupId === group)
    .map(({ id, name, mobile }): ScheduledWorker => ({
      constructorId: id,
      constructorName: name,
      constructorPhone: mobile,
      fwDispatchedWorkerListResponse: days.map((day): ScheduledDay => ({
        workTime: day,
        fwDispatchedWorkerInfoVOList: workOf(world, id, day),
      })),
    }))
}

export const main: Area = server =>
  server.route(
    '/app/employee/query/schedule',
    { fields: ['userId', 'identityType', 'scheduleType', 'startTime'] },
    schedule,
  )
