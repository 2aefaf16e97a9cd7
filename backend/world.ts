import type { Context } from 'hono'
import { Hono } from 'hono/quick'
import { changeRoughFields, type RoughField } from './rough'

// The stand-in for the company's servers. A world is one running stand-in, with its records in memory. Each area adds
// its routes in a file of its own, and its records with `records`.

export interface World {
  /** The server's time. Tests can set it. */
  now: () => Date
  nextId: () => number
  /** Every request so far, the oldest first. */
  log: LoggedRequest[]
  /** Mistakes in the app's requests: an unknown path, a missing field or an unknown field. */
  faults: string[]
  /** Returns the HTML of a built web page for people outside the app, or undefined if no page has this name. */
  page: (name: string) => Promise<string | undefined>
  /** Changes the answer to the next request of a path. Returns a function that ends the delay of this answer. */
  answer: (path: string, how: SpecialAnswer) => () => void
  /** Fields that are changed in all further answers, to test how the app copes. */
  rough: RoughField[]
  /** By token. */
  sessions: Map<string, Session>
  specialAnswers: Map<string, (SpecialAnswer & { released: Promise<void> })[]>
}

export interface LoggedRequest {
  path: string
  fields: Fields
  token: string | undefined
}

export interface SpecialAnswer {
  /** Milliseconds before the answer. With `Infinity`, the answer waits until the test releases it. */
  delay?: number
  status?: number
  /**
   * Sent in place of the usual answer. A text can simulate an answer that isn't valid JSON. Without `body` and
   * `status`, the usual answer follows after the delay.
   */
  body?: object | string
}

export interface Session {
  userId: number
  identityType: number
  /**
   * The WeChat id from the login. All visitors share one user id; only this id tells from which city a visitor comes.
   */
  openId?: string
}

export type Fields = Record<string, string>

/** Ends a request: the answer has an error message, and a code other than 0. */
export class Refused extends Error {
  constructor(
    message: string,
    readonly code = -1,
    readonly content: unknown = null,
  ) {
    super(message)
  }
}

/** A mistake in the app's request, such as an unknown field. Tests fail after it. */
class Fault extends Refused {}

export const refuse = (message: string, code?: number, content?: unknown): never => {
  throw new Refused(message, code, content)
}

/**
 * Returns a function that keeps separate records for each world, and creates them when they are first needed: `const
 * orders = records(() => new Map())`, then `orders(world)`.
 */
export function records<T>(make: (world: World) => T): (world: World) => T {
  const made = new WeakMap<World, T>()
  return world => {
    if (!made.has(world)) made.set(world, make(world))
    return made.get(world)!
  }
}

/** Returns the record with this id. If there is none, refuses the request with the message `missing`. */
export const findById = <T extends { id: Id }>(all: T[], id: Id | undefined, missing: string): T =>
  all.find(one => String(one.id) === String(id)) ?? refuse(missing)

type Id = number | string

/** The filter lists its choices with commas. An empty filter includes everything. */
export const matchesFilter = (filter = '', value: unknown) =>
  !filter || filter.split(',').includes(String(value))

/** Formats a time in milliseconds as the server does: 2026-01-05 09:30:00. */
export const momentText = (time: number) => new Date(time).toLocaleString('sv')

/** Returns the milliseconds of a text such as 2026-01-05 09:30:00, or undefined for any other text. */
export const parseMoment = (text = '') =>
  /^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/.test(text) ? Date.parse(text) : undefined

/** Formats the day of a time in milliseconds: 2026-01-05. */
export const dayText = (time: number) => new Date(time).toLocaleDateString('sv')

/**
 * Returns whether a day lies in a period, including its first and last day. An empty `first` or `last` sets no limit.
 */
export const isBetween = (day: string, first = '', last = '') => day >= first && (!last || day <= last)

/** Formats the server's present time, or the time some hours ago: 2026-01-05 09:30:00. */
export const serverTimeText = (world: World, hoursAgo = 0) =>
  momentText(world.now().getTime() - hoursAgo * 3_600_000)

export interface Call {
  world: World
  fields: Fields
  json: unknown
  /** Uploaded files by the name of their field. Further files of a field have a number behind the name: `file 1`. */
  files: Record<string, File>
  session: Session
  /** Adds a header to the answer. */
  header: (name: string, value: string) => void
}

