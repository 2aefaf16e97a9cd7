import {
  failureText,
  isConnectionFailureText,
  postAllowingRefusal,
  readWithFreshToken,
} from '@/core/server/request'
import { me } from '@/core/user'

/**
 * Runs a check before an order, and returns its answer. Returns nothing if only the check fails, because the order can
 * be placed without it. Throws if the server can't be reached: the order would get no answer either, and the user
 * wouldn't know whether it exists.
 */
export async function runOptionalCheck<T>(ask: () => Promise<T>) {
  try {
    return await readWithFreshToken(ask)
  } catch (error) {
    // If the server seems unreachable, sends it a small request. Any answer shows that only the check has failed.
    if (isConnectionFailureText(failureText(error)))
      await readWithFreshToken(() =>
        postAllowingRefusal('/app/user/message/unread/number', me(), { timeout: 10_000 }),
      )
    return undefined
  }
}
