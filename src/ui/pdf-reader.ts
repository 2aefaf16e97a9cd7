// Reads PDF documents in a worker. On older phones, the worker needs `core-js`, which `main.ts` loads only for the
// page.
import 'core-js/stable'
import 'pdfjs-dist/legacy/build/pdf.worker.min.mjs'
