/**
 * Gives access to the browser's storage without errors. The storage can be full, missing or forbidden by the user.
 * `get` then returns nothing, and `set` returns false.
 */
export function safeStorage(storage: 'localStorage' | 'sessionStorage') {
  function attempt<T>(step: (kept: Storage) => T) {
    try {
      return step(window[storage])
    } catch {
      return undefined
    }
  }
  return {
    get: (key: string) => attempt(kept => kept.getItem(key)),
    set: (key: string, text: string) =>
      attempt(kept => {
        kept.setItem(key, text)
        return true
      }) ?? false,
    remove: (key: string) => attempt(kept => kept.removeItem(key)),
  }
}
