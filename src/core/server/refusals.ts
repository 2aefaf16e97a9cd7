import { toast } from '@/platform/dialogs'
import { failureText, Refusal } from './request'

/** Sets what the user reads if the server refuses a request without a reason. */
export const withDefaultReason = <Answer>(sent: Promise<Answer>, reason: string) =>
  sent.catch((error: unknown): never => {
    if (error instanceof Refusal) error.message ||= reason
    throw error
  })

/** Returns `undefined` if the server refuses a request. `hear` gets the refusal. Other failures are thrown. */
export const answerUnlessRefused = <Answer>(sent: Promise<Answer>, hear?: (refusal: Refusal) => unknown) =>
  sent.catch((error: unknown) => {
    if (!(error instanceof Refusal)) throw error
    hear?.(error)
    return undefined
  })

/**
 * Returns `undefined` if the server refuses a request, and shows the user why. For data that the screen can do without.
 */
export const toastIfRefused = <Answer>(sent: Promise<Answer>) =>
  answerUnlessRefused(sent, refusal => toast(failureText(refusal)))
