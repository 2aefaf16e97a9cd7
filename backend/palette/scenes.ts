/*
 * Builds SVG texts of walls in a given colour and serves them, one by one or as four rooms side by
 * side in a panorama. A request names a drawing, a kind and a colour; `drawings` picks the
 * function, which joins wall, daylight, floor and objects as strings, and `svg` wraps the result.
 * They share a canvas of 400 by 300 units, on which the floor, where there is one, starts at y =
 * 236. SVG paints in the order of the text, so the order of joining decides what covers what.
 */
import { sendDrawing, fullUrl } from '../drawings'
import { htmlPage } from '../html-page'
import type { Area } from '../world'
import { mixColours } from './paints'

// Draws painted walls: close up, in a furnished room, as a mural, and as a panorama.

type Draw = (colour: string) => string

/**
 * The boards reach from y = 236 to the lower edge, with a pale skirting from 226 to 236 above
 * them. Walls of height 236 end exactly where the boards begin. `#0001` and `#0002` are black with
 * little opacity, so they darken the boards without hiding them.
 */
const floor = `<path d="M0 236h400v64H0z" fill="#b98f68"/><path d="M0 236h400v10H0z" fill="#0002"/>
<path d="M60 246 20 300M140 246l-22 54M230 246l6 54M320 246l34 54" stroke="#0001" stroke-width="2"/>
<path d="M0 226h400v10H0z" fill="#fff" opacity=".85"/>`

/**
 * `x` is the middle of the lamp and `drop` the length of its cord. With a drop of 96, the glowing
 * ellipse lies at y = 117.
 */
const lamp = (x: number, drop: number) =>
  `<path d="M${x} 0v${drop}" stroke="#4a4038" stroke-width="2"/><path d="M${x - 22} ${drop + 20}q0-22 22-22t22 22z" fill="#4a4038"/><ellipse cx="${x}" cy="${drop + 21}" rx="22" ry="4" fill="#ffe9ae"/>`

/**
 * `x` is the middle of the pot. The parts are drawn around a point at y = 256, so the pot reaches
 * from 224 to 260 and stands on the floor.
 */
const plant = (x: number) =>
  `<g transform="translate(${x} 256)"><path d="M0-30C-34-52-34-88-16-104-4-84-4-56 0-30 2-66 10-100 32-112 40-84 22-50 0-30-14-56-40-66-52-60-44-40-22-28 0-30z" fill="#5e8a63"/><path d="M-15-32h30l-5 36h-20z" fill="#f1ece4"/></g>`

/** Each kind of room has its own furniture. */
export const roomKinds = ['living', 'bedroom', 'dining', 'study', 'nursery']

/**
 * Each function gets the colour of the wall and mixes it into some of the objects, so that these
 * change with the wall. The names must match `roomKinds`, because drawFurniture looks a kind up
 * without a check.
 */
