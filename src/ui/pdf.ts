import { getDocument, GlobalWorkerOptions, type PDFPageProxy } from 'pdfjs-dist/legacy/build/pdf.mjs'
import Reader from './pdf-reader?worker'

// Loads the tables for Chinese characters from the app. Only the document itself is downloaded.

class CharacterTables {
  async fetch({ name }: { name: string }) {
    const { pdfCharacterTableAddresses } = await import('./pdf-tables')
    const table = await fetch(pdfCharacterTableAddresses[`/node_modules/pdfjs-dist/cmaps/${name}.bcmap`]!)
    return { cMapData: new Uint8Array(await table.arrayBuffer()), isCompressed: true }
  }
}

/** How much the pages are enlarged: sharp enough on a phone, and small enough for its memory. */
const scale = 1.5

/** Returns the pages of a PDF document. Call `close` at the end: it stops the worker. */
export async function readPdfPages(file: Blob) {
  const data = await new Response(file).arrayBuffer()
  const reader = new Reader()
  const close = () => reader.terminate()
  GlobalWorkerOptions.workerPort = reader
  try {
    const pdf = await getDocument({
      data,
      CMapReaderFactory: CharacterTables,
      isEvalSupported: false,
    }).promise
    const numbers = Array.from({ length: pdf.numPages }, (_, index) => index + 1)
    const pages = await Promise.all(numbers.map(number => pdf.getPage(number)))
    return { pages: pages.map(pageOf), close }
  } catch (error) {
    close()
    throw error
  }
}

function pageOf(page: PDFPageProxy) {
  const viewport = page.getViewport({ scale })
  return {
    width: viewport.width,
    height: viewport.height,
    async draw() {
      const canvas = document.createElement('canvas')
      canvas.width = viewport.width
      canvas.height = viewport.height
      await page.render({ canvasContext: canvas.getContext('2d')!, viewport }).promise
      const picture = await new Promise<Blob | null>(resolve => canvas.toBlob(resolve))
      // Phones free the memory of a canvas late, unless the canvas shrinks.
      canvas.width = 0
      if (!picture) throw new Error('A page is too large to be drawn')
      return picture
    },
  }
}
