import { menuItemsOf, moreItem, type MenuItem } from '@/core/menu'
import { store } from '@/platform/store'

// Shortcuts that the user chooses in the application centre, in place of the tiles of his role.

const key = 'homeApplicationCenter'

export const homeShortcuts = () => store.json<MenuItem[]>(key) ?? menuItemsOf('首页应用')

export const withoutMore = (items: MenuItem[]) => items.filter(({ title }) => title !== moreItem.title)

export const saveShortcuts = (items: MenuItem[]) => store.setJson(key, [...withoutMore(items), moreItem])
