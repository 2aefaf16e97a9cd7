import { prepareZXingModule, readBarcodes } from 'zxing-wasm/reader'
import wasm from 'zxing-wasm/reader/zxing_reader.wasm?url'

// Large: import this module only from a screen that reads codes.

// Unless told otherwise, the reader fetches its second half from a public server.
prepareZXingModule({ overrides: { locateFile: () => wasm } })

export interface Code {
  /** "QRCode", "EAN13", … */
  format: string
  text: string
}

/** The first code in a picture; nothing when there is none. */
export async function readCode(
  picture: Blob | ImageData,
  { onlyQr = false } = {},
): Promise<Code | undefined> {
  const onlyDarkQr = { formats: ['QRCode' as const], tryInvert: false }
  const [code] = await readBarcodes(picture, { maxNumberOfSymbols: 1, ...(onlyQr && onlyDarkQr) })
  return code?.isValid ? code : undefined
}
