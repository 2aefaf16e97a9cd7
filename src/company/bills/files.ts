import { downloadDocument, openDocumentMenu } from '@/core/server/documents'
import { settings } from '@/core/app/settings'
import { me } from '@/core/user'
import { useAction } from '@/core/server/work'
import { systemName } from '@/platform/device'
import { coverAppWhile } from '@/platform/dialogs'
import { openFile } from '@/platform/downloads'
import { useView } from '@/platform/use-view'
import type { MonthlyBill } from './bills'

// The PDF and Excel files of a bill. They stay on the phone until the user deletes them.

const formats = [
  {
    format: 'PDF',
    extension: 'pdf',
    ofBill: '/app/bill/down/bill',
    ofUnbilled: '/app/bill/down/notOutbill',
  },
  {
    format: 'Excel',
    extension: 'xls',
    ofBill: '/app/bill/down/billExcel',
    ofUnbilled: '/app/bill/down/notOutBillExcel',
  },
]

/**
 * Returns the files of a past bill, or of the amounts that aren't billed yet. The latter have a different name, so that
 * nobody takes them for the final bill.
 */
function billFiles({ billNo, billName, storeId }: MonthlyBill, isPast?: boolean) {
  const { userId, identityType } = me()
  const asked = isPast ? `billNo=${encodeURIComponent(billNo)}` : `storeId=${storeId}`
  return formats.map(({ format, extension, ofBill, ofUnbilled }) => ({
    format,
    file: {
      address: `${settings.serverUrl}${isPast ? ofBill : ofUnbilled}?userId=${userId}&identityType=${identityType}&${asked}`,
      name: `${billName}${isPast ? '' : '（未出账）'}.${extension}`,
    },
  }))
}

type BillFile = ReturnType<typeof billFiles>[number]

/** Returns a function that lets the user download, view and delete the files of a bill. */
export function useBillDownloads(isPast?: boolean) {
  const view = useView()

  async function download({ format, file }: BillFile, titleName: string) {
    const excelfile = await view.still(coverAppWhile(downloadDocument(file), `${titleName}下载中...`))
    // On iPhones, the app itself shows the Excel file of the amounts that aren't billed yet.
    if (!isPast && format === 'Excel' && systemName() === 'iOS')
      view.open({ view: 'page/manager/billDownLoad', extrasobj: { excelfile, titleName } })
    else await openFile(excelfile)
  }

  const { run } = useAction((bill: MonthlyBill) => {
    const { billName } = bill
    const documents = billFiles(bill, isPast).map(one => ({
      file: one.file,
      name: `${one.format}账单`,
      download: () => download(one, billName),
    }))
    return openDocumentMenu(view, documents, { deletes: billName })
  })
  return run
}
