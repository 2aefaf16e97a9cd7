import { alert } from '@/platform/dialogs'
import { openDestination, type Destination, type Target } from './destinations'

/** A tile, a row or an icon on the home or in the personal centre. */
export type MenuEntry = {
  /** The name of one of Vant's icons. */
  icon?: string
  /** Small texts below the title, such as further functions of the screen. */
  hints?: string[]
  dot?: boolean
  /** The reason why this user can't open the screen. A tap shows it. */
  closed?: string
} & (
  | { title: Destination; to?: undefined }
  /** Set `to` if the title isn't a destination, or if it should lead to another one here. */
  | { title: string; to: Destination | Target }
  | { title: string; to?: undefined; closed: string }
)

export function openMenuEntry({ title, closed, to }: MenuEntry) {
  if (closed) void alert(closed)
  else openDestination(to ?? title)
}
