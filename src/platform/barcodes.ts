import { prepareZXingModule, readBarcodes } from 'zxing-wasm/reader'
import wasm from 'zxing-wasm/reader/zxing_reader.wasm?url'

// Import this module only in screens that read barcodes: it is large.

// Loads the library's WebAssembly file from the app. By default, the library fetches it from a public server.
prepareZXingModule({ overrides: { locateFile: () => wasm } })

export interface Barcode {
  /** For example "QRCode" or "EAN13". */
  format: string
  text: string
}

/** Returns the first barcode or QR code in a picture, or nothing if there is none. */
export async function readBarcodeInPicture(
  picture: Blob | ImageData,
  { onlyQr = false } = {},
): Promise<Barcode | undefined> {
  const onlyDarkQr = { formats: ['QRCode' as const], tryInvert: false }
  const [code] = await readBarcodes(picture, { maxNumberOfSymbols: 1, ...(onlyQr && onlyDarkQr) })
  return code?.isValid ? code : undefined
}
