/** What shows each of the app's own files in the page. */
export const addresses = new Map<string, string>()

/** For `<img>`: where the page finds a local picture. Web addresses stay as they are. */
export const fileAddress = (path: string) => addresses.get(path) ?? path
