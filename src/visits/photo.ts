import { onScopeDispose, shallowRef, watch } from 'vue'
import type { UserLocation } from '@/maps/here'
import { tryToDeleteFiles } from '@/platform/files'

/** A photo that proves a clock-in or a visit. Its time and place are written on it. */
export interface ClockInPhoto {
  path: string
  /** Like "2026-03-05 09:07". */
  time: string
  /** Where the photo was taken. The user can still choose another place near by. */
  place: UserLocation
}

export const photoDay = ({ time }: ClockInPhoto) => time.slice(0, 10)

/**
 * Holds the photo of a clock-in or visit. Deletes the photo's file when the photo is replaced or removed, or the screen
 * closes.
 */
export function useTemporaryPhoto() {
  const photo = shallowRef<ClockInPhoto>()
  const forget = (path?: string) => path && void tryToDeleteFiles(path)
  watch(
    () => photo.value?.path,
    (_, old) => forget(old),
  )
  onScopeDispose(() => forget(photo.value?.path))
  return photo
}
