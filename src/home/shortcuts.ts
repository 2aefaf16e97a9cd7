import { menuItemsOf, moreItem, type MenuItem } from '@/core/app/menu'
import { store } from '@/platform/store'

// Shortcuts that the user chooses in the application centre, in place of the tiles of his role.

declare module '@/platform/store' {
  interface Stored {
    homeApplicationCenter: MenuItem[]
  }
}

export function homeShortcuts() {
  const chosen = store.list('homeApplicationCenter')
  return chosen.length ? chosen : menuItemsOf('首页应用')
}

export const withoutMore = (items: MenuItem[]) => items.filter(({ title }) => title !== moreItem.title)

export const saveShortcuts = (items: MenuItem[]) =>
  store.set('homeApplicationCenter', [...withoutMore(items), moreItem])
