import type { ScreenTable } from '@/platform/screens'

/** The tables of screens of all areas but the home page. The code of a screen is loaded when the screen opens. */
const tables = import.meta.glob<ScreenTable>(['./*/**/screens.ts', '!./{platform,home}/**'], {
  eager: true,
  import: 'default',
})
export default Object.values(tables)
