/*
 * Serves one workbook with 21 sheets, and a fan picture for each colour family. Both take their
 * colours from paintOf, which computes them from the family's place in `families` and the number
 * of the shade, so no colour is stored. The family's place plus 1001 is its public number, used in
 * sheet names, paint numbers and picture addresses. Reordering `families` therefore renumbers the
 * paints, and reordering `shades` gives their names to other colours.
 */
import { strToU8, zipSync } from 'fflate'
import { sendDrawing } from '../drawings'
import { records, type Area } from '../world'
import { colourFromHue, rgbOf } from './paints'
import { svg } from './scenes'

// The colours of the Durelle brand: a workbook with a sheet for each of the 21 colour families, and a picture of each
// family.

/** The colour families, with their hue in degrees and their saturation. */
const families: [name: string, hue: number, saturation: number][] = [
  ['Rosy Reds', 350, 62],
  ['Warm Reds', 8, 66],
  ['Corals', 16, 68],
  ['Oranges', 28, 74],
  ['Apricots', 34, 60],
  ['Golds', 43, 66],
  ['Yellows', 52, 72],
  ['Limes', 72, 50],
  ['Leaf Greens', 104, 34],
  ['Forest Greens', 146, 32],
  ['Sea Greens', 166, 36],
  ['Teals', 184, 40],
  ['Sky Blues', 202, 52],
  ['Deep Blues', 220, 46],
  ['Indigos', 240, 34],
  ['Violets', 268, 32],
  ['Plums', 305, 28],
  ['Pinks', 334, 52],
  ['Browns', 24, 30],
  ['Warm Greys', 36, 8],
  ['Cool Greys', 212, 8],
]

const shades = [
  'Whisper',
  'Mist',
  'Petal',
  'Veil',
  'Linen',
  'Breeze',
  'Harbour',
  'Garden',
  'Ember',
  'Dusk',
  'Velvet',
  'Night',
]

const paintOf = (family: number, shade: number) => {
  const [, hue, saturation] = families[family]!
  // Each shade is 6 points darker than the one before, from 93 down to 27 for the twelfth, while
  // the hue swings by 0, 3 or 6 degrees. Shade 2 of Rosy Reds has the hue 350 + 6 = 356 and the
  // lightness 93 - 12 = 81. With more than 16 shades, the lightness would fall below zero.
  return colourFromHue((hue + (shade % 3) * 3) % 360, saturation, 93 - shade * 6)
}

/**
 * Headings for the columns A to G. sheetRows fills the first six, so Remark stays empty.
 */
const headings = ['Number', 'Name', 'RGB', 'CSS', 'Hex', 'Brand', 'Remark']

/** Some shades have no name. */
const sheetRows = (family: number) =>
  shades.map((shade, index) => {
    const colour = paintOf(family, index)
    const channels = Object.values(rgbOf(colour)).join(', ')
    // Harbour, at index 6, goes without a name. The others drop the plural s of the family:
    // Whisper and Rosy Reds give Whisper Rosy Red.
    const name = index % 7 === 6 ? '' : `${shade} ${families[family]![0].replace(/s$/, '')}`
    return [
      `${1001 + family}-${index + 1}${'ABC'[index % 3]}`,
      name,
      channels,
      `rgb(${channels})`,
      colour,
      'Durelle',
    ]
  })

const sheet = (lines: string[][]) => {
  // An empty text gives no cell at all. Each cell carries its own reference, such as C8, so the
  // cells after a gap keep their columns. `inlineStr` holds the text in the cell itself, so the
  // workbook needs no table of shared strings.
  const cell = (text: string, column: number, row: number) =>
    text && `<c r="${'ABCDEFG'[column]}${row}" t="inlineStr"><is><t>${text}</t></is></c>`
  const content = lines.map(
    (line, index) =>
      `<row r="${index + 1}">${line.map((text, column) => cell(text, column, index + 1)).join('')}</row>`,
  )
  return `<worksheet xmlns="http://schemas.openxmlformats.org/spreadsheetml/2006/main"><dimension ref="A1:G${lines.length}"/><sheetData>${content.join('')}</sheetData></worksheet>`
}

/**
 * The ids count from rId1 in the order of the list. The workbook points at its sheets by these
 * ids, using the sheet number, so both must be built in the same order.
 */
const relationships = (all: [type: string, target: string][]) =>
  `<Relationships xmlns="http://schemas.openxmlformats.org/package/2006/relationships">${all
    .map(
      ([type, target], index) =>
        `<Relationship Id="rId${index + 1}" Type="http://schemas.openxmlformats.org/officeDocument/2006/relationships/${type}" Target="${target}"/>`,
    )
    .join('')}</Relationships>`

const workbook = records(() => {
  const sheets = families.map(([name], index) => ({ name: `${1001 + index} ${name}`, number: index + 1 }))
  const content = 'application/vnd.openxmlformats-officedocument.spreadsheetml'
  // The keys are paths inside the archive. XML parts count as worksheets by default, so the
  // workbook part needs its Override.
  const files = {
    '[Content_Types].xml': `<Types xmlns="http://schemas.openxmlformats.org/package/2006/content-types"><Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/><Default Extension="xml" ContentType="${content}.worksheet+xml"/><Override PartName="/xl/workbook.xml" ContentType="${content}.sheet.main+xml"/></Types>`,
    '_rels/.rels': relationships([['officeDocument', 'xl/workbook.xml']]),
    'xl/workbook.xml': `<workbook xmlns="http://schemas.openxmlformats.org/spreadsheetml/2006/main" xmlns:r="http://schemas.openxmlformats.org/officeDocument/2006/relationships"><sheets>${sheets
      .map(({ name, number }) => `<sheet name="${name}" sheetId="${number}" r:id="rId${number}"/>`)
      .join('')}</sheets></workbook>`,
    'xl/_rels/workbook.xml.rels': relationships(
      sheets.map(({ number }) => ['worksheet', `worksheets/sheet${number}.xml`]),
    ),
    ...Object.fromEntries(
      sheets.map(({ number }) => [
        `xl/worksheets/sheet${number}.xml`,
        sheet([headings, ...sheetRows(number - 1)]),
      ]),
    ),
  }
  return zipSync(
    Object.fromEntries(
      Object.entries(files).map(([name, text]) => [
        name,
        strToU8(`<?xml version="1.0" encoding="UTF-8"?>${text}`),
      ]),
    ),
  )
})

/** Draws cards with the shades of a colour family, spread like a fan. */
const drawFan = (family: number) =>
  svg(
    `<rect width="400" height="300" fill="#${paintOf(family, 0)}"/>${[1, 2, 3, 4, 5, 6, 7]
      .map(
        shade =>
          `<rect x="160" y="36" width="80" height="230" rx="10" fill="#${paintOf(family, shade)}" stroke="#fff" stroke-width="3" transform="rotate(${shade * 17 - 68} 200 300)"/>`,
      )
      .join('')}`,
  )

export const services: Area = server => {
  server.app.get('/storage/app/durelle/colours.xlsx', context =>
    context.body(workbook(server.world), 200, {
      'Content-Type': 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
    }),
  )
  server.app.get('/storage/app/images/durelle/:file{10[0-2]\\d\\..+}', context => {
    // The pattern admits 1000 to 1029, and `in` then checks the index: 1021 gives 20, the last
    // family, while 1000 gives -1 and 1022 gives 21, which are not found.
    const family = Number(context.req.param('file').slice(0, 4)) - 1001
    return family in families ? sendDrawing(context, drawFan(family)) : context.notFound()
  })
}
