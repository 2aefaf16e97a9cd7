// Adds the JavaScript functions that the web pages use and phones from before 2022 lack. `npm test` names any that are
// missing here.

function at(this: ArrayLike<unknown>, index: number) {
  return this[index < 0 ? index + this.length : index]
}

for (const { prototype } of [Array, String])
  if (!('at' in prototype)) Object.defineProperty(prototype, 'at', { value: at, writable: true })
