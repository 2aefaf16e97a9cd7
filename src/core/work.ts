import { getCurrentScope, nextTick, onScopeDispose, ref, shallowRef } from 'vue'
import { toast, whileWaiting } from '@/platform/dialogs'
import { failureText } from './request'

interface WorkOptions {
  /** Covers the app with the waiting indicator meanwhile: true, or the text under it. */
  waiting?: boolean | string
  /** What the user reads when the server names no reason. */
  fallback?: string
}

const covered = <T>(work: Promise<T>, waiting: boolean | string = false) =>
  waiting === false ? work : whileWaiting(work, waiting === true ? '' : waiting)

/** Why nothing could be loaded. A toast tells it, unless LoadFailure.vue stands on the page and does. */
export function useFailure(fallback?: string) {
  const failure = ref('')
  const isFailureShown = ref(false)

  function fail(error: unknown) {
    failure.value = failureText(error, fallback) || '加载失败，请重试！'
    // By then the page is drawn.
    void nextTick(() => isFailureShown.value || toast(failure.value))
  }

  return { failure, isFailureShown, fail }
}

export type Load<T> = ReturnType<typeof useLoad<T>>

/**
 * What a screen shows from the server; Loaded.vue draws it. `load` asks again: only the newest answer counts, and none
 * once the component has ended.
 */
export function useLoad<T>(ask: () => Promise<T>, options: WorkOptions & { later?: boolean } = {}) {
  const data = shallowRef<T>()
  const loading = ref(false)
  const { failure, isFailureShown, fail } = useFailure(options.fallback)
  let newest = 0
  if (getCurrentScope()) onScopeDispose(() => void (newest = -1))

  async function load() {
    if (newest < 0) return
    const question = ++newest
    loading.value = true
    failure.value = ''
    try {
      const answer = await covered(ask(), options.waiting)
      if (question === newest) data.value = answer
    } catch (error) {
      if (question === newest) fail(error)
    } finally {
      if (question === newest) loading.value = false
    }
  }

  if (!options.later) void load()
  return { data, loading, failure, isFailureShown, load }
}

/**
 * Something the user sets off. While it runs, `busy` is true and further calls do nothing, so one tap is one order.
 * It goes on when the screen closes. A failure is shown in a toast; the result tells whether all went well.
 */
export function useAction<Args extends unknown[]>(
  action: (...args: Args) => Promise<unknown>,
  options: WorkOptions = {},
) {
  const busy = ref(false)

  async function run(...args: Args): Promise<boolean> {
    if (busy.value) return false
    busy.value = true
    try {
      await covered(action(...args), options.waiting)
      return true
    } catch (error) {
      toast(failureText(error, options.fallback) || '操作失败，请重试！')
      return false
    } finally {
      busy.value = false
    }
  }

  return { busy, run }
}
