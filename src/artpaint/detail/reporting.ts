import type { useView } from '@/platform/use-view'
import type { Rights } from './actions'
import type { OrderDraft } from './draft'

/** Reports what the form says of an inspection, of the work or of a repair. */
export async function report(_view: ReturnType<typeof useView>, _draft: OrderDraft, _rights: Rights) {}
