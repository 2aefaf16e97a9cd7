import { withoutSpaces } from '@/core/texts/format'
import { TransportFailure } from '@/core/server/request'
import { settings } from '@/core/app/settings'
import { download } from '@/platform/transfer'

/** The text that the brand Durelle shows for every family and colour. */
export const durelleIntroduction =
  'This is a durelle color.You can select one area and show your it more infomations'

export interface ColourFamily {
  id: number
  name: string
  /** The address of the family's picture. */
  urlPath: string
}

/** A colour of a family, from the brand's Excel file. */
export interface FamilyColour {
  colorNumber?: string
  name?: string
  /** A CSS colour. */
  rgb?: string
  brandName?: string
}

/**
 * Downloads the brand's Excel file and returns the colours of a family. Each family has a sheet whose name contains the
 * family's id. The first row of a sheet is a heading.
 */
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

/** Returns the colours whose number or name contains the text. Capitals and spaces don't matter. */
export function searchColours(colours: FamilyColour[], text: string) {
  const wanted = withoutSpaces(text).toLowerCase()
  return colours.filter(({ colorNumber = '', name = '' }) =>
    [colorNumber, name].some(part => withoutSpaces(part).toLowerCase().includes(wanted)),
  )
}

const randomChannel = () => Math.floor(255 - 255 * Math.random())

export const randomColour = () => `rgb(${randomChannel()}, ${randomChannel()}, ${randomChannel()})`
