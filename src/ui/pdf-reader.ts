// Reads PDF documents in a worker. The worker needs `core-js` for older phones: it doesn't get the one from `main.ts`.
import 'core-js/stable'
import 'pdfjs-dist/legacy/build/pdf.worker.min.mjs'
