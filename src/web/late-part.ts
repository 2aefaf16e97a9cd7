import { ref, shallowRef, type Component } from 'vue'

/** A part of a page that few readers open: its code loads when the first one does. */
export function useLatePart<T extends Component>(load: () => Promise<{ default: T }>) {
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
