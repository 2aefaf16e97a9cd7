import { page } from '@/platform/screens'
import type { ExpenseChoice, ChoiceQuestion } from './picker'
import type { RecordOrigin, ExpenseTile } from './rights'

// Users file an activity to get money for it, and claim the money later. Both need approvals.

/** The title of the header. If a list can show both kinds, "报销" in the title selects claims. */
interface ListExtras {
  title?: string
}

interface DetailExtras extends RecordOrigin {
  /** The id of the record, not of its approval flow. */
  auditId: number | string
}

interface FormExtras {
  /** The id of the draft to continue, or of the record to copy. */
  auditId?: number | string
  /** Creates a new record from a copy of the record in `auditId`. */
  isRepeatEdit?: boolean
}

const filing = { kind: 'filing' }
const claim = { kind: 'claim' }

const list = () => import('./lists/RecordsPage.vue')
const detail = () => import('./detail/RecordPage.vue')

const screens = {
  'page/Audit/auditHome': page(() => import('./auditHome.vue')),
  'page/Audit/activityList': page<ListExtras>(list, { scope: 'own', ...filing }),
  'page/Audit/reimbursementList': page<ListExtras>(list, { scope: 'own', ...claim }),
  'page/Audit/myAuditList': page<ListExtras>(list, { scope: 'audits' }),
  'page/Audit/lookAuditList': page<ListExtras>(list, { scope: 'passed' }),
  'page/Audit/myCreateList': page<ListExtras>(list, { scope: 'own' }),
  /** Shows the drafts of the kinds in `createList`. By default, these are all kinds that the user may create. */
  'page/Audit/draftList': page<{ createList?: Pick<ExpenseTile, 'title'>[] }>(
    () => import('./lists/draftList.vue'),
  ),
  'page/Audit/activityDetails': page<DetailExtras>(detail, filing),
  'page/Audit/reimbursementDetails': page<DetailExtras & { /** The claim's name. */ title?: string }>(
    detail,
    claim,
  ),
  'page/Audit/createActivity': page<FormExtras>(() => import('./filing/createActivity.vue')),
  'page/Audit/createReimbursement': page<FormExtras>(() => import('./claim/createReimbursement.vue')),
  'page/Audit/selectedAuditItem': page<ChoiceQuestion, ExpenseChoice[]>(
    () => import('./selectedAuditItem.vue'),
  ),
  'page/Audit/selectedFile': page<{ title: string }>(() => import('./selectedFile.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