const furniture: Record<string, Draw> = {
  // The larger picture moves 30 percent from the wall colour towards 3b3340: on a wall of bc9f91,
  // its red is 188 + (59 - 188) * 0.3 = 149, or 95 in hexadecimal. The sofa keeps fixed colours.
  living:
    colour => `${plant(360)}<rect x="150" y="44" width="58" height="74" fill="#fff"/><rect x="156" y="50" width="46" height="62" fill="#${mixColours(colour, '3b3340', 0.3)}"/><circle cx="179" cy="76" r="12" fill="#fff8"/>
<rect x="216" y="60" width="40" height="52" fill="#fff"/><rect x="221" y="65" width="30" height="42" fill="#${mixColours(colour, 'f0b070', 0.6)}"/>
<rect x="74" y="158" width="236" height="66" rx="18" fill="#f3eee7"/><rect x="58" y="184" width="38" height="62" rx="14" fill="#e9e2d8"/><rect x="288" y="184" width="38" height="62" rx="14" fill="#e9e2d8"/>
<rect x="92" y="202" width="200" height="42" rx="8" fill="#faf7f2"/><path d="M192 204v38" stroke="#0001" stroke-width="2"/>
<rect x="104" y="172" width="44" height="40" rx="8" fill="#${mixColours(colour, '2f2a2a', 0.35)}" transform="rotate(-8 126 192)"/><rect x="240" y="174" width="42" height="38" rx="8" fill="#d9a066" transform="rotate(9 261 193)"/>
<ellipse cx="192" cy="274" rx="62" ry="12" fill="#7a5a40"/><path d="M176 262q14-22 28 0z" fill="#fff"/>`,
  // The headboard is the wall colour moved 45 percent towards 4a3a30, the blanket the same colour
  // moved 35 percent towards white. The pillows come after both, so they lie on top.
  bedroom: colour => `${lamp(58, 96)}${lamp(342, 96)}
<rect x="84" y="116" width="232" height="92" rx="16" fill="#${mixColours(colour, '4a3a30', 0.45)}"/><path d="M142 120v84M200 118v88M258 120v84" stroke="#0002" stroke-width="2"/>
<path d="M92 196h216l22 92H70z" fill="#fbf8f3"/><path d="M84 228h232l14 60H70z" fill="#${mixColours(colour, 'ffffff', 0.35)}"/>
<rect x="112" y="168" width="78" height="38" rx="13" fill="#fff"/><rect x="210" y="168" width="78" height="38" rx="13" fill="#fff"/><rect x="168" y="182" width="64" height="30" rx="11" fill="#d9a066"/>
<rect x="34" y="204" width="44" height="50" rx="4" fill="#8a6a4e"/><rect x="322" y="204" width="44" height="50" rx="4" fill="#8a6a4e"/>`,
  // The chair comes last, because it stands in front of the desk.
  study: colour => `${plant(46)}
<path d="M118 62h176v7H118zM118 110h176v7H118z" fill="#8a6a4e"/>
<path d="M128 34h10v28h-10zM142 28h8v34h-8zM200 96h42v14h-42z" fill="#${mixColours(colour, '2c2430', 0.5)}"/><path d="M154 38h12v24h-12zM246 78h10v32h-10zM260 84h9v26h-9z" fill="#d9a066"/><path d="M262 62q-6-26 10-26t10 26z" fill="#fff"/><circle cx="150" cy="98" r="12" fill="#f3eee7"/>
<path d="M92 184h232v10H92z" fill="#8a6a4e"/><path d="M104 194v76M312 194v76" stroke="#6b4f38" stroke-width="6"/>
<rect x="176" y="140" width="72" height="44" rx="4" fill="#3a3f47"/><path d="M164 184h96" stroke="#cfd4da" stroke-width="5"/>
<path d="M286 184v-26l-18-22" fill="none" stroke="#4a4038" stroke-width="4"/><path d="m252 142 22-18 10 12z" fill="#4a4038"/>
<path d="M176 214h64l6 14h-76zM180 204q28-44 56 0z" fill="#f3eee7"/><path d="M208 228v34M186 270l22-10 22 10" fill="none" stroke="#4a4038" stroke-width="4"/>`,
  // The chairs follow the table in the text and so cover its two ends, which they overlap by 4
  // units.
  dining: colour => `${lamp(140, 66)}${lamp(200, 52)}${lamp(260, 66)}${plant(366)}
<path d="M72 190h256v12H72z" fill="#8a6a4e"/><path d="M96 202l-8 76M304 202l8 76" stroke="#6b4f38" stroke-width="7"/>
<path d="M178 190q-10-30 22-34 32 4 22 34z" fill="#f3eee7"/><path d="M190 158q-10-26 4-40M204 156q0-30 14-38M198 156q-2-22-2-44" stroke="#5e8a63" stroke-width="4" fill="none"/><circle cx="194" cy="116" r="8" fill="#e8a2a0"/><circle cx="219" cy="117" r="8" fill="#f4d29a"/>
<ellipse cx="120" cy="189" rx="22" ry="4" fill="#fff"/><ellipse cx="280" cy="189" rx="22" ry="4" fill="#fff"/>
<path d="M32 168q22-16 44 0v58H32zM324 168q22-16 44 0v58h-44z" fill="#${mixColours(colour, '2f2a2a', 0.42)}"/><path d="M36 226v48M72 226v48M328 226v48M364 226v48" stroke="#4a4038" stroke-width="4"/>`,
  // The opening of the tent and the blanket follow the wall colour; the rest is fixed.
  nursery: colour => `<path d="M40 26q80 36 160 4t160 4" fill="none" stroke="#fff" stroke-width="2"/>
<path d="m70 36 12 22 12-16zM128 44l14 20 10-22zM190 34l14 20 10-22zM250 26l14 20 10-18zM310 28l14 22 10-20z" fill="#f4c66a"/>
<path d="M96 84 30 254h132z" fill="#fff"/><path d="M96 110 70 254h52z" fill="#${mixColours(colour, '3b3340', 0.25)}"/><path d="M90 70l14 30M102 70 88 100" stroke="#8a6a4e" stroke-width="4"/>
<rect x="204" y="186" width="172" height="50" rx="10" fill="#faf7f2"/><path d="M198 150h12v100h-12zM368 168h12v82h-12z" fill="#c79a6c"/><rect x="216" y="172" width="48" height="26" rx="10" fill="#f4c66a"/><path d="M270 188h98v48h-98z" fill="#${mixColours(colour, 'ffffff', 0.4)}"/>
<g fill="#b07b52"><circle cx="182" cy="238" r="15"/><circle cx="182" cy="214" r="12"/><circle cx="172" cy="204" r="5"/><circle cx="192" cy="204" r="5"/></g><circle cx="182" cy="218" r="5" fill="#e8cdb0"/>`,
}

