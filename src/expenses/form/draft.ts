import { tellChangeByOthers } from '@/core/server/changes'
import { Refusal } from '@/core/server/request'
import { stopAskingAboutDuplicates } from '@/core/server/create'
import { useLoad } from '@/core/server/work'
import { toast } from '@/platform/dialogs'
import { ActionEnded } from '@/platform/ended'
import { useView } from '@/platform/use-view'
import { isDraftStatus, type ExpenseKind } from '../kinds'
import type { RecordByKind } from '../records'
import { findExpenseRecord } from '../requests'

/** The record that a form starts with: a draft, or a record to copy. */
export interface ExpenseDraft<Kind extends ExpenseKind = ExpenseKind> {
  record: RecordByKind[Kind]
  /** The id of the draft that the form overwrites. Missing if the form copies a record. */
  id?: number | string
  /**
   * Loads the draft again, and returns it. Ends the action that calls this if the draft was submitted or deleted, or if
   * the request fails. After a try to delete the draft, pass `true`: then a missing record means that it was deleted.
   */
  reload: (mayBeDeleted?: boolean) => Promise<RecordByKind[Kind]>
}

/**
 * Loads the draft that the screen was opened with, or the record to copy. If the draft was submitted or deleted, the
 * form closes.
 */
export function useExpenseDraft<Kind extends ExpenseKind>(kind: Kind) {
  const view = useView<'page/Audit/createActivity'>()
  const { auditId, isRepeatEdit } = view.extras
  const id = isRepeatEdit ? undefined : auditId

  let mayBeDeleted = false
  async function find() {
    const record = await findExpenseRecord(kind, auditId!).catch((error: unknown) => {
      if (!mayBeDeleted || !(error instanceof Refusal)) throw error
    })
    if (!record && !mayBeDeleted) throw new Refusal({ code: 0 })
    if (record && id === undefined) return record
    // The loaded draft shows whether an earlier save without an answer has succeeded. So the app needn't ask the user
    // about this save.
    stopAskingAboutDuplicates('budget', id)
    if (record && (isDraftStatus(record.status) || view.ended)) return record
    toast('该草稿已提交或删除！')
    view.close()
    tellChangeByOthers('budget', id)
    throw new ActionEnded()
  }
  const isNew = !auditId
  const loaded = useLoad(find, { later: isNew, fallback: '获取草稿信息失败,请重试!' })

  async function reload(isDeleted = false) {
    mayBeDeleted = isDeleted
    if (!(await view.still(loaded.load()))) throw new ActionEnded()
    return loaded.data.value!
  }

  return { isNew, id, loaded, reload }
}
