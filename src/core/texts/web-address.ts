/** Returns `undefined` for scripts, files and everything else that isn't a web page. */
export function validWebAddress(link: string | null | undefined) {
  try {
    const { protocol, href } = new URL(link ?? '')
    return protocol === 'https:' || protocol === 'http:' ? href : undefined
  } catch {
    return undefined
  }
}

/**
 * Returns the `sandbox` rights of a frame. A page from another server works as usual, but can't reach the app around
 * it.
 */
export function sandboxRights(address: string) {
  const rights = 'allow-scripts allow-forms allow-modals allow-popups allow-popups-to-escape-sandbox'
  // With its own origin, a page from the app's server could remove the sandbox.
  return new URL(address).origin === location.origin ? rights : `${rights} allow-same-origin`
}

/**
 * Returns the link to a page for people outside the app, with the data that the page shows. The page decodes its
 * address twice and cuts it at "&", and WeChat also decodes and encodes it. So characters with a meaning in addresses
 * are escaped in the JSON.
 */
export function linkWithData(page: string, data: object) {
  const escaped = (mark: string) => `\\u00${mark.charCodeAt(0).toString(16)}`
  return `${page}?dataInfo=${JSON.stringify(data).replace(/[%&#+]/g, escaped)}`
}
