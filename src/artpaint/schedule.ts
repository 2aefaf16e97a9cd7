import type { useView } from '@/platform/use-view'
import type { OrderOpener } from './order'
import { partInArtPaint } from './roles'

export const seesSchedule = () => partInArtPaint() !== 'looks'

/** Shows who works where on which day; whoever came from there goes back. */
export function openSchedule(
  view: ReturnType<typeof useView>,
  { configArtInfo, parentTitle }: Pick<OrderOpener, 'configArtInfo' | 'parentTitle'>,
) {
  if (view.opener === 'artPaintWorkSchedule') view.leave()
  else view.open({ view: 'page/artPaint/artPaintWorkSchedule', extrasobj: { configArtInfo, parentTitle } })
}
