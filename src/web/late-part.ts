import { ref, shallowRef, type Component } from 'vue'

/** Loads a part of a page only when the reader opens it. This suits parts that few readers open. */
export function useLazyPart<T extends Component>(load: () => Promise<{ default: T }>) {
  const part = shallowRef<T>()
  const isOpen = ref(false)
  const isLoading = ref(false)
  const failed = ref(false)

  async function open() {
    failed.value = false
    isLoading.value = true
    try {
      part.value ??= (await load()).default
      isOpen.value = true
    } catch {
      failed.value = true
    } finally {
      isLoading.value = false
    }
  }
  return { part, isOpen, isLoading, failed, open }
}
