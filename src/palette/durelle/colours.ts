import { withoutSpaces } from '@/core/texts/format'
import { TransportFailure } from '@/core/server/request'
import { settings } from '@/core/app/settings'
import { download } from '@/platform/transfer'

/** The brand's words on every family and colour. */
export const introduction =
  'This is a durelle color.You can select one area and show your it more infomations'

/** One of the brand's colour families. */
export interface ColourFamily {
  id: number
  name: string
  /** The address of its picture. */
  urlPath: string
}

/** A colour of a family, as the brand's workbook lists it. */
export interface FamilyColour {
  colorNumber?: string
  name?: string
  /** A CSS colour. */
  rgb?: string
  brandName?: string
}

/** Under a heading row the workbook has a colour in each row, and for each family a sheet that names its id. */
export async function findFamilyColours(family: number): Promise<FamilyColour[]> {
  const [file, { default: readSheets }] = await Promise.all([
    download(settings.durelleColours, { timeout: 120_000 }),
    import('read-excel-file/universal'),
  ])
  if (!file) throw new TransportFailure('abort')
  const sheets = await readSheets(file, { parseNumber: text => text })
  const rows = sheets.find(({ sheet }) => sheet.includes(String(family)))?.data ?? []
  return rows.slice(1).map(row => {
    const [colorNumber, name, , rgb, , brandName] = row.map(cell => cell?.toString())
    return { colorNumber, name, rgb, brandName }
  })
}

/** Those whose number or name contains the text, whatever its spaces and capitals. */
export function searchColours(colours: FamilyColour[], text: string) {
  const wanted = withoutSpaces(text).toLowerCase()
  return colours.filter(({ colorNumber = '', name = '' }) =>
    [colorNumber, name].some(part => part.toLowerCase().includes(wanted)),
  )
}

const randomChannel = () => Math.floor(255 - 255 * Math.random())

export const randomColour = () => `rgb(${randomChannel()}, ${randomChannel()}, ${randomChannel()})`
