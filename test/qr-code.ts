import { readFileSync } from 'node:fs'
import { prepareZXingModule, readBarcodes } from 'zxing-wasm/reader'

prepareZXingModule({
  overrides: { wasmBinary: readFileSync('node_modules/zxing-wasm/dist/reader/zxing_reader.wasm').buffer },
})

/** Reads a QR code on the screen, as a phone does. */
export async function readQrCode(code: Element) {
  const size = Number(code.getAttribute('viewBox')!.split(' ')[2])
  const scale = 4
  const side = size * scale
  const data = new Uint8ClampedArray(side * side * 4).fill(255)
  const paint = (x: number, y: number) => data.fill(0, (y * side + x) * 4, (y * side + x) * 4 + 3)
  // The path draws the dark squares row by row, as in "M3 7h4v1H3z".
  for (const [, from, row, width] of code
    .querySelector('path')!
    .getAttribute('d')!
    .matchAll(/M(\d+)[ ,](\d+) ?h(\d+)/g))
    for (let x = Number(from) * scale; x < (Number(from) + Number(width)) * scale; x++)
      for (let y = Number(row) * scale; y < (Number(row) + 1) * scale; y++) paint(x, y)
  const [found] = await readBarcodes({ data, width: side, height: side, colorSpace: 'srgb' } as ImageData)
  return found?.text
}
