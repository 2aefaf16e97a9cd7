interface Options extends RequestInit {
  /** In milliseconds, for the request and its whole answer. */
  timeout: number
}

export class RequestTimeout extends Error {}

const running = new Set<Promise<unknown>>()
let sentCount = 0

/** Returns the number of requests since the start of the app that may have changed a record. */
export const sentChangeCount = () => sentCount

/** Calls `read`, which must send its request at once. This request doesn't count as a change. */
export function sendReadOnlyRequest<T>(read: () => T) {
  const before = sentCount
  const answer = read()
  sentCount = before
  return answer
}

export const isSendingRequest = () => running.size > 0

/** Waits until no request is running. Also waits for requests that the app sends at once after an answer. */
export async function waitForRequests() {
  while (isSendingRequest()) {
    await Promise.allSettled(running)
    await new Promise(resolve => setTimeout(resolve))
  }
}

/** Sends a request, and reads its answer with `read`. Throws if either fails or takes too long. */
export async function sendHttpRequest<T>(
  address: string,
  { timeout, ...options }: Options,
  read: (answer: Response) => Promise<T>,
) {
  const abortController = new AbortController()
  let timer: ReturnType<typeof setTimeout> | undefined
  // On a phone, a request can't be aborted: there the timer only ends the waiting.
  const late = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new RequestTimeout(`No answer from ${address}`)), timeout)
  })
  const answer = Promise.race([
    fetch(address, { ...options, signal: abortController.signal }).then(read),
    late,
  ])
  running.add(answer)
  sentCount++
  try {
    return await answer
  } finally {
    running.delete(answer)
    clearTimeout(timer)
    abortController.abort()
  }
}

/** In bytes per millisecond. The connection on a building site is often three times as fast. */
const slowestConnection = 10

/**
 * Sends texts and files as one form. Adds to `timeout` the time that the files need on a slow connection, because a
 * phone doesn't report the progress. Returns status 0 if no answer has come.
 */
export const uploadForm = (address: string, body: FormData, { timeout, ...options }: Options) =>
  sendHttpRequest(
    address,
    { method: 'POST', body, timeout: timeout + sizeOf(body) / slowestConnection, ...options },
    async answer => ({ status: answer.status, text: await answer.text() }),
  ).catch(() => ({ status: 0, text: '' }))

const sizeOf = (form: FormData) =>
  [...form.values()].reduce((size, value) => size + (value instanceof Blob ? value.size : 0), 0)

/** Returns nothing if the server doesn't send the file. */
export const download = (address: string, options: Options) =>
  sendHttpRequest(address, options, async answer =>
    answer.status === 200 ? answer.blob() : undefined,
  ).catch(() => undefined)
