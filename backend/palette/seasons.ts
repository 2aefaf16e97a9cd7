/*
 * Lists landscape pictures of four seasons and draws them on request. The list stores a path, not
 * a drawing: the season and the number in the path are all that drawLandscape needs, and the same
 * pair gives the same picture. The first season has six pictures and each later one has one more,
 * with ids that start 20 apart.
 */
import { sendDrawing } from '../drawings'
import { records, type Area } from '../world'
import { svg, withFullUrls } from './scenes'

// The toning pictures: landscapes of the four seasons. Customers can get their colours as paint.

interface Season {
  name: string
  sky: [above: string, below: string]
  /**
   * From the farthest ridge to the nearest, as each is drawn lower than the one before and over
   * it.
   */
  hills: string[]
  /** The colours of the trees' crowns. */
  crowns: string[]
  sun: string
}

/**
 * The place in this list plus one is the `toningType` and the first digit in the picture's file
 * name, so the order matters.
 */
const seasons: Season[] = [
  {
    name: '春',
    sky: ['cfe6ee', 'fdf3ee'],
    hills: ['c9dcb6', 'a9c796', '88b07a'],
    crowns: ['f4b8c4', 'f8d3da', 'ee9bb0'],
    sun: 'fff4d0',
  },
  {
    name: '夏',
    sky: ['6db6dc', 'd9f0f5'],
    hills: ['8fc3a2', '5ba27c', '34805f'],
    crowns: ['3f8f5c', '67ad6c', '2b7350'],
    sun: 'ffe27a',
  },
  {
    name: '秋',
    sky: ['f3c98f', 'fdf0dc'],
    hills: ['dba25f', 'bf7b42', '93562f'],
    crowns: ['d8673a', 'e9a13f', 'b3432f'],
    sun: 'f6efe0',
  },
  {
    name: '冬',
    sky: ['a9b9cc', 'eef2f6'],
    hills: ['e3e9ee', 'cdd7e0', 'f7f9fa'],
    crowns: ['e9eef2', 'ffffff', 'd5dee6'],
    sun: 'ffffff',
  },
]

/** `number` moves the sun, the hills and the trees. */
function drawLandscape({ sky, hills, crowns, sun }: Season, number: number) {
  // The shift stays below 160. The front ridge starts at most 239 units left of the edge and is
  // 680 wide, so it still reaches x = 441, past the right edge.
  const shift = (number * 67) % 160
  const ridges = hills.map((colour, row) => {
    const top = 130 + row * 48
    return `<path d="M${-shift - row * 40} ${top + 30}q80-${60 - row * 14} 170 0t170 0 170 0 170 0v300h-700z" fill="#${colour}"/>`
  })
  // Picture 1 has its first tree at x = 30 + 47 = 77, with a crown of radius 20 + 5 = 25. The feet
  // depend on the index alone.
  const trees = [0, 1, 2, 3, 4].map(index => {
    const x = 30 + ((index * 83 + number * 47) % 340)
    const size = 20 + ((index * 7 + number * 5) % 18)
    const foot = 226 + ((index * 29) % 50)
    return `<path d="M${x} ${foot}v-${size * 2}" stroke="#6b4f3c" stroke-width="5"/><circle cx="${x}" cy="${foot - size * 2}" r="${size}" fill="#${crowns[(index + number) % 3]}"/><circle cx="${x - size * 0.6}" cy="${foot - size * 1.6}" r="${size * 0.6}" fill="#${crowns[(index + number + 1) % 3]}"/>`
  })
  return svg(`<linearGradient id="sky" x2="0" y2="1"><stop stop-color="#${sky[0]}"/><stop offset=".7" stop-color="#${sky[1]}"/></linearGradient>
<rect width="400" height="300" fill="url(#sky)"/><circle cx="${60 + ((number * 113) % 290)}" cy="${50 + ((number * 17) % 40)}" r="26" fill="#${sun}"/>${ridges.join('')}${trees.join('')}`)
}

/** The first picture of each season is its cover. */
export const toningPictures = records(() =>
  seasons.flatMap(({ name }, season) =>
    Array.from({ length: 6 + season }, (_, index) => ({
      id: 600 + season * 20 + index,
      toningType: season + 1,
      toningName: name,
      toningPicture: `palette/seasons/${season + 1}-${index + 1}.svg`,
      sortId: index + 1,
    })),
  ),
)

export const main: Area = server => {
  server.route('/app/goods/toning/list', { fields: ['userId', 'identityType'] }, ({ world }) =>
    toningPictures(world).map(picture => withFullUrls(picture, 'toningPicture')),
  )
  server.app.get('/palette/seasons/:file{[1-4]-\\d+\\.svg}', context => {
    // `2-3.svg` splits into 2, 3 and empty rests, which are ignored. The number has no upper
    // limit, as the remainders in drawLandscape keep everything in range.
    const [season, number] = context.req.param('file').split(/\D/).map(Number)
    return sendDrawing(context, drawLandscape(seasons[season! - 1]!, number!))
  })
}
