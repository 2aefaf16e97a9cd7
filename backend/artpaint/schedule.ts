/*
 * Answers which art-paint worker is busy on which order, for five days from a given date. For each
 * worker and day, scheduledWork goes through the orders that aren't canceled and looks at the
 * latest dispatch of each product line, separately for the inspection and the work. Nothing is
 * stored: the schedule is worked out from the dispatch records on each request.
 */
import type {
  ScheduledDay,
  ScheduledWork,
  ScheduledWorker,
} from '../../src/artpaint/field/schedule/timetable'
import { artWorkers } from '../company/workers'
import { dayText, refuse, type Area, type Call, type World } from '../world'
import {
  inspectionDispatches,
  lastDispatch,
  artLinesIn,
  artOrderSeller,
  dispatchedWorkerIds,
  workDispatches,
} from './detail'
import { artOrders } from './orders'

// The schedule of art-paint workers: who works on which order on which day.

const daysShown = 5

/**
 * Returns the orders on which a worker works on a day. The inspection and the later work of an order are separate
 * entries, each with all its workers.
 */
const scheduledWork = (world: World, workerId: number, day: string) =>
  artOrders(world)
    .filter(({ status }) => status !== 'CANCELED')
    .flatMap(order =>
      [inspectionDispatches, workDispatches].flatMap((stage): ScheduledWork[] => {
        // Only the last dispatch of a product line counts, so workers who were replaced drop out.
        // Lines without a dispatch in this stage add nothing.
        const dispatches = artLinesIn(order).flatMap(line => lastDispatch(order, line, stage) ?? [])
        // Days are compared as text, both ends included. Without a finish, a dispatch covers its
        // first day only; without a beginning, it is left out.
        const sent = dispatches.filter(({ baseInspectTime, constructTime, finish }) => {
          const begin = baseInspectTime ?? constructTime
          return begin && dayText(begin) <= day && day <= dayText(finish ?? begin)
        })
        const workers = [...new Set(sent.flatMap(dispatchedWorkerIds))]
        if (!workers.includes(workerId)) return []
        // The worker was found in `sent`, so it has a first element.
        return [
          {
            fwOrderNo: order.number,
            companyFlag: artLinesIn(order).join(),
            dispatchType: sent[0]!.fwDispatchType,
            constructorIds: workers.join(),
            sellerId: artOrderSeller(world, order)?.userId,
            isSpecialJurisdiction: Boolean(order.isOpenToAll),
          },
        ]
      }),
    )

function schedule({ world, session, fields }: Call) {
  const { scheduleType = '', startTime = '' } = fields
  if (!['constructor', 'seller', 'dispatch'].includes(scheduleType)) refuse('班表类型错误！')
  if (!/^\d{4}-\d\d-\d\d$/.test(startTime)) refuse('请选择日期！')
  // Starting at noon keeps a clock change from moving the date. setDate carries over the end of a
  // month: 2026-01-30 gives the 30th, the 31st and then February 1 to 3.
  const days = Array.from({ length: daysShown }, (_, place) => {
    const day = new Date(`${startTime}T12:00:00`)
    day.setDate(day.getDate() + place)
    return dayText(day.getTime())
  })
  // Workers see only the schedule of their own group.
  const group = artWorkers.find(({ id }) => id === session.userId)?.workerGroupId
  return artWorkers
    .filter(({ workerGroupId }) => scheduleType !== 'constructor' || workerGroupId === group)
    .map(({ id, name, mobile }): ScheduledWorker => ({
      constructorId: id,
      constructorName: name,
      constructorPhone: mobile,
      fwDispatchedWorkerListResponse: days.map((day): ScheduledDay => ({
        workTime: day,
        fwDispatchedWorkerInfoVOList: scheduledWork(world, id, day),
      })),
    }))
}

export const main: Area = server =>
  server.route(
    '/app/employee/query/schedule',
    { fields: ['userId', 'identityType', 'scheduleType', 'startTime'] },
    schedule,
  )
