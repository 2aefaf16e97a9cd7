interface Options extends Pick<RequestInit, 'method' | 'headers'> {
  /** Milliseconds for the whole of it. */
  timeout: number
}

/** Sends texts and files as one form. Status 0: no answer came. */
export const upload = (address: string, body: FormData, options: Options) =>
  transfer(address, { method: 'POST', body, ...options }, async answer => ({
    status: answer.status,
    text: await answer.text(),
  })).catch(() => ({ status: 0, text: '' }))

/** The file at an address; nothing when the server did not give it. */
export const download = (address: string, options: Options) =>
  transfer(address, options, async answer => (answer.status === 200 ? answer.blob() : undefined)).catch(
    () => undefined,
  )

async function transfer<T>(
  address: string,
  options: Options & RequestInit,
  read: (answer: Response) => Promise<T>,
) {
  const ending = new AbortController()
  let timer: ReturnType<typeof setTimeout> | undefined
  // The phone's own HTTP client knows no abort: the race ends the wait there.
  const late = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new Error(`No answer from ${address}`)), options.timeout)
  })
  try {
    return await Promise.race([fetch(address, { ...options, signal: ending.signal }).then(read), late])
  } finally {
    clearTimeout(timer)
    ending.abort()
  }
}