interface RouteOptions {
  /**
   * The fields of the request. `name?` may be missing; any other field is refused. A function chooses the fields if a
   * path takes two kinds of requests.
   */
  fields?: string[] | ((sent: Fields) => string[])
  /** The request needs no login. */
  open?: boolean
  /**
   * Web pages for people outside the app may send this request without a token. The caller is then the user whom the
   * request names.
   */
  forPages?: boolean
  takes?: 'form' | 'json' | 'query' | 'upload'
  /**
   * For servers of other companies: returns their answer to a refused request. They send no envelope of code, message
   * and content.
   */
  refusal?: (reason: string) => object
}

export type Area = (server: Server) => void

/** Tells the route that a test has replaced its answer. The route then only checks the request's fields. */
interface WatchedRequest {
  Variables: { isAnswered?: boolean }
}

/** One server of the stand-in, with its routes. */
export class Server {
  readonly app = new Hono<WatchedRequest>()
  constructor(readonly world: World) {}

  route(path: string, options: RouteOptions, handle: (call: Call) => unknown) {
    const { world } = this
    const { fields: names = [], takes = 'form', refusal } = options
    this.app[takes === 'query' ? 'get' : 'post'](path, async context => {
      const { fields, files, json, token } = await readRequest(context)
      const envelope = (answer: object) =>
        context.body(changeRoughFields(world, path, JSON.stringify(answer, writeNull)), 200, {
          'Content-Type': 'application/json',
        })
      try {
        if (takes !== 'json') checkFields(path, fields, typeof names === 'function' ? names(fields) : names)
        if (context.get('isAnswered')) return context.body(null)
        const isPage = options.forPages && token === undefined
        const session = isPage ? sessionFromFields(fields) : world.sessions.get(token ?? '')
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

const sessionFromFields = ({ userId, userID = userId, identityType }: Fields): Session => ({
  userId: Number(userID),
  identityType: Number(identityType),
})

/** Reads the fields, files and token of a request. The body can be read again afterwards. */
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

/** Logs every request. If a test has set an answer for its path, sends it in place of the usual one. */
export const watchRequests =
  (world: World) => async (context: Context<WatchedRequest>, next: () => Promise<void>) => {
    const path = context.req.path.replace(/^\/servers\/\w+/, '')
    const { fields, json, token } = await readRequest(context)
    world.log.push({ path, fields: (json as Fields) ?? fields, token })
    const special = world.specialAnswers.get(path)?.shift()
    if (special?.delay) await Promise.race([special.released, pause(special.delay)])
    if (special?.body === undefined && !special?.status) return next()
    // The route still checks the fields of the request.
    context.set('isAnswered', true)
    await next()
    const { body = '', status = 200 } = special
    context.res = new Response(typeof body === 'string' ? body : JSON.stringify(body), { status })
  }

const pause = (milliseconds: number) =>
  new Promise(resolve => milliseconds < Infinity && setTimeout(resolve, milliseconds))

/**
 * Throws if a request has missing or unknown fields. Also checks a record inside a request, such as a line of an order.
 */
export function checkFields(path: string, fields: object, names: string[]) {
  const known = new Set(names.map(name => name.replace('?', '')))
  const missing = names.filter(name => !name.endsWith('?') && !(name in fields))
  const unknown = Object.keys(fields).filter(name => !known.has(name))
  if (missing.length) throw new Fault(`${path}: 缺少参数 ${missing.join()}`)
  if (unknown.length) throw new Fault(`${path}: 未知参数 ${unknown.join()}`)
}

/** Gives every record all fields that any of the records has, as the real server does. */
export function fillMissingFields<T extends object>(records: T[]): T[] {
  const fields = Object.fromEntries(records.flatMap(Object.keys).map(name => [name, undefined]))
  return records.map(record => ({ ...fields, ...record }))
}

/** Sends `null` for a missing value, as the real server does. */
const writeNull = (_: string, value: unknown) =>
  Array.isArray(value) && value.every(item => item?.constructor === Object)
    ? fillMissingFields(value)
    : (value ?? null)

/** The fields that tell the app whether another page follows. */
type PageFact = 'pages' | 'hasNextPage' | 'total'
export type PageFacts = [PageFact, ...PageFact[]]

/** Returns one page of a list, with those fields about further pages that the real path sends. */
export function pageOf<T>(all: T[], fields: Fields, ...sent: PageFacts) {
  const size = Number(fields.size)
  const page = Number(fields.page)
  if (!(size > 0) || !(page > 0)) refuse('分页参数错误')
  const pages = Math.ceil(all.length / size)
  const facts = { pages, hasNextPage: page < pages, total: all.length }
  const list = all.slice((page - 1) * size, page * size)
  return { list, ...Object.fromEntries(sent.map(name => [name, facts[name]])) }
}
