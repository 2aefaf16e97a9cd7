import type { Context } from 'hono'
import { getContext, tryGetContext } from 'hono/context-storage'
import { records, refuse, type Area, type World } from './world'

// Drawings in place of photos, example PDFs, and the pictures that users upload.

const shapes = {
  bucket:
    '<path d="M50 70h100l-9 92H59z"/><path d="M50 70a50 34 0 0 1 100 0" fill="none" stroke="#999" stroke-width="4"/>',
  bag: '<path d="M54 44q46 12 92 0l6 118q-52 10-104 0z"/>',
  tool: '<path d="M36 84h128v46H36z"/><path d="M92 130h16v46H92zM88 40h24v44H88z" fill="#6b5a4a"/>',
  pipe: '<path d="M22 84h156v44H22z"/><ellipse cx="178" cy="106" rx="9" ry="22"/><ellipse cx="178" cy="106" rx="5" ry="15" fill="#0005"/>',
  coil: '<circle cx="100" cy="105" r="72"/><circle cx="100" cy="105" r="52" fill="#fff4"/>',
  fitting:
    '<rect x="40" y="45" width="120" height="120" rx="14"/><path d="M74 136h10v14H74zM116 136h10v14h-10z" fill="#0006"/>',
  board: '<path d="M20 70 150 40l30 100-130 30z"/>',
  card: '<rect x="16" y="56" width="168" height="98" rx="10"/>',
}

export type Shape = keyof typeof shapes

function draw(shape: Shape, colour: string, text: string) {
  const words = text.replace(/[<&]/g, ' ')
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 200 200">
<rect width="200" height="200" fill="#f5f5f3"/>
<g fill="#${colour}">${shapes[shape]}</g>
<rect x="58" y="92" width="84" height="28" rx="4" fill="#fff"/>
<text x="100" y="111" font-family="sans-serif" font-size="14" text-anchor="middle" fill="#333">${words}</text>
</svg>`
}

/**
 * Sends an SVG drawing in place of a photo, even if the address ends in `.png` or `.jpeg`. Without a drawing the answer
 * is 404.
 */
export const sendDrawing = (context: Context, drawing?: string) =>
  drawing ? context.body(drawing, 200, { 'Content-Type': 'image/svg+xml' }) : context.notFound()

/** Returns a PDF of two pages. It leaves out the table of its objects, which PDF readers don't need. */
export function examplePdf(text: string) {
  const pages = [1, 2].flatMap(number => {
    const content = `0.7 0.2 0.2 rg 40 440 320 60 re f 0 g BT /F 20 Tf 40 380 Td (${text} ${number}/2) Tj ET`
    return [
      `<</Type/Page/Parent 2 0 R/MediaBox[0 0 400 560]/Resources<</Font<</F 3 0 R>>>>/Contents ${3 + number * 2} 0 R>>`,
      `<</Length ${content.length}>>stream\n${content}\nendstream`,
    ]
  })
  const objects = [
    '<</Type/Catalog/Pages 2 0 R>>',
    '<</Type/Pages/Kids[4 0 R 6 0 R]/Count 2>>',
    '<</Type/Font/Subtype/Type1/BaseFont/Helvetica>>',
    ...pages,
  ].map((object, index) => `${index + 1} 0 obj\n${object}\nendobj`)
  return ['%PDF-1.4', ...objects, 'trailer<</Root 1 0 R>>', '%%EOF'].join('\n')
}

/**
 * Returns the URL of a file on the stand-in's main server. Outside a request the host is unknown, and the URL is only a
 * path.
 */
function mainServerUrl(path: string) {
  const request = tryGetContext()?.req
  return request ? new URL(`/servers/main/${path}`, request.url).href : `/servers/main/${path}`
}

/**
 * Adds the host to the URL of a picture. URLs in the example data lack it, and the app would take them for local files.
 */
export const fullUrl = (address: string) => mainServerUrl(address.replace(/^.*\/servers\/main\//, ''))

export const fullUrls = (addresses: string) => addresses.split(',').map(fullUrl).join()

/** The colour has six hexadecimal digits, without `#`. */
export const drawingUrl = (shape: Shape, colour: string, text: string) =>
  mainServerUrl(`pictures/${shape}/${colour}/${encodeURIComponent(text)}.svg`)

/** Returns the URL of a path on the servers outside the back-end, such as the company's file storage. */
export const servicesUrl = (path: string) => new URL(`/servers/services${path}`, getContext().req.url).href

export const goodsDocumentUrl = (sku: string) => mainServerUrl(`documents/${sku}.pdf`)

const uploads = records(() => [] as File[])

/** Returns the URL of the picture. Refuses files that aren't pictures. */
export const saveUploadedPicture = (world: World, file?: File) =>
  file?.type.startsWith('image/')
    ? mainServerUrl(`uploads/${uploads(world).push(file)}`)
    : refuse('请上传图片')

export const main: Area = server => {
  server.app.get('/pictures/:shape/:colour{[0-9a-f]{6}}/:file{.+\\.svg}', context => {
    const { shape, colour, file } = context.req.param()
    if (!Object.hasOwn(shapes, shape)) return context.notFound()
    return sendDrawing(context, draw(shape as Shape, colour, file.slice(0, -4)))
  })

  server.app.get('/documents/:file{[0-9A-Z]+\\.pdf}', context =>
    context.body(examplePdf(context.req.param('file').slice(0, -4)), 200, {
      'Content-Type': 'application/pdf',
    }),
  )

  server.route('/app/goods/uploadImg', { fields: ['type'], takes: 'upload' }, ({ world, files }) =>
    saveUploadedPicture(world, files.file),
  )
  server.app.get('/uploads/:number', async context => {
    const file = uploads(server.world)[Number(context.req.param('number')) - 1]
    return file
      ? context.body(await file.arrayBuffer(), 200, { 'Content-Type': file.type })
      : context.notFound()
  })
}
