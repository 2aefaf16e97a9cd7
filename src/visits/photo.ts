import { onScopeDispose, shallowRef, watch } from 'vue'
import type { Here } from '@/maps/here'
import { deleteLocalFileOrDirectory } from '@/platform/files'

/** A photo that proves a clock-in or a visit: when and where it was taken is written on it. */
export interface Proof {
  path: string
  /** Like "2026-03-05 09:07". */
  time: string
  /** The user can still say that it was at another place near by. */
  place: Here
}

export const dayOf = ({ time }: Proof) => time.slice(0, 10)

/** The photo of a clock-in or a visit. The phone forgets it once another or none takes its place. */
export function usePhoto() {
  const photo = shallowRef<Proof>()
  const forget = (path?: string) => path && void deleteLocalFileOrDirectory(path)
  watch(
    () => photo.value?.path,
    (_, old) => forget(old),
  )
  onScopeDispose(() => forget(photo.value?.path))
  return photo
}
