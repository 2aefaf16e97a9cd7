/*
 * Composes SVG pictures from a scene, a colour and, except on covers, a number with a caption. The
 * file name alone decides the result: the route reads the article and picture numbers from it, and
 * these select scene and colour. A gif name adds movement, while jpg and png give the same
 * drawing.
 */
import { sendDrawing } from '../drawings'
import { scenes } from '../home/banners'
import type { Area } from '../world'

// Draws the pictures of articles. `school-58.jpg` is the cover of article 58, `school-58-1.jpg` the first picture in
// its text.

type Step = [scene: keyof typeof scenes, words: string]

/**
 * Order and length matter to `articles.ts` too: it passes two numbers that add up to 6 × article +
 * 1. With the 2 added below, the remainder by six is 3, the room.
 */
const steps: Step[] = [
  ['bucket', '开罐先搅匀'],
  ['trowel', '墙面先找平'],
  ['roller', '上下来回滚涂'],
  ['room', '干透后的效果'],
  ['pipes', '隐蔽工程先验收'],
  ['form', '逐项检查签字'],
]
const returns: Step[] = [
  ['bucket', '未开封、包装完好'],
  ['roller', '已调色，或已开封'],
  ['form', '门店验货后，原路退款'],
]
/** The pictures of these articles have no caption, because the text of the article explains them. */
const articlesWithoutCaptions = [53, 54, 61, 62, 63, 64, 65]

const paints = ['#5f8f86', '#e0795b', '#9b8fc4', '#d99a2b', '#4f97c9']

/** Moves an animated picture from side to side. */
const sway =
  '<animateTransform attributeName="transform" type="translate" values="0 0;-14 0;0 0" dur="2s" repeatCount="indefinite"/>'

/**
 * Number 0 means the cover. Article 58 has its cover at step 60 % 6 = 0 and picture 1 at 61 % 6 =
 * 1. Article 3 takes pictures 1 to 3 from `returns`; its cover and later pictures fall back to
 * `steps`.
 */
export function articlePicture(article: number, number = 0, isAnimated = false) {
  const [scene, words] =
    (article === 3 && returns[number - 1]) || steps[(article + number + 2) % steps.length]!
  const hasWords = !articlesWithoutCaptions.includes(article)
  // The colour moves on when the scenes start to repeat: article 58 uses index 3 up to picture 5,
  // then index 4 from picture 6.
  const paint = paints[(article + Math.floor(number / steps.length)) % paints.length]!
  const text = number
    ? `<text x="410" y="62" font-size="26" font-weight="700" fill="${paint}">${number}</text><text x="410" y="336" font-size="22" fill="#3b4048">${words}</text>`
    : ''
  // The view starts at 20 and the caption's baseline is at 336, so a height of 340 shows the
  // caption and 280 crops it.
  const height = hasWords ? 340 : 280
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="${number ? `386 20 390 ${height}` : '450 0 290 290'}" width="${number ? 780 : 290}" height="${number ? 2 * height : 290}" font-family="'PingFang SC','Noto Sans CJK SC','Microsoft YaHei',sans-serif">
<path fill="#f6f3ee" d="M386 0h390v380H386z"/><path fill="${paint}" opacity=".16" d="M386 0h390v300H386z"/>
<g>${scenes[scene](paint, 'Harlund')}${isAnimated ? sway : ''}</g>${text}</svg>`
}

export const services: Area = server =>
  server.app.get('/storage/cms/images/:file{school-\\d+(?:-\\d+)?\\.(?:jpg|png|gif)}', context => {
    const [, article, number, kind] = /^school-(\d+)(?:-(\d+))?\.(.+)$/.exec(context.req.param('file'))!
    return sendDrawing(context, articlePicture(Number(article), Number(number ?? 0), kind === 'gif'))
  })
