import type { ArtLine } from '@/core/trade/art-lines'
import { mayPayAsDispatcher } from '@/core/rules'
import { isStoreStaff } from '@/core/user'
import type { Action } from '@/ui/action-buttons'
import { currentDispatches, isUserNamedIn, isStageDone, orderProductLines } from '../dispatch'
import { hasFinishedWalls } from '../order'
import { repairAmounts, roleInRepair, type Repair } from './repair'

// What the user may do with a repair. It depends on the state of the repair and on the user's role.

export type RepairAction = 'cancel' | 'dispatch' | 'report' | 'pay' | 'takeBack' | 'refund'

export interface RepairRights {
  buttons: Action<RepairAction>[]
  /** Whether the user sees the payments. Users who can pay see the list even before the first payment. */
  payments?: boolean
  /** The user can pay any part of the price, must pay the whole rest, or gets back what was paid too much. */
  entry?: 'part' | 'rest' | 'refund'
  work?: { mode: 'dispatchRepair' | 'reportRepair'; title: string; lines: ArtLine[] }
}

export interface RepairRole extends ReturnType<typeof roleInRepair> {
  /** Whether the user collects the payment when the work is finished. */
  isCollector: boolean
}

const repairedProductLines = ({ repairConstructInfoDOList }: Repair) =>
  orderProductLines({ fwConstructInfoList: repairConstructInfoDOList })

const recordsAsInOrder = ({ dispatchedWorkerList }: Repair) => ({
  fwDispatchedWorkerInfoDOList: dispatchedWorkerList,
})

/** Returns the latest dispatch of workers to a product line. Undefined if the line is already repaired. */
export function currentRepairDispatch(repair: Repair, line: ArtLine) {
  const records = recordsAsInOrder(repair)
  return isStageDone(records, line, 'repair') ? undefined : currentDispatches(records, line, 'repair')[0]
}

function unrepairedLinesOfUser(repair: Repair) {
  if (!repair.order || !hasFinishedWalls(repair.order)) return []
  return repairedProductLines(repair).filter(line => {
    const dispatch = currentRepairDispatch(repair, line)
    return dispatch && isUserNamedIn(dispatch)
  })
}

const action = (id: RepairAction, text: string, type: Action['type'] = 'primary'): Action<RepairAction> => ({
  id,
  text,
  type,
})

export const repairRights = (repair: Repair) =>
  repairRightsOfRole(repair, { ...roleInRepair(repair), isCollector: isStoreStaff() || mayPayAsDispatcher() })

export function repairRightsOfRole(repair: Repair, role: RepairRole): RepairRights {
  const { isCreator, isCentre, isDispatcher, isCollector } = role
  const { rest = 0 } = repairAmounts(repair)
  const isWaiting = repair.unpaidInfo?.status === 'UNPAID'
  const payments = Boolean(repair.repairPaymentDetailsDOList?.length)

  const cancel = action('cancel', '取消修补单', 'default')
  const pay = isWaiting ? action('takeBack', '取消本次支付', 'warning') : action('pay', '去支付')
  const dispatch = (text: string) => action('dispatch', text)
  const payer = { payments: true, entry: isWaiting ? undefined : 'part' } as const
  const dispatched = {
    mode: 'dispatchRepair',
    title: '添加修补单派工记录',
    lines: repairedProductLines(repair),
  } as const

  switch (repair.fwRepairInfoDO.status) {
    case 'SUBMIT':
      if (isDispatcher && !isCentre)
        return isCreator
          ? { buttons: [cancel, dispatch('派工')], payments: true, work: dispatched }
          : { buttons: [dispatch('修补派工')], work: dispatched }
      return isCreator ? { buttons: [cancel, pay], ...payer } : { buttons: [] }
    case 'REPAIRING': {
      if (isCentre) {
        const lines = unrepairedLinesOfUser(repair)
        if (!lines.length) return { buttons: [] }
        const report = action('report', '确认完工')
        const work = { mode: 'reportRepair', title: '添加修补记录', lines } as const
        return isCreator ? { buttons: [report, pay], ...payer, work } : { buttons: [report], work }
      }
      if (isDispatcher) return { buttons: [dispatch('修补改派工')], payments, work: dispatched }
      return isCreator ? { buttons: [pay], ...payer } : { buttons: [], payments }
    }
    case 'COMPLETED':
      if (!isCreator || !isCollector) return { buttons: [], payments }
      if (rest >= 0 || isWaiting) return { buttons: [pay], ...payer, entry: isWaiting ? undefined : 'rest' }
      return { buttons: [action('refund', '提交退款')], payments: true, entry: 'refund' }
    default:
      return { buttons: [], payments }
  }
}
