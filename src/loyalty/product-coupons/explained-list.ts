import { ref } from 'vue'
import { saidIfRefused } from '@/core/server/refusals'
import { useLoad } from '@/core/server/work'

/** `useLoad` for a whole list, with the words that the server may have for an empty one. */
export function useExplainedList<T>(
  ask: () => Promise<{ list: T[]; message?: string }>,
  /** Said when the server refuses it without a reason. */
  refused: () => string,
  options: Parameters<typeof useLoad>[1],
) {
  const message = ref('')
  const list = useLoad(async () => {
    const reply = await saidIfRefused(ask(), refused())
    message.value = reply.message ?? ''
    return reply.list
  }, options)
  return { ...list, message }
}
