import { alert } from '@/platform/dialogs'
import { openDestination, type Destination, type Target } from './destinations'

/** What leads on from the home page and the personal centre: a tile, a row, an icon. */
export type Entry = {
  /** A name of Vant's icons. */
  icon?: string
  /** What else can be done there. */
  hints?: string[]
  /** Marks it with a dot. */
  dot?: boolean
  /** Why it doesn't open for this user. */
  closed?: string
} & (
  | { title: Destination; to?: undefined }
  /** The title leads elsewhere from this page, or another one stands for the same screen. */
  | { title: string; to: Destination | Target }
  | { title: string; to?: undefined; closed: string }
)

export function openEntry({ title, closed, to }: Entry) {
  if (closed) void alert(closed)
  else openDestination(to ?? title)
}
