import { menuItemsOf, moreItem, type MenuItem } from '@/core/menu'
import { store } from '@/platform/store'

// Shortcuts that the user chooses in the application centre, in place of the tiles of his role.

declare module '@/platform/store' {
  interface Stored {
    homeApplicationCenter: MenuItem[]
  }
}

const key = 'homeApplicationCenter'

export function homeShortcuts() {
  const chosen = store.list(key)
  return chosen.length ? chosen : menuItemsOf('首页应用')
}

export const withoutMore = (items: MenuItem[]) => items.filter(({ title }) => title !== moreItem.title)

export const saveShortcuts = (items: MenuItem[]) => store.set(key, [...withoutMore(items), moreItem])