/** Daylight falls in from the left. */
const light = `<linearGradient id="light" x2="1" y2=".5"><stop stop-color="#fff" stop-opacity=".2"/><stop offset=".55" stop-color="#fff" stop-opacity="0"/><stop offset="1" stop-opacity=".07"/></linearGradient>`

/** Draws the furniture and the floor of a room. The wall is whatever is drawn behind them. */
export const drawFurniture = (kind: string, colour: string) =>
  `${light}<rect width="400" height="236" fill="url(#light)"/>${floor}${furniture[kind]!(colour)}`

/**
 * `wall` goes over the plain colour but under the daylight, the floor and the furniture, so a
 * finish gets the same light as plain paint.
 */
const drawRoom = (kind: string, colour: string, wall = '') =>
  `<rect width="400" height="300" fill="#${colour}"/>${wall}${drawFurniture(kind, colour)}`

/** The relief of each finish. `grain` is how fine it is across and along the wall, `octaves` how detailed. */
const finishes: Record<string, [grain: string, depth: number, octaves: number]> = {
  velvet: ['.012 .02', 5, 3],
  silk: ['.004 .16', 2.4, 3],
  travertine: ['.012 .11', 3.4, 4],
  sand: ['.55', 1.5, 2],
  concrete: ['.018', 3.4, 5],
  earth: ['.05 .07', 4.2, 5],
  knurled: ['.09 .02', 4, 2],
}

/**
 * Turns noise into a painted surface: feDiffuseLighting reads the noise as heights, scaled by
 * `depth`, and lights them from the upper left. The wall colour enters as the colour of this
 * light, moved 12 percent towards white. That offsets some of the darkening by the slanting light,
 * which leaves flat parts with 1.06 * sin 62°, about 0.94 of it.
 */
const relief = (finish: string, colour: string) => {
  const [grain, depth, octaves] = finishes[finish]!
  // The seed comes from the colour, so a colour keeps its pattern: bc9f91 is 12361617, which
  // leaves 34 when divided by 97. The filter's area is set to exactly the rectangle, because noise
  // fills the whole area and the default one reaches beyond the shape.
  return `<filter id="relief" x="0" y="0" width="1" height="1"><feTurbulence type="fractalNoise" baseFrequency="${grain}" numOctaves="${octaves}" seed="${parseInt(colour, 16) % 97}"/>
<feDiffuseLighting surfaceScale="${depth}" diffuseConstant="1.06" lighting-color="#${mixColours(colour, 'ffffff', 0.12)}"><feDistantLight azimuth="225" elevation="62"/></feDiffuseLighting></filter>`
}

/**
 * The rectangle needs no fill, since the filter doesn't use the picture it is applied to. The
 * height is 300 for a close-up and 236 for a wall that ends at the floor.
 */
const drawFinish = (finish: string, colour: string, height = 300) =>
  `${relief(finish, colour)}<rect width="400" height="${height}" filter="url(#relief)"/>`

/**
 * A mural is drawn on a wall already filled with the colour, and the floor is laid over it
 * afterwards, so its shapes may reach below y = 236. Arches, leaves, mountains and waves mix in
 * the wall colour; rocket, bear and whale ignore it.
 */
