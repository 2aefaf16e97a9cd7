/** The address when it leads to a web page. Scripts, files and everything else that a link can hold are none. */
export function webAddress(link: string | null | undefined) {
  try {
    const { protocol, href } = new URL(link ?? '')
    return protocol === 'https:' || protocol === 'http:' ? href : undefined
  } catch {
    return undefined
  }
}

/** For a frame's `sandbox`: a page from elsewhere works as usual, but reaches nothing of the app around it. */
export function frameRights(address: string) {
  const rights = 'allow-scripts allow-forms allow-modals allow-popups allow-popups-to-escape-sandbox'
  // With its own origin, a page from the app's server could take the sandbox off.
  return new URL(address).origin === location.origin ? rights : `${rights} allow-same-origin`
}

/**
 * The link to a page for people outside the app, with what it shows. That page decodes its address twice and cuts it at
 * "&"; WeChat decodes and encodes it as it likes. So none of what means something there stands in it as itself.
 */
export function linkWithData(page: string, data: object) {
  const escaped = (mark: string) => `\\u00${mark.charCodeAt(0).toString(16)}`
  return `${page}?dataInfo=${JSON.stringify(data).replace(/[%&#+]/g, escaped)}`
}
