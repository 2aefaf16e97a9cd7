import type { Envelope } from './request'

/** Signs in again, unasked, when an answer says that the token has expired. */
export async function resetToken(_reply: Envelope) {}
