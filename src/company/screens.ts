import { page } from '@/platform/screens'
import type { Customer, CustomerKind, OtherSeller } from '@/customers/customer'
import type { AuditNumber, AuditStatus } from './audits/audits'
import type { MonthlyBill, BillLine, BillRepayment } from './bills/bills'

/**
 * Store staff pass the company whose credit they open, and the company's seller, if this is not the user. Without these
 * extras, the user sees the credit of the own company.
 */
interface CreditExtras {
  cusInfo?: Pick<Customer, 'cusId'> & { cusType: CustomerKind }
  sellerInfo?: OtherSeller
}

interface AuditExtras {
  audioNo: AuditNumber
  audioStatus: AuditStatus
}

const lists = () => import('./audits/AuditList.vue')
const detail = () => import('./audits/AuditDetail.vue')
const lines = () => import('./audits/AuditLines.vue')
const bill = () => import('./bills/BillPage.vue')

const screens = {
  // Material lists that workers send to their project manager
  'page/order/workerMaterial': page<{ customerId?: number | string }>(
    () => import('./audits/workerMaterial.vue'),
  ),
  'page/order/materialList': page(lines, { of: 'checkout' }),
  'page/worker/workerlistCheck': page(lists, { reader: 'worker' }),
  'page/worker/workerCheckInfo': page<AuditExtras>(detail, { reader: 'worker' }),
  'page/worker/wmaterialCheckList': page<Pick<AuditExtras, 'audioNo'>>(lines, { of: 'worker' }),
  'page/manager/listCheck': page<{ waitCheck?: number | string }>(lists, { reader: 'manager' }),
  'page/manager/listCheckInfo': page<AuditExtras>(detail, { reader: 'manager' }),
  'page/manager/materialCheckList': page<Pick<AuditExtras, 'audioNo'>>(lines, { of: 'manager' }),

  'page/manager/backMoney': page<CreditExtras>(() => import('./backMoney.vue')),

  'page/manager/workerList': page(() => import('./people/workerList.vue')),
  'page/manager/searchWorker': page(() => import('./people/searchWorker.vue')),
  'page/manager/createXZEmployee': page(() => import('./people/createXZEmployee.vue')),

  'page/other/qdrDesginOpinionInfo': page(() => import('./application/qdrDesginOpinionInfo.vue')),
  'page/other/qdrHVXAccountDelegate': page(() => import('./application/qdrHVXAccountDelegate.vue')),
  'page/xzCompany/xzCompany': page(() => import('./application/xzCompany.vue')),

  // Monthly bills of large companies
  'page/manager/billList': page(bill),
  'page/manager/billHistory': page(() => import('./bills/billHistory.vue')),
  'page/manager/billHistoryList': page<Pick<MonthlyBill, 'billNo'>>(bill, { isPast: true }),
  'page/manager/billDownLoad': page<{ excelfile: string; titleName: string }>(
    () => import('./bills/billDownLoad.vue'),
  ),
  /** `content` is the server's answer for the repayment, `lines` are the chosen lines of the bill. */
  'page/manager/payBill': page<{ content: BillRepayment; lines: BillLine[] }, 'ended'>(
    () => import('./bills/payBill.vue'),
  ),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
