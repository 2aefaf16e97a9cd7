import { computed, ref, watch } from 'vue'
import { chineseDate, today } from '@/core/texts/dates'
import { useUnsavedWarning } from '@/core/entry/unsaved'
import { useAction, type Load } from '@/core/server/work'
import { alert, toast } from '@/platform/dialogs'
import { sendSheet } from './requests'
import { sheetTabs, type MeetingRow, type SheetTab } from './rows'
import {
  fillInZeros,
  hasUnsentChanges,
  isTargetLocked,
  sheetFromRows,
  rowsToSend,
  withEntries,
  type RowEntry,
  type Sheet,
  type SheetRow,
} from './sheet'

export type OwnSheet = ReturnType<typeof useOwnSheet>

/**
 * The sheet that the user fills in for a day. The entries are kept until they have been submitted, even while the page
 * shows something else.
 */
export function useOwnSheet({
  day,
  known,
  found,
  submitted,
  alwaysSendsDay,
}: {
  day: () => string
  /** The sheet that the server has for this day. Undefined until it is loaded. */
  known: () => Sheet | undefined
  /** The request that loads the server's sheet. */
  found: () => Pick<Load<unknown>, 'load' | 'renew'> | undefined
  /** Called with the rows that the server has accepted. */
  submitted: (rows: SheetRow[]) => unknown
  /** If false, today's sheet is sent without its day. */
  alwaysSendsDay: boolean
}) {
  const entered = ref<Partial<Sheet>>({})
  const isUnsaved = ref(false)
  useUnsavedWarning(() => isUnsaved.value)

  // After submission, the server's answer contains the entries, so the app can forget them.
  watch(known, answer => {
    if (answer && !isUnsaved.value) entered.value = {}
  })

  const sheet = computed(() => withEntries(known() ?? sheetFromRows(), entered.value))

  function enter({ code }: MeetingRow, entry: RowEntry) {
    entered.value = { ...entered.value, [code]: { ...entered.value[code], ...entry } }
    isUnsaved.value = hasUnsentChanges(sheet.value, known() ?? sheetFromRows())
  }

  const { run: submit } = useAction(async () => {
    // Loads the server's sheet again: the user may have submitted another one from another phone.
    if (!(await found()?.load())) return
    // Shows the user which figures are sent as 0, even if sending fails.
    entered.value = fillInZeros(sheet.value)
    isUnsaved.value = true
    const rows = rowsToSend(entered.value as Sheet)
    const sheetDay = day()
    await sendSheet(sheetDay, rows, alwaysSendsDay)
    submitted(rows)
    isUnsaved.value = false
    const said = '您的会议流程表提交成功！'
    // After the user has sent the sheet of an earlier day, the page shows today's. So the message names the day that
    // was sent.
    if (sheetDay === today()) toast(said)
    else void alert(said, { title: chineseDate(sheetDay) })
    void found()?.renew()
  })

  return {
    sheet,
    isUnsaved,
    enter,
    submit,
    isLocked: (row: MeetingRow) => isTargetLocked(row, known()?.[row.code] ?? {}),
    tab: ref<SheetTab>(sheetTabs[0]!),
  }
}
