import { registerScreens, type Screens } from '@/platform/screens'

/** Every area's table of contents; a screen's own code loads when it opens. */
const tables = import.meta.glob<{ default: Screens }>(['./*/**/screens.ts', '!./platform/**'], {
  eager: true,
})

export const registerAllScreens = () => Object.values(tables).forEach(table => registerScreens(table.default))
