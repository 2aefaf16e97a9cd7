import { alert } from '@/platform/dialogs'
import { openByName, type NamedOptions } from '@/platform/views'
import { openViewWithItem } from './menu-opener'

/**
 * What leads on from the home page and the personal centre: a tile, a row, an icon. It opens the screen named, or the
 * one that the function menu has under its title.
 */
export interface Entry extends Partial<NamedOptions> {
  title: string
  /** A name of Vant's icons. */
  icon?: string
  /** What else can be done there. */
  hints?: string[]
  /** Marks it with a dot. */
  dot?: boolean
  /** Why it doesn't open for this user. */
  closed?: string
  /** In place of opening a screen. */
  run?: () => unknown
}

export function openEntry({ title, closed, run, view, id, extrasobj }: Entry) {
  if (closed) void alert(closed)
  else if (run) run()
  else if (view) openByName({ view, id, extrasobj })
  else openViewWithItem(title)
}
