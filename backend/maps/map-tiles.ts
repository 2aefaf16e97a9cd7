import { places } from '../company/places'

// Draws the tiles of a map. All shapes depend on the place on the globe, so tiles fit together, and a street stays in
// its place at every zoom level.

const size = 256
const picture = (content: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${size}" height="${size}">${content}</svg>`

/**
 * The kinds of streets. `from` is the first zoom level that shows them. A larger number stands for smaller streets,
 * which are closer together.
 */
const streets = [
  { from: 9, colour: '#f7c873', width: 5 },
  { from: 11, colour: '#fde7a9', width: 4 },
  { from: 13, colour: '#ffffff', width: 4 },
  { from: 15, colour: '#ffffff', width: 3 },
]

/** Returns a number from 0 to 1 that looks random, but is always the same for the same cell. */
const fixedChance = (x: number, y: number) => Math.abs((Math.sin(x * 12.9898 + y * 78.233) * 43758.5453) % 1)

/** Returns how far a street bends. `number` identifies the street, `along` is the place on it. */
const bend = (number: number, along: number) => 0.18 * Math.sin(along * 0.9 + number * 1.7)

export function drawMap(x: number, y: number, z: number) {
  const background = `<rect width="${size}" height="${size}" fill="#f2efe9"/>`
  return picture(
    background + drawParks(x, y, z) + streets.map(street => drawStreets(x, y, z, street)).join(''),
  )
}

function drawParks(x: number, y: number, z: number) {
  const scale = 2 ** (z - 14)
  const cell = size * scale
  let parks = ''
  for (let column = Math.floor(x / scale); column < (x + 1) / scale; column++)
    for (let row = Math.floor(y / scale); row < (y + 1) / scale; row++) {
      const luck = fixedChance(column, row)
      if (z < 11 || luck > 0.3) continue
      const [left, top] = [(column * scale - x) * size, (row * scale - y) * size]
      const colour = luck < 0.08 ? '#aad3df' : '#cfe8c0'
      const [width, height] = [cell * (0.3 + luck), cell * (0.7 - luck)]
      parks += `<rect x="${left + cell * 0.2}" y="${top + cell * 0.2}" width="${width}" height="${height}" rx="${cell * 0.1}" fill="${colour}"/>`
    }
  return parks
}

function drawStreets(x: number, y: number, z: number, { from, colour, width }: (typeof streets)[number]) {
  if (z < from) return ''
  // A tile has three streets at the first zoom level that shows them.
  const scale = 2 ** (z - from) / 3
  const lines: string[] = []
  for (const [across, along, isVertical] of [
    [x, y, true],
    [y, x, false],
  ] as const)
    for (let number = Math.floor(across / scale) - 1; number <= (across + 1) / scale + 1; number++) {
      const points = [0, 0.25, 0.5, 0.75, 1].map(part => {
        const place = (number + bend(number, (along + part) / scale)) * scale - across
        return (isVertical ? [place, part] : [part, place]).map(value => (value * size).toFixed(1)).join()
      })
      lines.push(`M${points.join('L')}`)
    }
  const path = `<path d="${lines.join('')}" fill="none" stroke-linecap="round" stroke`
  return `${path}="#d9d0c3" stroke-width="${width + 1.5}"/>${path}="${colour}" stroke-width="${width}"/>`
}

export function drawPlaceNames(x: number, y: number, z: number) {
  const names = new Map<string, string>()
  for (const { name, city, county, longitude, latitude } of places) {
    const text = z >= 15 ? name : z >= 11 ? county : city
    const sine = Math.sin((latitude * Math.PI) / 180)
    const left = (((longitude + 180) / 360) * 2 ** z - x) * size
    const top = ((0.5 - Math.log((1 + sine) / (1 - sine)) / (4 * Math.PI)) * 2 ** z - y) * size
    // A name at the edge is drawn in both tiles, one half in each.
    const isNear = Math.abs(left - size / 2) < size && Math.abs(top - size / 2) < size
    if (isNear && !names.has(text)) names.set(text, `<text x="${left}" y="${top}">${text}</text>`)
  }
  const style = 'font-family="sans-serif" font-size="12" text-anchor="middle" fill="#555"'
  return picture(
    `<g ${style} stroke="#fff" stroke-width="3" paint-order="stroke">${[...names.values()].join('')}</g>`,
  )
}
