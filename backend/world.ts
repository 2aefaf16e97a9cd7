import type { Context } from 'hono'
import { Hono } from 'hono/quick'
import { roughen, type Roughness } from './rough'

// The stand-in for the company's servers. A world is one running back-end with its records in memory; each area adds
// its routes in a file of its own, and its records through `records`.

export interface World {
  /** The time on the servers; tests set it. */
  now: () => Date
  /** For a new record: an id that no other one has. */
  nextId: () => number
  /** Every request so far, the oldest first. */
  log: LoggedRequest[]
  /** What was wrong with requests that no app should send: an unknown path, a missing or an unknown field. */
  faults: string[]
  /** A web page for people outside the app as it was built, by its name; nothing when there is none. */
  page: (name: string) => Promise<string | undefined>
  /** Makes the next request to a path answer in a way of its own. The function that comes back ends a delay at once. */
  answer: (path: string, how: SpecialAnswer) => () => void
  /** What the answers of some paths have otherwise from now on. */
  rough: Roughness[]
  /** Who is signed in under a token. */
  sessions: Map<string, Session>
  specialAnswers: Map<string, (SpecialAnswer & { released: Promise<void> })[]>
}

export interface LoggedRequest {
  path: string
  fields: Fields
  token: string | undefined
}

export interface SpecialAnswer {
  /** Milliseconds to wait first; Infinity waits until it is ended. */
  delay?: number
  status?: number
  /** An envelope, or a text that is none. Without it the usual answer follows the delay. */
  body?: object | string
}

export interface Session {
  userId: number
  identityType: number
  /** The WeChat identity at the login. It tells apart the visitors of several cities, who share one number. */
  openId?: string
}

export type Fields = Record<string, string>

/** An answer with a code other than 0. */
export class Refused extends Error {
  constructor(
    message: string,
    readonly code = -1,
    readonly content: unknown = null,
  ) {
    super(message)
  }
}

/** The request itself is wrong. */
class Fault extends Refused {}

export const refuse = (message: string, code?: number, content?: unknown): never => {
  throw new Refused(message, code, content)
}

/** Records of an area, made anew for each world: `const orders = records(() => new Map())`, then `orders(world)`. */
export function records<T>(make: (world: World) => T): (world: World) => T {
  const made = new WeakMap<World, T>()
  return world => {
    if (!made.has(world)) made.set(world, make(world))
    return made.get(world)!
  }
}

/** The record with this id; without one the request is refused. */
export const byId = <T extends { id: Id }>(all: T[], id: Id | undefined, missing: string): T =>
  all.find(one => String(one.id) === String(id)) ?? refuse(missing)

type Id = number | string

/** Several choices come in one field, joined by commas; without one all are meant. */
export const isAmong = (chosen = '', value: unknown) => !chosen || chosen.split(',').includes(String(value))

/** A moment in milliseconds as the servers write it, "2026-01-05 09:30:00". */
export const momentText = (time: number) => new Date(time).toLocaleString('sv')

/** The moment that such a text names; nothing for any other text. */
export const momentIn = (text = '') =>
  /^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/.test(text) ? Date.parse(text) : undefined

/** The day of a moment alone, "2026-01-05". */
export const dayText = (time: number) => new Date(time).toLocaleDateString('sv')

/** Whether a day lies between two others, or is one of them. Either can be left open. */
export const isBetween = (day: string, first = '', last = '') => day >= first && (!last || day <= last)

/** The moment that many hours ago. */
export const timeText = (world: World, hoursAgo = 0) =>
  momentText(world.now().getTime() - hoursAgo * 3_600_000)

export interface Call {
  world: World
  fields: Fields
  /** The body of a path that takes JSON. */
  json: unknown
  /** The files of an upload. Further ones under the same name have a number behind it. */
  files: Record<string, File>
  session: Session
  /** Adds a header to the answer. */
  header: (name: string, value: string) => void
}

interface RouteOptions {
  /**
   * The fields a request must have; "name?" for one that may be missing. Any other field is refused. Some paths take
   * two kinds of requests.
   */
  fields?: string[] | ((sent: Fields) => string[])
  /** Paths before a login need no token. */
  open?: boolean
  /** Web pages for people outside the app ask, too: they send no token, and name the user whose link they show. */
  forPages?: boolean
  takes?: 'form' | 'json' | 'query' | 'upload'
  /** Another company's server answers without an envelope, and has a form of its own for refusals. */
  refusal?: (reason: string) => object
}

export type Area = (server: Server) => void

/** What `watch` tells the routes: that the request gets another answer than theirs. */
interface Noted {
  Variables: { isAnswered?: boolean }
}

/** One server: a base address with its routes. */
export class Server {
  readonly app = new Hono<Noted>()
  constructor(readonly world: World) {}

