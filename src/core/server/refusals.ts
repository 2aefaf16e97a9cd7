import { Refusal } from './request'

/** What the user reads when the server refuses a request without a reason. */
export const saidIfRefused = <Answer>(sent: Promise<Answer>, reason: string) =>
  sent.catch((error: unknown): never => {
    if (error instanceof Refusal) error.message ||= reason
    throw error
  })
