import { readJson } from '@/platform/json'

/** What the page's link says under `dataInfo`, as it came; nothing when it has none. */
export const dataInfo = () => /[?&]dataInfo=(.*)/is.exec(location.href)?.[1]

/**
 * The same as a record. WeChat adds marks of its own behind it, and other apps encode the link once more than they should.
 */
export function linkData<T extends object>(): Partial<T> | undefined {
  let text = dataInfo() ?? ''
  for (let times = 0; times < 2; times++) {
    text = decoded(text)
    const data = readJson<T>(text.slice(0, text.lastIndexOf('}') + 1))
    if (typeof data === 'object') return data
  }
  return undefined
}

/** Names in older links hold "%" as itself. */
function decoded(text: string) {
  try {
    return decodeURIComponent(text.replace(/%(?![\da-f]{2})/gi, '%25'))
  } catch {
    return text
  }
}
