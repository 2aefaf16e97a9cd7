import type { useView } from '@/platform/use-view'
import type { OrderOpener } from './order'
import { artPaintRole } from './roles'

export const maySeeSchedule = () => artPaintRole() !== 'looks'

/** Opens the schedule that shows who works where on which day. If the user came from the schedule, goes back to it. */
export function openSchedule(
  view: ReturnType<typeof useView>,
  { configArtInfo, parentTitle }: Pick<OrderOpener, 'configArtInfo' | 'parentTitle'>,
) {
  if (view.opener === 'artPaintWorkSchedule') view.leave()
  else view.open({ view: 'page/artPaint/artPaintWorkSchedule', extrasobj: { configArtInfo, parentTitle } })
}
