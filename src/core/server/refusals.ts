import { toast } from '@/platform/dialogs'
import { failureText, Refusal } from './request'

/** What the user reads when the server refuses a request without a reason. */
export const saidIfRefused = <Answer>(sent: Promise<Answer>, reason: string) =>
  sent.catch((error: unknown): never => {
    if (error instanceof Refusal) error.message ||= reason
    throw error
  })

/** Gives nothing when the server refuses a request. `hear` gets the refusal. */
export const unlessRefused = <Answer>(sent: Promise<Answer>, hear?: (refusal: Refusal) => unknown) =>
  sent.catch((error: unknown) => {
    if (!(error instanceof Refusal)) throw error
    hear?.(error)
    return undefined
  })

/** For a part of what a screen needs: when the server refuses it, the user reads why, and all else goes on without. */
export const toldIfRefused = <Answer>(sent: Promise<Answer>) =>
  unlessRefused(sent, refusal => toast(failureText(refusal)))