  route(path: string, options: RouteOptions, handle: (call: Call) => unknown) {
    const { world } = this
    const { fields: names = [], takes = 'form', refusal } = options
    this.app[takes === 'query' ? 'get' : 'post'](path, async context => {
      const { fields, files, json, token } = await readRequest(context)
      const envelope = (answer: object) =>
        context.body(roughen(world, path, JSON.stringify(answer, writeNull)), 200, {
          'Content-Type': 'application/json',
        })
      try {
        if (takes !== 'json') checkFields(path, fields, typeof names === 'function' ? names(fields) : names)
        if (context.get('isAnswered')) return context.body(null)
        const isPage = options.forPages && token === undefined
        const session = isPage ? namedIn(fields) : world.sessions.get(token ?? '')
        if (!session && !options.open) refuse('TOKEN过期', 1000)
        const header = (name: string, value: string) => context.header(name, value)
        const none: Session = { userId: 0, identityType: -1 }
        const content = await handle({ world, fields, json, files, session: session ?? none, header })
        if (content instanceof Response) return content
        return refusal ? context.json(content as object) : envelope({ code: 0, message: '', content })
      } catch (error) {
        if (!(error instanceof Refused)) throw error
        if (error instanceof Fault) world.faults.push(error.message)
        if (refusal) return context.json(refusal(error.message))
        return envelope({ code: error.code, message: error.message, content: error.content })
      }
    })
  }
}

const namedIn = ({ userId, userID = userId, identityType }: Fields): Session => ({
  userId: Number(userID),
  identityType: Number(identityType),
})

/** What a request brings; the body can be read again by the next who asks. */
async function readRequest({ req }: Context) {
  const fields: Fields = req.query()
  const files: Record<string, File> = {}
  const type = req.header('Content-Type') ?? ''
  const json: unknown = type.startsWith('application/json') ? await req.json() : undefined
  if (type.includes('form'))
    for (const [name, value] of await req.formData())
      if (typeof value === 'string') fields[name] = value
      else files[name in files ? `${name} ${Object.keys(files).length}` : name] = value
  return { fields, files, json, token: req.header('Authorization') }
}

/** Notes every request, and gives the answer that a test has asked for in place of the usual one. */
export const watch = (world: World) => async (context: Context<Noted>, next: () => Promise<void>) => {
  const path = context.req.path.replace(/^\/servers\/\w+/, '')
  const { fields, json, token } = await readRequest(context)
  world.log.push({ path, fields: (json as Fields) ?? fields, token })
  const special = world.specialAnswers.get(path)?.shift()
  if (special?.delay) await Promise.race([special.released, pause(special.delay)])
  if (special?.body === undefined && !special?.status) return next()
  // Its fields are looked at all the same.
  context.set('isAnswered', true)
  await next()
  const { body = '', status = 200 } = special
  context.res = new Response(typeof body === 'string' ? body : JSON.stringify(body), { status })
}

const pause = (milliseconds: number) =>
  new Promise(resolve => milliseconds < Infinity && setTimeout(resolve, milliseconds))

/** For records within a request, too. */
export function checkFields(path: string, fields: object, names: string[]) {
  const known = new Set(names.map(name => name.replace('?', '')))
  const missing = names.filter(name => !name.endsWith('?') && !(name in fields))
  const unknown = Object.keys(fields).filter(name => !known.has(name))
  if (missing.length) throw new Fault(`${path}: 缺少参数 ${missing.join()}`)
  if (unknown.length) throw new Fault(`${path}: 未知参数 ${unknown.join()}`)
}

/** Gives every record the fields that any of them has, as the real server does. */
export function alike<T extends object>(records: T[]): T[] {
  const fields = Object.fromEntries(records.flatMap(Object.keys).map(name => [name, undefined]))
  return records.map(record => ({ ...fields, ...record }))
}

/** Writes `null` for what a record lacks. */
const writeNull = (_: string, value: unknown) =>
  Array.isArray(value) && value.every(item => item?.constructor === Object) ? alike(value) : (value ?? null)

/** What tells the app that another page follows. */
type PageFact = 'pages' | 'hasNextPage' | 'total'
export type PageFacts = [PageFact, ...PageFact[]]

/** The lines of one page, with those facts beside them that the real path sends. */
export function pageOf<T>(all: T[], fields: Fields, ...sent: PageFacts) {
  const size = Number(fields.size)
  const page = Number(fields.page)
  if (!(size > 0) || !(page > 0)) refuse('分页参数错误')
  const pages = Math.ceil(all.length / size)
  const facts = { pages, hasNextPage: page < pages, total: all.length }
  const list = all.slice((page - 1) * size, page * size)
  return { list, ...Object.fromEntries(sent.map(name => [name, facts[name]])) }
}
