import { servicesUrl, sendDrawing } from '../drawings'
import type { Area } from '../world'
import { drawFurniture, svg } from './scenes'

// Draws the pictures of craftsmen: portraits, certificates, and rooms with their work. Every file name gets a picture.

const tones = ['c98f5a', 'a9744a', '8a5a3c', 'd7b58a', '6f7f78', 'b7a99a', 'e6dfd2']

/** Returns a number that is always the same for the same name. */
const numberOf = (name: string) =>
  Array.from(name).reduce((sum, letter) => sum * 31 + letter.charCodeAt(0), 7) % 9973

function drawPortrait(number: number) {
  const skin = ['f0c8a4', 'e6b68f', 'd9a67e'][number % 3]
  const hair = ['2e2a28', '4a3a30', '8b8682'][number % 4] ?? '2e2a28'
  const coat = ['d8232a', '3f6f8f', '5f8a63', 'd99a2b'][number % 4]
  return `<rect width="400" height="300" fill="#eef1f0"/><path d="M110 300q0-92 90-92t90 92z" fill="#${coat}"/><path d="M176 180h48v40q-24 22-48 0z" fill="#${skin}"/>
<ellipse cx="200" cy="136" rx="50" ry="60" fill="#${skin}"/><path d="M148 128q-6-70 52-70t52 70q-12-34-52-34t-52 34z" fill="#${hair}"/>
${number % 2 ? `<path d="M146 96q4-52 54-52t54 52l16 8H130z" fill="#${coat}"/>` : ''}
<circle cx="182" cy="138" r="4"/><circle cx="218" cy="138" r="4"/><path d="M182 164q18 14 36 0" fill="none" stroke="#7a4a3a" stroke-width="4" stroke-linecap="round"/>`
}

const drawCertificate =
  () => `<rect width="400" height="300" fill="#fffaf0"/><rect x="14" y="14" width="372" height="272" fill="none" stroke="#c9a550" stroke-width="6"/>
<text x="200" y="86" font-size="34" font-family="sans-serif" text-anchor="middle" fill="#9c3a35">涂装技能证书</text>
<path d="M70 130h260M70 160h260M70 190h170" stroke="#d8cdb8" stroke-width="8" stroke-linecap="round"/><circle cx="306" cy="224" r="34" fill="#d8232a" opacity=".85"/><path d="m306 202 6 15 16 1-12 10 4 16-14-9-14 9 4-16-12-10 16-1z" fill="#fff"/>`

/** Draws a room with panels of painted wood. */
const drawProject = (number: number) => {
  const tone = tones[number % tones.length]!
  const panels = [0, 1, 2, 3, 4, 5, 6, 7].map(at => `M${at * 50 + 4} 8h42v214h-42z`).join('')
  return `<rect width="400" height="300" fill="#${tone}"/><path d="${panels}" fill="#fff" opacity=".14"/>${drawFurniture(['living', 'bedroom', 'study', 'dining'][number % 4]!, tone)}`
}

const picture = (id: string, number: number) =>
  `<p><img src="/upload/projects/${id}-${number}.jpg" alt=""></p>`

/**
 * Two articles also contain a video or a web page. The app shows it in place of a paragraph such as `video|address|`.
 */
const articleExtras: Record<string, () => string> = {
  22: () => `<p>video|${servicesUrl('/storage/videos/training.mp4')}|</p>`,
  23: () => `<p>webView|${servicesUrl('/storage/cms/articles/4.html')}|</p>`,
}

/** Returns the article about a craftsman's project. Such articles have the ids 21 to 38, 47 and 48. */
export const projectArticle = (id: string) =>
  /^(2[1-9]|3[0-8]|4[78])$/.test(id)
    ? {
        title: '项目实录',
        content: `<p>进场前先做样板，确认颜色和光泽后再大面积施工。</p>${picture(id, 1)}<p>两遍底漆、两遍面漆，每遍之间打磨一次。</p>${picture(id, 2)}${articleExtras[id]?.() ?? ''}`,
      }
    : undefined

const folders = { portrait: drawPortrait, certificate: drawCertificate, projectThumb: drawProject }

export const services: Area = server => {
  for (const [folder, draw] of Object.entries(folders))
    server.app.get(`/storage/app/images/${folder}/:file`, context =>
      sendDrawing(context, svg(draw(numberOf(context.req.param('file'))))),
    )
}

export const content: Area = server =>
  server.app.get('/upload/projects/:file', context =>
    sendDrawing(context, svg(drawProject(numberOf(context.req.param('file'))))),
  )
