import { registerScreens, type Screens } from '@/platform/screens'

/** Every area's table of contents; a screen's own code loads when it opens. */
const tables = import.meta.glob<Screens>(['./*/**/screens.ts', '!./platform/**'], {
  eager: true,
  import: 'default',
})

export const registerAllScreens = () => Object.values(tables).forEach(registerScreens)
