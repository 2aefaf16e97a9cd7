/**
 * What the browser keeps for a page. Some keep nothing: the storage is full, missing, or throws where the user forbids it.
 * Then nothing is found, and `set` answers false.
 */
export function keptIn(storage: 'localStorage' | 'sessionStorage') {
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
