import { visibleMenuItems, moreItem, type MenuItem } from '@/core/app/menu'
import { store } from '@/platform/store'

// Shortcuts that users choose in the application centre. They replace the tiles for the user's role.

declare module '@/platform/store' {
  interface Stored {
    homeApplicationCenter: MenuItem[]
  }
}

/** Returns the shortcuts that the user has chosen, or the default ones. */
export function homeShortcuts() {
  const chosen = store.list('homeApplicationCenter')
  return chosen.length ? chosen : visibleMenuItems('首页应用')
}

export const withoutMoreItem = (items: MenuItem[]) => items.filter(({ title }) => title !== moreItem.title)

export const saveShortcuts = (items: MenuItem[]) =>
  store.set('homeApplicationCenter', [...withoutMoreItem(items), moreItem])
