import { expect } from 'vitest'
import { createBackend, type Backend } from '../backend'
import type { Session } from '../backend/world'

export type Question = [
  person: Session,
  path: string,
  fields?: object,
  as?: 'form' | 'json' | 'query' | 'upload',
]

/** Asks the stand-in without the app: as somebody, and for himself unless the fields name another, or `undefined`. */
export async function askBackend(
  { world, fetch }: Backend,
  ...[person, path, fields = {}, as = 'form']: Question
) {
  const token = JSON.stringify(person)
  world.sessions.set(token, person)
  const all: Record<string, unknown> = Object.fromEntries(
    Object.entries({ ...person, ...fields }).filter(([, value]) => value !== undefined),
  )
  const texts = Object.entries(all).map(([name, value]) => [
    name,
    typeof value === 'object' ? JSON.stringify(value) : String(value),
  ])
  const form = new URLSearchParams(texts)
  const upload = new FormData()
  for (const [name, value] of Object.entries(all))
    upload.append(name, value instanceof File ? value : form.get(name)!)
  const headers = { Authorization: token, ...(as === 'json' && { 'Content-Type': 'application/json' }) }
  const request =
    as === 'query'
      ? { headers }
      : { method: 'POST', headers, body: { json: JSON.stringify(all), form, upload }[as] }
  const address = `http://shop/servers/main${path}${as === 'query' ? `?${form}` : ''}`
  return (await fetch(new Request(address, request))).json()
}

/** The same, for a question that must not be refused. */
export async function answerOf(backend: Backend, ...question: Question) {
  const { code, message, content } = await askBackend(backend, ...question)
  expect({ code, message }).toEqual({ code: 0, message: '' })
  return content
}

/** A fresh stand-in with a question that has to be answered, and one that has to be refused. */
export function startBackend() {
  const backend = createBackend()
  return {
    ...backend,
    answer: (...question: Question) => answerOf(backend, ...question),
    refusal: async (...question: Question): Promise<string> =>
      (await askBackend(backend, ...question)).message,
  }
}
