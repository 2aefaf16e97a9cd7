import type { useView } from '@/platform/use-view'
import type { Rights } from './actions'
import type { OrderDraft } from './draft'

// Who works on an order, and who hands it out.

type View = ReturnType<typeof useView>

/** Sends the workers that the form names, with what the user has changed of the order before. */
export async function dispatch(_view: View, _draft: OrderDraft, _rights: Rights) {}

/** Hands the order over to other dispatchers. */
export async function changeDispatcher(_view: View, _draft: OrderDraft) {}

/** From now on the customer manager does what the dispatch and the delivery centre did. */
export async function changeEdition(_draft: OrderDraft) {}
