import { writeFileSync, writeSync } from 'node:fs'
import { join } from 'node:path'
import { vi } from 'vitest'
import type { RoughField } from '../backend/rough'
import type { World } from '../backend/world'
import { unexpectedErrors } from './setup'

// For `npm run rough`. A test looks at the app again and again, each time with another field of the server's answers
// missing or changed. Each result is compared with the usual one.

/** The result of a look at the app: the texts on the screen, and the amounts that were paid. */
export interface LookResult {
  texts: string[]
  paid?: string
}

type Look = (prepare: (world: World) => void) => Promise<LookResult>

let isLooking = false

/**
 * Prints what goes wrong if fields are missing or changed. Does nothing if this name was tried before, or while another
 * one is being tried.
 */
export async function tryRough(name: string, look: Look) {
  if (isLooking || vi.isFakeTimers() || !isNew(name)) return
  isLooking = true
  const found = await findFaults(look)
    .catch(({ message }: Error): Faults => ({ [message]: {} }))
    .finally(() => (isLooking = false))
  const lines = Object.entries(found).flatMap(([fault, fields]) => [
    `  ${fault}`,
    ...Object.entries(fields).map(([field, rough]) => `    ${field}: ${rough.join(', ')}`),
  ])
  if (lines.length) writeSync(1, `${[name, ...lines].join('\n')}\n`)
}

/** For each fault, the fields that cause it, and how they were changed. */
type Faults = Record<string, Record<string, string[]>>

async function findFaults(look: Look) {
  const answers = new Map<string, object>()
  // Removes the special answers of the test, which may come late or never.
  await look(world => world.specialAnswers.clear())
  const usual = await look(() => recordAnswers(answers))
  const again = await look(() => {})
  const lasting = usual.texts.filter(text => again.texts.includes(text))

  const found: Faults = {}
  for (const { path, field, value } of fieldsOf(answers))
    for (const as of changesFor(value)) {
      const rough: RoughField = {
        path,
        field: as === 'other type' ? field.replaceAll('.0.', '.') : field,
        as,
      }
      unexpectedErrors.splice(0)
      const seen = await look(world => void (world.rough = [rough])).catch(({ message }: Error) => {
        throw new Error(`${message}, with ${path} ${field}: ${as}`)
      })
      const fresh = seen.texts.filter(text => !usual.texts.includes(text))
      const lost = lasting.filter(text => !seen.texts.includes(text) && !text.includes(String(value)))
      const zeros = [seen, usual].map(({ texts }) => texts.filter(isZero).length) as [number, number]
      const isOne = typeof value !== 'object'
      const faults = {
        [`fails: ${String(unexpectedErrors[0]).split('\n', 1)[0]}`]: unexpectedErrors.length,
        [`pays ${seen.paid}, not ${usual.paid}`]: seen.paid && seen.paid !== usual.paid,
        'shows no text for people': fresh.some(text => /undefined|NaN|\[object/.test(text)),
        'shows 0': isOne && zeros[0] > zeros[1],
        [`loses ${lost.length} of ${lasting.length} texts`]:
          isOne && lost.length > Math.max(3, lasting.length * 0.4),
      }
      for (const [fault, isSo] of Object.entries(faults))
        if (isSo) ((found[fault] ??= {})[`${path} ${field}`] ??= []).push(as)
    }
  unexpectedErrors.splice(0)
  return found
}

function isNew(name: string) {
  try {
    writeFileSync(join(process.env.ROUGH!, encodeURIComponent(name)), '', { flag: 'wx' })
    return true
  } catch {
    return false
  }
}

/** Records the first answer of each path. */
function recordAnswers(answers: Map<string, object>) {
  const online = fetch
  vi.stubGlobal('fetch', async (...request: Parameters<typeof fetch>) => {
    const answer = await online(...request)
    const path = new URL(String(request[0]), location.origin).pathname.replace(/^\/servers\/\w+/, '')
    const envelope = await answer
      .clone()
      .json()
      .catch(() => undefined)
    if (envelope?.code === 0 && !answers.has(path)) answers.set(path, envelope)
    return answer
  })
}

/** Returns all fields of the answers. For a list, only those of its first line. */
function fieldsOf(answers: Map<string, object>) {
  const fields: { path: string; field: string; value: unknown }[] = []
  function add(path: string, value: unknown, place: string) {
    if (value === null) return
    fields.push({ path, field: place, value })
    if (Array.isArray(value)) add(path, value[0] ?? null, `${place}.0`)
    else if (typeof value === 'object')
      for (const [name, own] of Object.entries(value)) add(path, own, `${place}.${name}`)
  }
  for (const [path, { content }] of answers as Map<string, { content: unknown }>)
    add(path, content, 'content')
  return fields
}

/** Returns the changes to try for a value. Texts are never tried empty: the app treats most empty texts like `null`. */
function changesFor(value: unknown): RoughField['as'][] {
  if (typeof value === 'number') return ['null', 'empty', 'other type', ...unknown(value < 100)]
  if (typeof value === 'boolean') return ['null', 'other type']
  if (Array.isArray(value)) return ['null', 'empty']
  if (typeof value !== 'string') return ['null']
  return [
    'null',
    ...(Number(value) ? (['other type'] as const) : []),
    ...unknown(/^[A-Z][A-Z_\d]*$/.test(value)),
  ]
}
const unknown = (isCode: boolean): RoughField['as'][] => (isCode ? ['unknown code'] : [])

const isZero = (text: string) => /^-?[¥￥]?\s*-?0(\.0+)?元?$/.test(text)

/** Returns the texts in an element, including those in its fields. */
export function textsIn(element: Element | null) {
  if (!element) return []
  const fields = Array.from(
    element.querySelectorAll<HTMLInputElement>('input, textarea'),
    ({ value }) => value,
  )
  const walker = document.createTreeWalker(element, NodeFilter.SHOW_TEXT)
  const texts: string[] = []
  while (walker.nextNode()) texts.push(walker.currentNode.textContent!.trim())
  return [...texts, ...fields].filter(Boolean)
}
