import { Refusal } from './request'

// This file is separate from `answers.ts` because the home needs only this part of it.

export const malformedAnswerRefusal = (content: unknown) => new Refusal({ code: 0, content })

/**
 * Returns the list in an answer. The server sends it as a list, as a page, or as an object with numbers as keys; an
 * empty text means an empty list. Throws for any other form.
 */
export function parseList<T>(content: T[] | object | '' | undefined): T[] {
  if (Array.isArray(content)) return content
  if (content === '') return []
  if (typeof content !== 'object' || content === null) throw malformedAnswerRefusal(content)
  if ('list' in content) return parseList(content.list as T[])
  const lines = Object.entries(content)
  if (!lines.length || lines.some(([number]) => !/^\d+$/.test(number))) throw malformedAnswerRefusal(content)
  return lines.map(([, line]) => line as T)
}
