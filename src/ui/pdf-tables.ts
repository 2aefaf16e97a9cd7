/** By these tables of their encoding, Chinese documents name their characters: the address of each, by its file. */
export const tables = import.meta.glob<string>('/node_modules/pdfjs-dist/cmaps/*.bcmap', {
  query: '?url&no-inline',
  import: 'default',
  eager: true,
})
