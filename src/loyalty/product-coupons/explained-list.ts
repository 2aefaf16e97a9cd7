import { ref } from 'vue'
import { useLoad } from '@/core/work'

/** `useLoad` for a whole list, with the words that the server may have for an empty one. */
export function useExplainedList<T>(
  ask: () => Promise<{ list: T[]; message?: string }>,
  options: Parameters<typeof useLoad>[1],
) {
  const message = ref('')
  const list = useLoad(async () => {
    const reply = await ask()
    message.value = reply.message ?? ''
    return reply.list
  }, options)
  return { ...list, message }
}
