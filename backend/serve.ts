/*
 * Passes requests under the back-end's path from Vite's middleware to the back-end, which Vite
 * itself loads from its TypeScript source. Both servers get the same listener from listen;
 * requests to other paths go on to the next middleware.
 */
import { existsSync, readFileSync } from 'node:fs'
import { getRequestListener } from '@hono/node-server'
import { createServer, type Plugin, type ViteDevServer } from 'vite'

/** Serves the stand-in back-end under `/servers/`, in development and in the preview of the built app. */
export function standInPlugin(): Plugin {
  const listen = (server: ViteDevServer) => {
    // Returns undefined if there is no such page, so the caller must handle that case.
    const page = async (name: string) => {
      const path = `/cms/${name}.html`
      const file = server.config.root + path
      return existsSync(file) ? server.transformIndexHtml(path, readFileSync(file, 'utf8')) : undefined
    }
    let loaded: unknown
    let backend: { fetch: (request: Request) => Response | Promise<Response> }
    return getRequestListener(async request => {
      const module = await server.ssrLoadModule('/backend/index.ts')
      // Vite hands out the same module object until a source changes. The back-end and its data
      // therefore last from request to request and start afresh after an edit.
      if (module !== loaded) {
        loaded = module
        backend = (module.createBackend as (options: object) => typeof backend)({ page })
      }
      return backend.fetch(request)
    })
  }

  return {
    name: 'stand-in-back-end',
    configureServer(server) {
      const answer = listen(server)
      server.middlewares.use((request, response, next) =>
        request.url?.startsWith('/servers/') ? void answer(request, response) : next(),
      )
    },
    async configurePreviewServer(preview) {
      // A preview server only serves built files and can't load source modules, so a second Vite
      // server does that, without a port, web socket or file watcher of its own.
      const server = await createServer({
        server: { middlewareMode: true, ws: false, watch: null },
        appType: 'custom',
      })
      const answer = listen(server)
      preview.middlewares.use((request, response, next) =>
        request.url?.startsWith('/servers/') ? void answer(request, response) : next(),
      )
    },
  }
}
