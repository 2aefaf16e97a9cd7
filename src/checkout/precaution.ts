import { failureText, isCutOff, send, withFreshToken } from '@/core/server/request'
import { me } from '@/core/user'

/**
 * Reads what may speak against an order, and gives nothing where the server can't tell: the order doesn't stand on it. Throws
 * when the server can't be reached at all: nobody would know whether the order has arrived.
 */
export async function readPrecaution<T>(ask: () => Promise<T>) {
  try {
    return await withFreshToken(ask)
  } catch (error) {
    // Any short answer tells that the server can be reached.
    if (isCutOff(failureText(error)))
      await withFreshToken(() => send('/app/user/message/unread/number', me(), { timeout: 10_000 }))
    return undefined
  }
}
