import type { ArtLine } from '@/core/trade/art-lines'
import { isPayingDispatcher } from '@/core/rules'
import { isStoreStaff } from '@/core/user'
import type { Action } from '@/ui/action-buttons'
import { currentDispatches, isAmong, isDone, linesOf } from '../dispatch'
import { isBuilt } from '../order'
import { amountsOf, roleInRepair, type Repair } from './repair'

// What the user may do with a repair, by its state and by his part in it.

export type RepairAction = 'cancel' | 'dispatch' | 'report' | 'pay' | 'takeBack' | 'refund'

export interface RepairRights {
  buttons: Action<RepairAction>[]
  /** Whether he sees what was paid: whoever pays does so from the start. */
  payments?: boolean
  /** The user pays as much as he likes, all that is open, or gets back what was too much. */
  entry?: 'part' | 'rest' | 'refund'
  work?: { mode: 'dispatchRepair' | 'reportRepair'; title: string; lines: ArtLine[] }
}

export interface RepairRole extends ReturnType<typeof roleInRepair> {
  /** Takes the money for finished work. */
  isCollector: boolean
}

const linesOfRepair = ({ repairConstructInfoDOList }: Repair) =>
  linesOf({ fwConstructInfoList: repairConstructInfoDOList })

const recordsOf = ({ dispatchedWorkerList }: Repair) => ({
  fwDispatchedWorkerInfoDOList: dispatchedWorkerList,
})

/** Who was sent to a line last, as long as it is not repaired. Nobody who was sent before counts. */
export function dispatchNow(repair: Repair, line: ArtLine) {
  const records = recordsOf(repair)
  return isDone(records, line, 'repair') ? undefined : currentDispatches(records, line, 'repair')[0]
}

/** The lines that the user was sent to and has still to repair. */
function ownLines(repair: Repair) {
  if (!repair.order || !isBuilt(repair.order)) return []
  return linesOfRepair(repair).filter(line => {
    const dispatch = dispatchNow(repair, line)
    return dispatch && isAmong(dispatch)
  })
}

const action = (id: RepairAction, text: string, type: Action['type'] = 'primary'): Action<RepairAction> => ({
  id,
  text,
  type,
})

export const rightsIn = (repair: Repair) =>
  rightsOf(repair, { ...roleInRepair(repair), isCollector: isStoreStaff() || isPayingDispatcher() })

export function rightsOf(repair: Repair, role: RepairRole): RepairRights {
  const { isCreator, isCentre, isDispatcher, isCollector } = role
  const { rest = 0 } = amountsOf(repair)
  const isWaiting = repair.unpaidInfo?.status === 'UNPAID'
  const payments = Boolean(repair.repairPaymentDetailsDOList?.length)

  const cancel = action('cancel', '取消修补单', 'default')
  const pay = isWaiting ? action('takeBack', '取消本次支付', 'warning') : action('pay', '去支付')
  const dispatch = (text: string) => action('dispatch', text)
  const payer = { payments: true, entry: isWaiting ? undefined : 'part' } as const
  const dispatched = {
    mode: 'dispatchRepair',
    title: '添加修补单派工记录',
    lines: linesOfRepair(repair),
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
        const lines = ownLines(repair)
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
