import { ref, shallowRef, type Component } from 'vue'

/** A part of a page that few readers open: its code loads when the first one does. */
export function useLatePart<T extends Component>(load: () => Promise<{ default: T }>) {
  const part = shallowRef<T>()
  const isOpen = ref(false)
  const failed = ref(false)

  async function open() {
    failed.value = false
    try {
      part.value ??= (await load()).default
      isOpen.value = true
    } catch {
      failed.value = true
    }
  }
  return { part, isOpen, failed, open }
}
