/** The addresses at which the page can show the app's own files, by the paths of these files. */
export const addressByPath = new Map<string, string>()

/** Returns the address of a local picture for `<img>`. Web addresses stay as they are. */
export const fileAddress = (path: string) => addressByPath.get(path) ?? path
