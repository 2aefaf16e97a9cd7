import { page } from '@/platform/screens'
import type { Choice, ChoiceQuestion } from './picker'
import type { Opener, Tile } from './rights'

// Money for activities: filed before, claimed after, and approved both times.

/** The title stands in the header, and tells claims from filings where both can be listed. */
interface ListExtras {
  title?: string
}

interface DetailExtras extends Opener {
  /** The record's id, not that of its approval flow. */
  auditId: number | string
}

interface FormExtras {
  /** A draft to go on with. */
  auditId?: number | string
  /** What it holds becomes a new record. */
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
  /** Those of the kinds that the user may create. */
  'page/Audit/draftList': page<{ createList?: Pick<Tile, 'title'>[] }>(() => import('./lists/draftList.vue')),
  'page/Audit/activityDetails': page<DetailExtras>(detail, filing),
  'page/Audit/reimbursementDetails': page<DetailExtras & { /** The claim's name. */ title?: string }>(
    detail,
    claim,
  ),
  'page/Audit/createActivity': page<FormExtras>(() => import('./filing/createActivity.vue')),
  'page/Audit/createReimbursement': page<FormExtras>(() => import('./claim/createReimbursement.vue')),
  'page/Audit/selectedAuditItem': page<ChoiceQuestion, Choice[]>(() => import('./selectedAuditItem.vue')),
  'page/Audit/selectedFile': page<{ title: string }>(() => import('./selectedFile.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