const murals: Record<string, Draw> = {
  arches:
    colour => `<path d="M40 236V130a70 70 0 0 1 140 0v106z" fill="#${mixColours(colour, 'c4694a', 0.7)}"/><path d="M66 236V134a44 44 0 0 1 88 0v102z" fill="#${mixColours(colour, 'ffffff', 0.6)}"/>
<circle cx="270" cy="82" r="46" fill="#e9a35c"/><path d="M170 236q70-96 230-70v70z" fill="#${mixColours(colour, '6f8f7f', 0.7)}"/><path d="M250 236q60-60 150-30v30z" fill="#${mixColours(colour, '41625a', 0.7)}"/>`,
  // Five leaves, 86 units apart from x = 30 to 374, lean from -22 to 22 degrees. The odd ones are
  // darker and rooted 26 units higher.
  leaves: colour =>
    [0, 1, 2, 3, 4]
      .map(
        at =>
          `<g transform="translate(${30 + at * 86} ${at % 2 ? 210 : 236}) rotate(${at * 11 - 22}) scale(${1 + (at % 3) * 0.2})" fill="#${mixColours(colour, at % 2 ? '2f6b57' : '6fa27b', 0.75)}"><path d="M0 0C-50-40-46-120 0-160 46-120 50-40 0 0z"/><path d="M0 0v-150M0-40l-26-26M0-40l26-26M0-80l-24-24M0-80l24-24" stroke="#fff8" stroke-width="2"/></g>`,
      )
      .join(''),
  mountains:
    colour => `<circle cx="300" cy="64" r="26" fill="#e2604a"/><path d="M0 236V150l70-70 60 58 62-88 84 104 46-36 78 80v38z" fill="#${mixColours(colour, '4d7f86', 0.45)}"/>
<path d="M0 236v-40l90-46 70 40 90-60 150 76v30z" fill="#${mixColours(colour, '2d5964', 0.7)}"/><path d="M0 168q100-20 200 0t200-8v16q-100 20-200 4T0 184z" fill="#fff" opacity=".55"/>
<path d="m80 60 12 6 12-6M120 44l10 5 10-5" fill="none" stroke="#33444a" stroke-width="3"/>`,
  // The waves start at y = 70, 112, 154 and 196, each covering the lower part of the one before.
  // The list of colours has one entry for each value of `at`, so a fifth wave needs a fifth
  // colour.
  waves: colour =>
    [0, 1, 2, 3]
      .map(
        at =>
          `<path d="M0 ${70 + at * 42}q50-46 100 0t100 0 100 0 100 0v200H0z" fill="#${mixColours(colour, ['9cc9d6', '5fa3bd', '2f7595', '1d4d6b'][at]!, 0.8)}"/>`,
      )
      .join('') + '<circle cx="316" cy="42" r="24" fill="#f4c66a"/>',
  rocket:
    () => `<g fill="#ffe9ae"><circle cx="46" cy="46" r="4"/><circle cx="120" cy="88" r="3"/><circle cx="352" cy="120" r="4"/><circle cx="250" cy="30" r="3"/><circle cx="66" cy="150" r="3"/></g>
<circle cx="318" cy="62" r="34" fill="#f2b56b"/><ellipse cx="318" cy="62" rx="58" ry="10" fill="none" stroke="#fff" stroke-width="5" transform="rotate(-18 318 62)"/>
<g transform="rotate(24 190 110)"><path d="M190 30q34 34 30 96h-60q-4-62 30-96z" fill="#fff"/><circle cx="190" cy="82" r="13" fill="#5fa3bd" stroke="#d8674a" stroke-width="5"/><path d="M160 104l-22 36 24-10zM220 104l22 36-24-10z" fill="#d8674a"/><path d="M176 128h28l-14 40z" fill="#f4c66a"/></g>`,
  bear: () => `<circle cx="322" cy="52" r="24" fill="#ffe9ae"/><path d="M0 200q100-34 200-10t200-14v60H0z" fill="#86b57f"/>
<g fill="#a8764e"><circle cx="160" cy="76" r="20"/><circle cx="236" cy="76" r="20"/><circle cx="198" cy="112" r="56"/><path d="M138 236q0-80 60-80t60 80z"/></g>
<ellipse cx="198" cy="130" rx="26" ry="20" fill="#efd8bd"/><circle cx="178" cy="102" r="6"/><circle cx="218" cy="102" r="6"/><ellipse cx="198" cy="122" rx="9" ry="6"/><path d="M186 136q12 10 24 0" fill="none" stroke="#000" stroke-width="3"/>
<path d="M300 120v-6q0-20 18-20t18 20v6z" fill="#e2604a"/><path d="M318 120v70" stroke="#fff" stroke-width="2"/>`,
  whale: () => `<path d="M0 176q50-20 100 0t100 0 100 0 100 0v60H0z" fill="#4f97b8"/>
<path d="M70 160q10-84 118-78 70 4 94 62 22 0 34-26 20 10 12 36-14 30-48 32-30 24-96 24-96 0-114-50z" fill="#2f6f92"/><path d="M78 176q60 30 150 18-28 18-72 18-60 0-78-36z" fill="#e6f1f5"/><circle cx="120" cy="138" r="6" fill="#fff"/>
<path d="M170 76q-2-30-24-32M170 76q2-30 24-32" fill="none" stroke="#fff" stroke-width="6" stroke-linecap="round"/><g fill="#fff" opacity=".8"><circle cx="320" cy="50" r="18"/><circle cx="342" cy="54" r="14"/><circle cx="300" cy="56" r="12"/></g>`,
}

