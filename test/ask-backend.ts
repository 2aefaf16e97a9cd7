import { expect } from 'vitest'
import { createBackend, type Backend } from '../backend'
import type { Session } from '../backend/world'

export type BackendRequest = [
  person: Session,
  path: string,
  fields?: object,
  as?: 'form' | 'json' | 'query' | 'upload',
]

/**
 * Sends a request to the stand-in without the app, as this person. The ids of the person are added to `fields`. A field
 * with the value `undefined` is left out.
 */
export async function askBackend(
  { world, fetch }: Backend,
  ...[person, path, fields = {}, as = 'form']: BackendRequest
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

/** Sends a request that must not be refused, and returns the content of the answer. */
export async function expectAnswer(backend: Backend, ...question: BackendRequest) {
  const { code, message, content } = await askBackend(backend, ...question)
  expect({ code, message }).toEqual({ code: 0, message: '' })
  return content
}

/**
 * Starts a new stand-in. `answer` sends a request that must not be refused. `refusal` returns the message of a refused
 * one.
 */
export function startBackend() {
  const backend = createBackend()
  return {
    ...backend,
    answer: (...question: BackendRequest) => expectAnswer(backend, ...question),
    refusal: async (...question: BackendRequest): Promise<string> =>
      (await askBackend(backend, ...question)).message,
  }
}
