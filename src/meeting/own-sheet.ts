import { computed, ref, watch } from 'vue'
import { dateInWords, today } from '@/core/texts/dates'
import { useUnsaved } from '@/core/entry/unsaved'
import { useAction, type Load } from '@/core/server/work'
import { alert, toast } from '@/platform/dialogs'
import { sendSheet } from './requests'
import { tabs, type Row, type Tab } from './rows'
import {
  completed,
  isChanged,
  isLocked,
  readSheet,
  rowsToSend,
  withEntered,
  type Entry,
  type Sheet,
  type SheetRow,
} from './sheet'

export type OwnSheet = ReturnType<typeof useOwnSheet>

/**
 * The sheet that the user fills in for a day. What he has entered stands beside what the server knows, and stays until it
 * has been submitted, whatever he looks at meanwhile.
 */
export function useOwnSheet({
  day,
  known,
  found,
  submitted,
  isDated,
}: {
  day: () => string
  /** What the server knows of the day, once it is there. */
  known: () => Sheet | undefined
  /** The answer from which that is known. */
  found: () => Pick<Load<unknown>, 'load' | 'renew'> | undefined
  /** Notes what the server knows from now on. */
  submitted: (rows: SheetRow[]) => unknown
  /** The server is told for which day a sheet is, also when it is today's. */
  isDated: boolean
}) {
  const entered = ref<Partial<Sheet>>({})
  const isUnsaved = ref(false)
  useUnsaved(() => isUnsaved.value)

  // What has been submitted comes back with the server's next answer.
  watch(known, answer => {
    if (answer && !isUnsaved.value) entered.value = {}
  })

  const sheet = computed(() => withEntered(known() ?? readSheet(), entered.value))

  function enter({ code }: Row, entry: Entry) {
    entered.value = { ...entered.value, [code]: { ...entered.value[code], ...entry } }
    isUnsaved.value = isChanged(sheet.value, known() ?? readSheet())
  }

  const { run: submit } = useAction(async () => {
    // What he has submitted from another phone meanwhile stays, too.
    if (!(await found()?.load())) return
    // He sees which figures count as 0, also when it fails.
    entered.value = completed(sheet.value)
    isUnsaved.value = true
    const rows = rowsToSend(entered.value as Sheet)
    const sheetDay = day()
    await sendSheet(sheetDay, rows, isDated)
    submitted(rows)
    isUnsaved.value = false
    const said = '您的会议流程表提交成功！'
    // That of an earlier day makes room for today's: the user reads which one it was.
    if (sheetDay === today()) toast(said)
    else void alert(said, { title: dateInWords(sheetDay) })
    void found()?.renew()
  })

  return {
    sheet,
    isUnsaved,
    enter,
    submit,
    isLocked: (row: Row) => isLocked(row, known()?.[row.code] ?? {}),
    /** What of the form is shown. */
    tab: ref<Tab>(tabs[0]!),
  }
}
