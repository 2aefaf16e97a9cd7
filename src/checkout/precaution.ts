import {
  failureText,
  isConnectionFailureText,
  postAllowingRefusal,
  withFreshToken,
} from '@/core/server/request'
import { me } from '@/core/user'

/**
 * Returns the answer of a check before an order, or nothing if the server can't tell: the order doesn't
 * depend on the check. Throws if the server can't be reached, because nobody would know whether the order has
 * arrived.
 */
export async function runOptionalCheck<T>(ask: () => Promise<T>) {
  try {
    return await withFreshToken(ask)
  } catch (error) {
    // Any quick answer shows that the server can be reached.
    if (isConnectionFailureText(failureText(error)))
      await withFreshToken(() =>
        postAllowingRefusal('/app/user/message/unread/number', me(), { timeout: 10_000 }),
      )
    return undefined
  }
}
