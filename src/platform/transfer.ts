interface Options extends RequestInit {
  /** Milliseconds for the whole of it. */
  timeout: number
}

/** No answer came in time. */
export class Late extends Error {}

const running = new Set<Promise<unknown>>()
let started = 0

/** Gives how many requests have gone out since the start of the app, but for those that only read. */
export const countTransfers = () => started

/** Calls what only reads: the request that it sends at once isn't counted. */
export function withoutCounting<T>(read: () => T) {
  const before = started
  const answer = read()
  started = before
  return answer
}

export const isTransferring = () => running.size > 0

/** Waits until nothing is being sent, nor what follows at once when an answer comes. */
export async function untilSent() {
  while (isTransferring()) {
    await Promise.allSettled(running)
    await new Promise(resolve => setTimeout(resolve))
  }
}

/** Sends a request and reads its answer; what goes wrong rejects. */
export async function transfer<T>(
  address: string,
  { timeout, ...options }: Options,
  read: (answer: Response) => Promise<T>,
) {
  const ending = new AbortController()
  let timer: ReturnType<typeof setTimeout> | undefined
  // The phone's own HTTP client knows no abort: the race ends the wait there.
  const late = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new Late(`No answer from ${address}`)), timeout)
  })
  const answer = Promise.race([fetch(address, { ...options, signal: ending.signal }).then(read), late])
  running.add(answer)
  started++
  try {
    return await answer
  } finally {
    running.delete(answer)
    clearTimeout(timer)
    ending.abort()
  }
}

/** In bytes a millisecond. A building site often has three times as much. */
const slowestLine = 10

/**
 * Sends texts and files as one form. Beside its time it has what the files take on a weak line: a phone tells nothing of
 * how far it is. Status 0: no answer came.
 */
export const upload = (address: string, body: FormData, { timeout, ...options }: Options) =>
  transfer(
    address,
    { method: 'POST', body, timeout: timeout + sizeOf(body) / slowestLine, ...options },
    async answer => ({ status: answer.status, text: await answer.text() }),
  ).catch(() => ({ status: 0, text: '' }))

const sizeOf = (form: FormData) =>
  [...form.values()].reduce((size, value) => size + (value instanceof Blob ? value.size : 0), 0)

/** The file at an address; nothing when the server did not give it. */
export const download = (address: string, options: Options) =>
  transfer(address, options, async answer => (answer.status === 200 ? answer.blob() : undefined)).catch(
    () => undefined,
  )
