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

/** From now on nothing comes over the line once the server has been asked for a path; the function that comes back ends it. */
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
