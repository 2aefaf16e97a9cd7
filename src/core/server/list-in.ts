import { Refusal } from './request'

// The home loads this file, and not the rest of `answers.ts`.

export const wrongForm = (content: unknown) => new Refusal({ code: 0, content })

/** A list that the server sends as it is, with its lines numbered, or as a page; an empty text is an empty one. */
export function listIn<T>(content: T[] | object | '' | undefined): T[] {
  if (Array.isArray(content)) return content
  if (content === '') return []
  if (typeof content !== 'object' || content === null) throw wrongForm(content)
  if ('list' in content) return listIn(content.list as T[])
  const lines = Object.entries(content)
  if (!lines.length || lines.some(([number]) => !/^\d+$/.test(number))) throw wrongForm(content)
  return lines.map(([, line]) => line as T)
}
