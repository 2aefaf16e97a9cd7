import { tellNews } from '@/core/server/changes'
import { Refusal } from '@/core/server/request'
import { noteSeen } from '@/core/server/create'
import { useLoad } from '@/core/server/work'
import { toast } from '@/platform/dialogs'
import { Ended } from '@/platform/ended'
import { useView } from '@/platform/use-view'
import { isDraft, type RecordKind } from '../kinds'
import type { ReadAs } from '../records'
import { findRecord } from '../requests'

/** What a form goes on with. */
export interface Draft<Kind extends RecordKind = RecordKind> {
  record: ReadAs[Kind]
  /** Of the draft that is saved anew. Without it the record is a pattern for a new one. */
  id?: number | string
  /**
   * The record as it is now. Ends the action that calls it when that is no draft any more, and when nobody knows. After the
   * user has tried to delete it, no record means that he has.
   */
  catchUp: (mayBeDeleted?: boolean) => Promise<ReadAs[Kind]>
}

/** Loads the record that the screen was opened with. One that is no draft any more closes its form. */
export function useDraft<Kind extends RecordKind>(kind: Kind) {
  const view = useView<'page/Audit/createActivity'>()
  const { auditId, isRepeatEdit } = view.extras
  const id = isRepeatEdit ? undefined : auditId

  let mayBeDeleted = false
  async function find() {
    const record = await findRecord(kind, auditId!).catch((error: unknown) => {
      if (!mayBeDeleted || !(error instanceof Refusal)) throw error
    })
    if (!record && !mayBeDeleted) throw new Refusal({ code: 0 })
    if (record && id === undefined) return record
    // After a save without an answer it was in doubt how far it is.
    noteSeen('budget', id)
    if (record && (isDraft(record.status) || view.ended)) return record
    toast('该草稿已提交或删除！')
    view.close()
    tellNews('budget', id)
    throw new Ended()
  }
  const isNew = !auditId
  const loaded = useLoad(find, { later: isNew, fallback: '获取草稿信息失败,请重试!' })

  async function catchUp(isDeleted = false) {
    mayBeDeleted = isDeleted
    if (!(await view.still(loaded.load()))) throw new Ended()
    return loaded.data.value!
  }

  return { isNew, id, loaded, catchUp }
}
