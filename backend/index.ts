import { Hono } from 'hono/quick'
import { contextStorage } from 'hono/context-storage'
import { cors } from 'hono/cors'
import { Server, watchRequests, type Area, type World } from './world'

/**
 * The functions that a file in `backend/` can export. Each adds routes to another server; `main` is the company's
 * back-end.
 */
interface AreaFile {
  main?: Area
  content?: Area
  colours?: Area
  partner?: Area
  services?: Area
}

const files = import.meta.glob<AreaFile>(['./**/*.ts', '!./**/*.test.ts'], { eager: true })

/** The paths of each server under `/servers/`. The back-end (`main`) has one path for each run mode of the app. */
const serverPaths = {
  main: ['main', 'test', 'training', 'collection'],
  content: ['content'],
  colours: ['colours'],
  partner: ['partner'],
  services: ['services'],
} as const

export function createBackend({
  now = () => new Date(),
  page = async () => undefined,
}: Partial<Pick<World, 'now' | 'page'>> = {}) {
  const specialAnswers: World['specialAnswers'] = new Map()
  // New ids start here, to differ from the ids of the example data.
  let lastId = 100_000
  const world: World = {
    now,
    page,
    nextId: () => ++lastId,
    log: [],
    faults: [],
    rough: [],
    sessions: new Map(),
    specialAnswers,
    answer(path, how) {
      let release = () => {}
      const released = new Promise<void>(resolve => (release = resolve))
      specialAnswers.set(path, [...(specialAnswers.get(path) ?? []), { ...how, released }])
      return release
    },
  }
  const app = new Hono()
  app.use(contextStorage())
  app.use(cors({ origin: '*', exposeHeaders: ['token'] }))
  app.use('/servers/*', watchRequests(world))
  for (const [name, mounts] of Object.entries(serverPaths) as [keyof AreaFile, readonly string[]][]) {
    const server = new Server(world)
    for (const file of Object.values(files)) file[name]?.(server)
    for (const mount of mounts) app.route(`/servers/${mount}`, server.app)
  }
  app.notFound(context => {
    const message = `未知地址 ${context.req.path}`
    world.faults.push(message)
    return context.json({ code: -1, message, content: null }, 404)
  })
  return { world, fetch: (request: Request) => app.fetch(request) }
}

export type Backend = ReturnType<typeof createBackend>
