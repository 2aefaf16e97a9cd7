import type { Screens } from '@/platform/screens'

/** Every area's table of contents; a screen's own code loads when it opens. */
const tables = import.meta.glob<Screens>(['./*/**/screens.ts', '!./{platform,home}/**'], {
  eager: true,
  import: 'default',
})
export default Object.values(tables)
