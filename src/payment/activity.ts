/*
 * Loads a promotion by its number, reshapes the record into what the popup takes, and opens the
 * popup. If no promotion is found, the user gets a toast and no view opens.
 */
import { numberWithCommas } from '@/core/texts/format'
import { orNothing, post } from '@/core/server/request'
import { me } from '@/core/user'
import { useAction } from '@/core/server/work'
import { toast } from '@/platform/dialogs'
import { useView } from '@/platform/use-view'
import type { PrepaidActivity } from '@/popups/lists'

/**
 * Leaves out the three fields that findActivity works out itself from partakeObject, minAmount and
 * remarks.
 */
export interface ActivityRecord extends Omit<
  PrepaidActivity,
  'partakeObjectDesc' | 'minAmount1' | 'remarksList'
> {
  partakeObject?: string
  minAmount?: number
}

async function findActivity(actNumber: string): Promise<PrepaidActivity | undefined> {
  const path = '/app/goodsCondition/paymentHead/detail'
  const record = await orNothing(() =>
    post<ActivityRecord | undefined>(path, { actNumber, ...me() }, { as: 'query', timeout: 70_000 }),
  )
  // A missing record passes through and leads to the toast. Remarks of "a\r\nb" become ["a", "b"];
  // without remarks the list is undefined.
  return (
    record && {
      ...record,
      partakeObjectDesc: ['XZ', 'DZ'].includes(record.partakeObject ?? '') ? '装饰公司' : undefined,
      minAmount1: numberWithCommas(record.minAmount),
      remarksList: record.remarks?.split(/\r?\n/),
    }
  )
}

/** Returns a function that shows a promotion for which customers pay in advance (专款专用). */
export function usePrepaidPromotionPopup() {
  const view = useView()
  const { run: showActivity } = useAction(async (actNumber: string) => {
    const info = await view.still(findActivity(actNumber))
    if (!info) return toast('没有找到专款活动信息！')
    const extrasobj = { itemType: 'ZKZY' as const, titleName: info.title ?? '', info }
    view.open({ view: 'qdrCommonView', extrasobj })
  })
  return showActivity
}
