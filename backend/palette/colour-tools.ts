/*
 * Builds pages with a grid of 24 colours, where each colour links to a page that shows it in a
 * room, and draws the pictures that explain two tools. Both areas use the same `paints`, so a
 * change there alters the pages and the pictures together.
 */
import { sendDrawing } from '../drawings'
import { htmlPage } from '../html-page'
import type { Area } from '../world'
import { colourFromHue } from './paints'
import { drawFurniture, svg } from './scenes'

// Small versions of other companies' web pages for choosing colours. Each tool has a page for every colour.

const tools: Record<string, string> = {
  cards: '国际色卡',
  wall: '色彩墙',
  match: '照片配色',
  older: '掌上色卡',
}

/**
 * The first argument runs from 0 to 345 in steps of 15, while the third repeats 62, 70 and 78, so
 * that neighbours differ in more than hue.
 */
const paints = Array.from({ length: 24 }, (_, index) => colourFromHue(index * 15, 44, 62 + (index % 3) * 8))

const style = `nav { display: grid; grid-template-columns: repeat(4, 1fr); gap: 8px }
nav a { height: 64px; border-radius: 8px }
svg { width: 100%; height: auto; border-radius: 10px }`

/**
 * The pattern admits six lower-case hex digits or no colour at all. Keep it strict, because the
 * colour goes into the markup as it is.
 */
export const services: Area = server =>
  server.app.get('/colour-tools/:tool/:colour{[0-9a-f]{6}}?', context => {
    const { tool = '', colour } = context.req.param()
    const title = tools[tool]
    if (!title) return context.notFound()
    const links = paints.map(
      paint =>
        `<a href="/servers/services/colour-tools/${tool}/${paint}" aria-label="${paint}" style="background: #${paint}"></a>`,
    )
    // Without a colour in the address, the page has only its title and the grid.
    const room = colour
      ? `<h2>#${colour}</h2>${svg(`<rect width="400" height="300" fill="#${colour}"/>${drawFurniture('living', colour)}`)}`
      : ''
    return context.html(htmlPage(title, style, `<h1>${title}</h1>${room}<nav>${links.join('')}</nav>`))
  })

/** The pictures that explain two of the tools. They are on the content server. */
const guides: Record<string, string> = {
  '20200811154306_64572.jpg': '点一种颜色，看它上墙的样子',
  '20200811154402_42583.jpg': '拍一张照片，找到最接近的色号',
}

export const content: Area = server =>
  server.app.get('/pub/upload/image/20200811/:file', context => {
    const words = guides[context.req.param('file')]
    // Places the first 12 colours in two rows of six: index 7 is at x 102, y 112.
    const drawing = `<rect width="400" height="300" fill="#fff7ee"/>${paints
      .slice(0, 12)
      .map(
        (paint, index) =>
          `<rect x="${50 + (index % 6) * 52}" y="${60 + Math.floor(index / 6) * 52}" width="42" height="42" rx="8" fill="#${paint}"/>`,
      )
      .join('')}<path d="m206 150 16 44 8-18 20-6z" fill="#333" stroke="#fff" stroke-width="3"/>
<text x="200" y="236" font-size="20" font-family="sans-serif" text-anchor="middle" fill="#5d4a3a">${words}</text>`
    // For an unknown file, `words` is undefined and is passed on in place of the drawing.
    return sendDrawing(context, words && svg(drawing))
  })
