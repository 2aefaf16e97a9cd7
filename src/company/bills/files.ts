import { downloadDocument, offerDocuments } from '@/core/server/documents'
import { settings } from '@/core/app/settings'
import { me } from '@/core/user'
import { useAction } from '@/core/server/work'
import { systemName } from '@/platform/device'
import { whileWaiting } from '@/platform/dialogs'
import { openFile } from '@/platform/downloads'
import { useView } from '@/platform/use-view'
import type { Bill } from './bills'

// A bill as PDF and Excel files, which stay on the phone until the user deletes them.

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

/** The files of a past bill, or of what is not billed yet: that must not be taken for the bill later on. */
function filesOf({ billNo, billName, storeId }: Bill, isPast?: boolean) {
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

type BillFile = ReturnType<typeof filesOf>[number]

/** Lets the user download the files of a bill, look at those that he has, and delete them. */
export function useBillFiles(isPast?: boolean) {
  const view = useView()

  async function download({ format, file }: BillFile, titleName: string) {
    const excelfile = await view.still(whileWaiting(downloadDocument(file), `${titleName}下载中...`))
    // iPhones show it in the app.
    if (!isPast && format === 'Excel' && systemName() === 'iOS')
      view.open({ view: 'page/manager/billDownLoad', extrasobj: { excelfile, titleName } })
    else await openFile(excelfile)
  }

  const { run } = useAction((bill: Bill) => {
    const { billName } = bill
    const documents = filesOf(bill, isPast).map(one => ({
      file: one.file,
      name: `${one.format}账单`,
      download: () => download(one, billName),
    }))
    return offerDocuments(view, documents, { deletes: billName })
  })
  return run
}
