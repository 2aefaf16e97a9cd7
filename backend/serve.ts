import { getRequestListener } from '@hono/node-server'
import { createServer, type Plugin, type ViteDevServer } from 'vite'

/** Serves the stand-in back-end under `/servers/`, beside the app, in development and for the built app's preview. */
export function standIn(): Plugin {
  const listen = (load: () => Promise<Record<string, unknown>>) => {
    let loaded: unknown
    let backend: { fetch: (request: Request) => Response | Promise<Response> }
    return getRequestListener(async request => {
      const module = await load()
      if (module !== loaded) {
        loaded = module
        backend = (module.createBackend as () => typeof backend)()
      }
      return backend.fetch(request)
    })
  }
  const from = (server: ViteDevServer) => () => server.ssrLoadModule('/backend/index.ts')

  return {
    name: 'stand-in-back-end',
    configureServer(server) {
      const answer = listen(from(server))
      server.middlewares.use((request, response, next) =>
        request.url?.startsWith('/servers/') ? void answer(request, response) : next(),
      )
    },
    async configurePreviewServer(preview) {
      const server = await createServer({
        server: { middlewareMode: true, ws: false, watch: null },
        appType: 'custom',
      })
      const answer = listen(from(server))
      preview.middlewares.use((request, response, next) =>
        request.url?.startsWith('/servers/') ? void answer(request, response) : next(),
      )
    },
  }
}
