/*
 * Lists seven picture cards for the app and serves the ten pictures they name. A card holds bare
 * names such as ALL_03; the list route turns them into addresses, and the picture route reads the
 * number back from the address to find the drawing. The order of `pictures` must therefore fit the
 * numbers in the cards.
 */
import { servicesUrl, sendDrawing } from '../drawings'
import { records, type Area } from '../world'
import { drawFurniture, svg } from './scenes'

// The page about love and paint: a column of pictures. On some of them, the user can try three colours.

const words = (lines: [size: number, text: string][], colour: string) => {
  // `y` is carried from line to line, so the lines must be built in order. Each baseline lies 1.5
  // times its own size below the last: sizes 34 and 26 give 110 + 51 = 161 and 161 + 39 = 200.
  let y = 110
  return lines
    .map(
      ([size, text]) =>
        `<text x="200" y="${(y += size * 1.5)}" font-size="${size}" fill="#${colour}">${text}</text>`,
    )
    .join('')
}

const drawPage = (ground: string, colour: string, lines: [size: number, text: string][]) =>
  svg(`<rect width="400" height="300" fill="#${ground}"/><path d="M200 96c-44-30-56-48-40-66 14-14 32-8 40 8 8-16 26-22 40-8 16 18 4 36-40 66z" fill="#${colour}" opacity=".85"/>
<g font-family="'PingFang SC','Noto Sans CJK SC','Microsoft YaHei',sans-serif" text-anchor="middle">${words(lines, colour)}</g>`)

/** The rooms are drawn without a wall, so that the colour of the page shows through. */
const pictures = [
  drawPage('f6e4df', 'a33f45', [
    [34, '邂逅爱情'],
    [26, '爱无“漆”限'],
  ]),
  drawPage('f4ece6', '8a5f4d', [
    [26, '初见'],
    [16, '像午后的奶茶，温柔而笃定'],
  ]),
  svg(drawFurniture('living', 'bc9f91')),
  drawPage('eef2ec', '5f7a6c', [
    [26, '相恋'],
    [16, '每一天都是新鲜的颜色'],
  ]),
  svg(drawFurniture('dining', 'b2bdaa')),
  drawPage('eeeff2', '55596b', [
    [26, '相守'],
    [16, '安静，是两个人的默契'],
  ]),
  svg(drawFurniture('bedroom', '7c7c8e')),
  drawPage('fff6ec', 'b0703a', [
    [24, '一面墙，一个承诺'],
    [16, '净味配方，刷完即可入住'],
  ]),
  drawPage('f1eef6', '6d5a8c', [
    [24, '专属调色'],
    [16, '到店即可调出你们的颜色'],
  ]),
  drawPage('f6e4df', 'a33f45', [
    [24, '爱情想要哪一种颜色？'],
    [16, '分享给 TA 一起选'],
  ]),
]

const picture = (number: number) => `ALL_${String(number).padStart(2, '0')}`

/** The server sends the list of colours in pieces. A piece can end anywhere, even within a colour. */
const featureCard = (id: number, number: number, colorPicture = '', colorList: string[] = []) => ({
  id,
  title: '',
  sortId: 1,
  status: 1,
  imgPicture: picture(number),
  colorPicture,
  colorList,
})

/**
 * Joined, the pieces of the second card read bc9f91|06586e|710709. The room in each colour picture
 * is drawn with one of its card's three colours.
 */
export const featureCards = records(() => [
  featureCard(1, 1),
  featureCard(2, 2, picture(3), ['bc9f91|0658', '6e|710709']),
  featureCard(3, 4, picture(5), ['e2bfa6|', 'b2bdaa|9ab6c6']),
  featureCard(4, 6, picture(7), ['a7a7a7|6f7b76|7c7c8e']),
  featureCard(5, 8),
  featureCard(6, 9),
  featureCard(7, 10),
])

const folder = '/storage/app/images/goods/popularize'

export const main: Area = server =>
  server.route('/app/goods/popularize/list', { fields: ['userId', 'identityType'] }, ({ world }) => {
    // A card without a colour picture has an empty name, which stays empty instead of becoming an
    // address.
    const address = (name: string) => name && servicesUrl(`${folder}/${name}.png`)
    return featureCards(world).map(one => ({
      ...one,
      imgPicture: address(one.imgPicture),
      colorPicture: address(one.colorPicture),
    }))
  })

export const services: Area = server =>
  server.app.get(`${folder}/:file{ALL_\\d\\d\\.png}`, context => {
    // ALL_03.png gives 3 and so index 2. ALL_00 and numbers above 10 find no drawing, so
    // sendDrawing gets undefined.
    const drawing = pictures[Number(context.req.param('file').slice(4, 6)) - 1]
    return sendDrawing(context, drawing)
  })
