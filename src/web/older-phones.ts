// Adds what phones before 2022 lack of the language, as far as these pages use it. `npm test` names what is still missing.

function at(this: ArrayLike<unknown>, index: number) {
  return this[index < 0 ? index + this.length : index]
}

for (const { prototype } of [Array, String])
  if (!('at' in prototype)) Object.defineProperty(prototype, 'at', { value: at, writable: true })
