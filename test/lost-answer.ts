import { vi } from 'vitest'

/**
 * Lets the server do what requests to a path ask for, but loses its answers. Returns the function that restores the
 * connection.
 */
export function loseAnswersOf(path: string) {
  const online = fetch
  vi.stubGlobal('fetch', async (...request: Parameters<typeof fetch>) => {
    const answer = await online(...request)
    if (String(request[0]).includes(path)) throw new TypeError('Connection lost')
    return answer
  })
  return () => void vi.stubGlobal('fetch', online)
}

/** Loses all further answers after a request to a path. Returns the function that restores the connection. */
export function breakLineAfter(path: string) {
  const online = fetch
  let isBroken = false
  vi.stubGlobal('fetch', async (...request: Parameters<typeof fetch>) => {
    if (isBroken) throw new TypeError('Connection lost')
    const answer = await online(...request)
    isBroken ||= String(request[0]).includes(path)
    return answer
  })
  return () => void vi.stubGlobal('fetch', online)
}