/**
 * The bench reaches from the wall across the skirting onto the boards, down to y = 264, so it must
 * be drawn after the floor.
 */
const bench = `<path d="M90 214h220v16H90z" fill="#f3eee7"/><path d="M104 230v34M296 230v34" stroke="#6b4f38" stroke-width="6"/><rect x="108" y="188" width="40" height="30" rx="8" fill="#d9a066"/>`

/**
 * The key is the first part of a drawing's path after `palette`, as scenePath writes it. A
 * function returns undefined for a kind it can't draw, such as `attic`, and the route passes this
 * on.
 */
const drawings: Record<string, (kind: string, colour: string) => string | undefined> = {
  room: (kind, colour) => (kind in furniture ? drawRoom(kind, colour) : undefined),
  /** A finish close up. */
  finish: (kind, colour) => (kind in finishes ? drawFinish(kind, colour) : undefined),
  'finished-room': (kind, colour) =>
    kind in finishes ? drawRoom('living', colour, drawFinish(kind, colour, 236)) : undefined,
  // `light` only defines the gradient. The rectangle that uses it comes after the mural, so that
  // daylight falls on the picture as well as on the wall, but before the floor and the bench.
  mural: (kind, colour) =>
    kind in murals
      ? `${light}<rect width="400" height="300" fill="#${colour}"/>${murals[kind]!(colour)}<rect width="400" height="236" fill="url(#light)"/>${floor}${bench}`
      : undefined,
}

/** Returns the path of a drawing. `withFullUrls` makes it a full address. */
export const scenePath = (drawing: string, kind: string, colour: string) =>
  `palette/${drawing}/${kind}/${colour}.svg`

/** Returns the path of a panorama, a page on which the user can look around a room. */
export const panoramaPath = (colour: string) => `palette/panorama/${colour}.html`

/** Returns a record with full addresses in these fields. */
export const withFullUrls = <T extends object>(record: T, ...fields: (keyof T)[]): T => ({
  ...record,
  ...Object.fromEntries(fields.map(field => [field, record[field] && fullUrl(record[field] as string)])),
})

/**
 * Content is placed in units of 400 by 300; the size of 800 by 600 merely doubles it on the page.
 */
export const svg = (content: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 400 300" width="800" height="600">${content}</svg>`

/**
 * `flex: none` keeps the drawings from shrinking to the width of the window, so the row overflows
 * and the body scrolls sideways. In a window 900 high, each room is 1200 wide. The margin of -1px
 * makes neighbours overlap, so that no gap shows between them.
 */
const allAround = `body { display: flex; height: 100vh; margin: 0; overflow: auto hidden; background: #222 }
svg { flex: none; width: auto; height: 100vh; margin-right: -1px }`

export const main: Area = server => {
  // The pattern admits six lower-case hexadecimal digits, the form of colour that mixColours and
  // the seed rely on. `palette/mural/waves/bc9f91.svg` calls the mural function with `waves` and
  // `bc9f91`.
  server.app.get('/palette/:drawing/:kind/:file{[0-9a-f]{6}\\.svg}', context => {
    const { drawing, kind, file } = context.req.param()
    const content = drawings[drawing]?.(kind, file.slice(0, 6))
    return sendDrawing(context, content && svg(content))
  })

  server.app.get('/palette/panorama/:file{[0-9a-f]{6}\\.html}', context => {
    const colour = context.req.param('file').slice(0, 6)
    // The rooms stand inline in one page and repeat the id `light`. This works because the
    // gradient is the same in each of them; a definition that depends on the room would need an id
    // of its own.
    const walls = ['living', 'dining', 'study', 'bedroom'].map(kind => svg(drawRoom(kind, colour)))
    // The script comes after the drawings, because there is nothing to scroll before they are
    // there. It starts the view one window width from the left, so that the user can look both
    // ways.
    return context.html(
      htmlPage(
        '全景图',
        allAround,
        `${walls.join('')}<script>document.body.scrollLeft = innerWidth</script>`,
      ),
    )
  })
}
