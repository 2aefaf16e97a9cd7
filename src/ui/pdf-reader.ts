// Reads documents beside the page, where what `main.ts` adds for older phones does not reach.
import 'core-js/stable'
import 'pdfjs-dist/legacy/build/pdf.worker.min.mjs'
