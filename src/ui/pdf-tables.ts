/**
 * The addresses of the tables that turn the codes in Chinese PDF documents into characters, by the path of
 * their file.
 */
export const pdfCharacterTableAddresses = import.meta.glob<string>('/node_modules/pdfjs-dist/cmaps/*.bcmap', {
  query: '?url&no-inline',
  import: 'default',
  eager: true,
})
