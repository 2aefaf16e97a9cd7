// Adds JavaScript functions that phones from before 2022 lack, as far as these pages use them. `npm test` names any
// others that the pages use.

function at(this: ArrayLike<unknown>, index: number) {
  return this[index < 0 ? index + this.length : index]
}

for (const { prototype } of [Array, String])
  if (!('at' in prototype)) Object.defineProperty(prototype, 'at', { value: at, writable: true })
