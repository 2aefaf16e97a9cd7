import { readJson } from '@/platform/json'

/** Returns the text after `dataInfo=` in the page's address, still encoded. Returns nothing if there is none. */
export const linkDataText = () => /[?&]dataInfo=(.*)/is.exec(location.href)?.[1]

/**
 * Returns the data in the page's address as a record. WeChat may have added text at the end, and other apps may have
 * encoded the link twice.
 */
export function linkData<T extends object>(): Partial<T> | undefined {
  let text = linkDataText() ?? ''
  for (let times = 0; times < 2; times++) {
    text = decodeText(text)
    const data = readJson<T>(text.slice(0, text.lastIndexOf('}') + 1))
    if (typeof data === 'object') return data
  }
  return undefined
}

/** Decodes a text. In older links, names can contain a "%" that isn't encoded. */
function decodeText(text: string) {
  try {
    return decodeURIComponent(text.replace(/%(?![\da-f]{2})/gi, '%25'))
  } catch {
    return text
  }
}
