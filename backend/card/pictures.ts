/*
 * Draws the shared card pictures as they are requested, instead of reading image files. The route
 * takes a file name: a single digit selects a room in one of the `paints`, and other names are
 * looked up in `pictures`.
 */
import { drawQrCode } from '../content/codes'
import { sendDrawing } from '../drawings'
import { scenes } from '../home/banners'
import type { Area } from '../world'

// The pictures that all business cards share, on the company's file server.

const paints = [
  '#c9795b',
  '#5f8f86',
  '#9b8fc4',
  '#d99a2b',
  '#4f97c9',
  '#8a6d5b',
  '#6c8c5a',
  '#b5566b',
  '#3c6e91',
]

/**
 * Only the width is fixed, so the height follows from the proportions of `viewBox`.
 */
const picture = (viewBox: string, content: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="${viewBox}" width="900" font-family="sans-serif">${content}</svg>`

const drawRoom = (number: number) => {
  // Numbers start at 1 and must not exceed the length of `paints`; the pattern in the route lets
  // only 1 to 9 through.
  const paint = paints[number - 1]!
  return picture(
    '410 20 340 340',
    `<path fill="#f6f3ee" d="M410 20h340v340H410z"/><path fill="${paint}" opacity=".25" d="M410 20h340v242H410z"/>${scenes.room(paint)}`,
  )
}

/** Draws broad strokes of paint, one above the other. */
const drawStrokes = (width: number, height: number) =>
  picture(
    `0 0 ${width} ${height}`,
    `<path fill="#24272d" d="M0 0h${width}v${height}H0z"/><g stroke-width="${height / 9}" stroke-linecap="round" opacity=".75">${paints
      .slice(0, 6)
      .map(
        (paint, row) =>
          `<path d="M${width * (0.75 - row * 0.1)} ${height * (0.2 + row * 0.12)}L${width * 1.1} ${height * (0.1 + row * 0.12)}" stroke="${paint}"/>`,
      )
      .join('')}</g>`,
  )

const brand = picture(
  '0 0 562 100',
  '<path fill="#24272d" d="M0 0h562v100H0z"/><text x="32" y="60" font-size="28" font-weight="700" fill="#fff">Tintora</text><text x="530" y="58" font-size="19" text-anchor="end" fill="#fff">☎ 028-80000005</text>',
)

const pictures: Record<string, () => string | Promise<string>> = {
  'background.jpg': () => drawStrokes(375, 812),
  'cover.jpg': () => drawStrokes(500, 400),
  'brand.jpg': () => brand,
  'mini-program.png': () => drawQrCode('https://servicewechat.com/colours'),
}

export const services: Area = server =>
  server.app.get('/storage/app/images/businessCard/:file', async context => {
    const file = context.req.param('file')
    // `3.jpg` gives `3`, while `10.jpg` or `cover.jpg` doesn't match and leaves `number`
    // undefined.
    const [, number] = /^([1-9])\.jpg$/.exec(file) ?? []
    // `drawn` is `undefined` for a name that `pictures` doesn't have, and `sendDrawing` receives
    // it like that.
    const drawn = number ? drawRoom(Number(number)) : await pictures[file]?.()
    return sendDrawing(context, drawn)
  })
