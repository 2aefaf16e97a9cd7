import { downloadDocument } from '@/core/documents'
import { settings } from '@/core/settings'
import { me } from '@/core/user'
import { useAction } from '@/core/work'
import { systemName } from '@/platform/device'
import { choose, toast, whileWaiting } from '@/platform/dialogs'
import { findDownload, openFile, type RemoteFile } from '@/platform/downloads'
import { deleteFiles } from '@/platform/files'
import { useView } from '@/platform/use-view'
import type { Bill } from './bills'

// A bill as PDF and Excel files, which stay on the phone until the user deletes them.

interface Document {
  format: 'PDF' | 'Excel'
  file: RemoteFile
}

function documentsOf({ billNo, billName, storeId }: Bill, isPast = false): Document[] {
  const document = (format: Document['format'], path: string, extension: string) => {
    const query = new URLSearchParams(
      Object.entries({ ...me(), ...(isPast ? { billNo } : { storeId }) }).map(([key, value]) => [
        key,
        String(value),
      ]),
    )
    const address = `${settings.serverUrl}/app/bill/down/${path}?${query}`
    // What is not billed yet must not be taken for the bill later on.
    const name = `${billName}${isPast ? '' : '（未出账）'}.${extension}`
    return { format, file: { address, name } }
  }
  return isPast
    ? [document('PDF', 'bill', 'pdf'), document('Excel', 'billExcel', 'xls')]
    : [document('PDF', 'notOutbill', 'pdf'), document('Excel', 'notOutBillExcel', 'xls')]
}

/** Lets the user download the files of a bill, or of what is not billed yet; and look at those he has, or delete them. */
export function useBillFiles(isPast?: boolean) {
  const view = useView()

  async function download({ format, file }: Document, billName: string) {
    const path = await view.still(whileWaiting(downloadDocument(file), `${billName}下载中...`))
    // iPhones show it in the app.
    if (!isPast && format === 'Excel' && systemName() === 'iOS')
      view.open({
        view: 'page/manager/billDownLoad',
        extrasobj: { excelfile: path, titleName: billName },
      })
    else await openFile(path)
  }

  async function remove(path: string, billName: string) {
    try {
      await whileWaiting(deleteFiles(path), '正在删除文件...')
      toast(`${billName}已删除!`)
    } catch {
      toast(`${billName}删除失败!`)
    }
  }

  const { run } = useAction(async (bill: Bill) => {
    const documents = documentsOf(bill, isPast)
    const paths = await whileWaiting(
      Promise.all(documents.map(({ file }) => findDownload(file))),
      '文件检测中...',
    )
    const { billName } = bill
    const there = documents.flatMap(({ format }, at) => {
      const path = paths[at]
      return path ? [{ format, path }] : []
    })
    const steps = [
      ...there.map(({ format, path }) => ({
        text: `查看${format}账单`,
        run: () => whileWaiting(openFile(path), '正在初始化文件...'),
      })),
      ...documents
        .filter((_, at) => !paths[at])
        .map(document => ({
          text: `下载${document.format}账单`,
          run: () => download(document, billName),
        })),
      ...there.map(({ format, path }) => ({
        text: `删除${format}账单`,
        run: () => remove(path, billName),
      })),
    ]
    const chosen = await view.still(choose(steps.map(({ text }) => text)))
    if (chosen !== undefined) await steps[chosen]!.run()
  })
  return run
}
