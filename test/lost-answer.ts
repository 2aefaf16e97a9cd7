import { vi } from 'vitest'

/** From now on the server does what a path asks for, and the connection breaks before it has said so. The function that comes back ends it. */
export function loseAnswersOf(path: string) {
  const online = fetch
  vi.stubGlobal('fetch', async (...request: Parameters<typeof fetch>) => {
    const answer = await online(...request)
    if (String(request[0]).includes(path)) throw new TypeError('Connection lost')
    return answer
  })
  return () => void vi.stubGlobal('fetch', online)
}
