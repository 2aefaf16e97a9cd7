import { toast } from '@/platform/dialogs'
import { Ended } from '@/platform/ended'
import type { Load } from './work'

interface Followed {
  /** What of the record the user's next step stands on. */
  seen: () => unknown
  /** What he reads when others have changed it. */
  text: string
  /** Says so to the other screens that show it. */
  tellOthers: () => void
}

/**
 * Loads a record before the user does something with it. The action ends when others have gone on with it, and when nobody
 * knows: he looks at it again first.
 */
export async function catchUp(
  { load, failure }: Pick<Load<unknown>, 'load' | 'failure'>,
  { seen, text, tellOthers }: Followed,
) {
  const before = JSON.stringify(seen())
  await load()
  if (failure.value) throw new Ended()
  if (JSON.stringify(seen()) === before) return
  toast(text)
  tellOthers()
  throw new Ended()
}
