import { onScopeDispose, ref, watch } from 'vue'
import { deleteLocalFileOrDirectory } from '@/platform/files'

/** The photo of a clock-in or a visit. The phone forgets it once another or none takes its place. */
export function usePhoto() {
  const photo = ref<string>()
  const forget = (path?: string) => path && void deleteLocalFileOrDirectory(path)
  watch(photo, (_, old) => forget(old))
  onScopeDispose(() => forget(photo.value))
  return photo
}
