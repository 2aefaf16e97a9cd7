import { ref } from 'vue'
import { withDefaultReason } from '@/core/server/refusals'
import { useLoad } from '@/core/server/work'

/** Loads a list without pages. `message` is the text that the server may send about an empty list. */
export function useListWithMessage<T>(
  ask: () => Promise<{ list: T[]; message?: string }>,
  /** Used if the server refuses without a reason. */
  refusalText: () => string,
  options: Parameters<typeof useLoad>[1],
) {
  const message = ref('')
  const list = useLoad(async () => {
    const reply = await withDefaultReason(ask(), refusalText())
    message.value = reply.message ?? ''
    return reply.list
  }, options)
  return { ...list, message }
}
