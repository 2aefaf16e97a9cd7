/*
 * Draws a few SVG pictures once, when the module loads, and registers the GET routes that serve
 * them next to simple pages and a placeholder package. `button` builds on `svg`, and `pictures`
 * keeps the results under the names that the picture route looks up. Nothing changes after
 * loading, so the routes can be called in any order.
 */
import { sendDrawing } from './drawings'
import { htmlPage } from './html-page'
import type { Area } from './world'

// The pages from which people download the app: the App Store, the Android package, the company's website, and the
// pictures of the download page.

const svg = (width: number, height: number, content: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}" width="${width}" height="${height}" font-family="'PingFang SC','Noto Sans CJK SC','Microsoft YaHei',sans-serif" text-anchor="middle">${content}</svg>`

/**
 * The icon is drawn in outline on the left. The text is centred on x = 268, because `svg` sets
 * `text-anchor` to the middle for everything inside it. Both arguments go into the markup
 * unchanged, so they must be valid SVG content.
 */
const button = (icon: string, text: string) =>
  svg(
    480,
    112,
    `<rect width="480" height="112" rx="56" fill="#fff"/><g fill="none" stroke="#d8232a" stroke-width="6" stroke-linecap="round" stroke-linejoin="round">${icon}</g>
<text x="268" y="68" font-size="34" font-weight="600" fill="#d8232a">${text}</text>`,
  )

/**
 * The keys are file names without the ending: `app-store` answers a request for `app-store.png`.
 */
const pictures: Record<string, string> = {
  background: svg(
    780,
    1688,
    `<linearGradient id="ground" x2="0" y2="1"><stop stop-color="#e8474d"/><stop offset="1" stop-color="#b3161d"/></linearGradient>
<rect width="780" height="1688" fill="url(#ground)"/><circle cx="640" cy="180" r="300" fill="#fff" opacity=".07"/><circle cx="90" cy="1000" r="260" fill="#fff" opacity=".06"/>
<g transform="translate(0 100)"><path d="M278 330h224l-18 200H296z" fill="#fff"/><path d="M286 410h208l-8 80H294z" fill="#d8232a"/><path d="M278 330a112 94 0 0 1 224 0" fill="none" stroke="#ffd9cd" stroke-width="8"/><ellipse cx="390" cy="330" rx="112" ry="22" fill="#ffb199"/></g>
<g fill="#fff"><text x="390" y="750" font-size="84" font-weight="700">Quendry</text><text x="390" y="820" font-size="36" opacity=".9">选材、下单、配送，一个App就够</text></g>`,
  ),
  'app-store': button(
    '<rect x="92" y="26" width="36" height="60" rx="8"/><path d="M106 74h8"/>',
    'App Store 下载',
  ),
  android: button('<path d="M110 28v38m-16-15 16 16 16-16M88 84h44"/>', 'Android 下载'),
  wechat: svg(
    780,
    560,
    `<g fill="none" stroke="#fff" stroke-width="6" stroke-linecap="round"><path d="M520 250C640 236 696 170 712 44m-34 34 34-36 24 42"/></g>
<g fill="#fff" font-size="38"><text x="300" y="262">① 点右上角的“···”</text><text x="300" y="352">② 选择“在浏览器打开”</text></g>`,
  ),
}

export const services: Area = ({ app }) => {
  // Cuts off the four characters of `.png` to get the key. An unknown name finds no drawing, and
  // `sendDrawing` then answers 404.
  app.get('/storage/h5/download/:file{.+\\.png}', context =>
    sendDrawing(context, pictures[context.req.param('file').slice(0, -4)]),
  )

  // The body is only a short text. The content type is what marks it as an Android package.
  app.get('/storage/app/quendry.apk', context =>
    context.body('Quendry', 200, { 'Content-Type': 'application/vnd.android.package-archive' }),
  )

  app.get('/app-store', context =>
    context.html(htmlPage('App Store', '', '<h1>Quendry</h1><p>App Store 里的页面：在这里安装App。</p>')),
  )

  app.get('/', context => context.html(htmlPage('Quendry', '', '<h1>Quendry</h1><p>公司的网站。</p>')))
}
