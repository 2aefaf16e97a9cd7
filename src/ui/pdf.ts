import { getDocument, GlobalWorkerOptions } from 'pdfjs-dist/legacy/build/pdf.mjs'
import workerSrc from 'pdfjs-dist/legacy/build/pdf.worker.min.mjs?url'

// Documents are drawn with what the app brings along: nothing is loaded from elsewhere but the document itself.

GlobalWorkerOptions.workerSrc = workerSrc

/** By these tables, Chinese documents name their characters. */
const tables = import.meta.glob<string>('/node_modules/pdfjs-dist/cmaps/*.bcmap', {
  query: '?url&no-inline',
  import: 'default',
  eager: true,
})

class CharacterTables {
  async fetch({ name }: { name: string }) {
    const table = await fetch(tables[`/node_modules/pdfjs-dist/cmaps/${name}.bcmap`]!)
    return { cMapData: new Uint8Array(await table.arrayBuffer()), isCompressed: true }
  }
}

/** Sharp enough on a phone, and small enough for its memory. */
const scale = 1.5

export async function openPdf(file: Blob) {
  const data = await file.arrayBuffer()
  const pdf = await getDocument({ data, CMapReaderFactory: CharacterTables, isEvalSupported: false }).promise
  const numbers = Array.from({ length: pdf.numPages }, (_, index) => index + 1)
  const pages = await Promise.all(numbers.map(number => pdf.getPage(number)))
  return {
    pages: pages.map(page => {
      const viewport = page.getViewport({ scale })
      const { width, height } = viewport
      const draw = async () => {
        const canvas = document.createElement('canvas')
        Object.assign(canvas, { width, height })
        await page.render({ canvasContext: canvas.getContext('2d')!, viewport }).promise
        const picture = await new Promise<Blob | null>(resolve => canvas.toBlob(resolve))
        // Phones give a canvas's memory back late, unless it shrinks.
        canvas.width = 0
        return picture!
      }
      return { width, height, draw }
    }),
    close: () => pdf.destroy(),
  }
}
