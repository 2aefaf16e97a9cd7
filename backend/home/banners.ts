/*
 * Draws the home page's banners as SVG and serves the articles that they open, both from the table
 * `banners`, whose keys are the numbers in the file names. `draw` puts one of the `scenes` between
 * the background and the texts, and `page` shows the same drawing above an article. The two
 * exported areas belong to different servers: `services` adds the routes for pictures, articles
 * and the application form, while `main` only adds a product to the catalogue.
 */
import { catalogue } from '../company/catalogue'
import { sendDrawing } from '../drawings'
import { htmlPage } from '../html-page'
import type { Area } from '../world'

// The pictures of the home page's banners and the articles that they open, on the company's file server.

export const scenes = {
  // Each scene is a fragment without an `svg` element of its own, in the coordinates of `draw`. It
  // stays to the right of x = 410 or so, because the title and the text start near x = 44. Here,
  // three strips of the same paint fade through their opacity: 1, .8 and .6.
  roller: (
    paint: string,
  ) => `<path d="M430 60h300v52H430z" fill="${paint}"/><path d="M430 112h236v50H430z" fill="${paint}" opacity=".8"/>
<path d="M430 162h150v44H430z" fill="${paint}" opacity=".6"/>
<rect x="560" y="150" width="126" height="44" rx="12" fill="#fff"/><path d="M560 162h126v20H560z" fill="${paint}"/>
<path d="M686 172h20v36h-70v30" fill="none" stroke="#5d6470" stroke-width="7" stroke-linejoin="round"/>
<rect x="626" y="236" width="20" height="56" rx="9" fill="#39404c"/>`,
  // Only the picture on the wall takes the banner's paint. The furniture has fixed colours, so it
  // looks the same in banners 4 and 11.
  room: (
    paint: string,
  ) => `<circle cx="580" cy="92" r="58" fill="${paint}"/><path d="M522 92a58 58 0 0 1 116 0c-32 22-80-18-116 0" fill="#fff" opacity=".35"/>
<path d="M410 262h340" stroke="#0002" stroke-width="4"/>
<path d="M498 200q0-20 20-20h124q20 0 20 20v34H498z" fill="#fff"/><rect x="478" y="208" width="204" height="42" rx="16" fill="#f4f1ec"/>
<path d="M506 250v12M654 250v12" stroke="#6b5a4a" stroke-width="7"/>
<path d="M716 262v-92" stroke="#6b5a4a" stroke-width="5"/><path d="M694 172l10-34h24l10 34z" fill="#f6c667"/>
<path d="M440 262v-40M440 232q-26-8-24-38 24 6 24 38M440 224q2-34 28-40 2 32-28 40" stroke="#4d7b57" stroke-width="4" fill="#6fa27b"/>`,
  // The tool is drawn lying flat and then turned as a group around the point 578,154. Whoever
  // moves it must move that point too.
  trowel: (
    paint: string,
  ) => `<rect x="448" y="52" width="280" height="204" rx="14" fill="#fff" opacity=".75"/>
<path d="M448 66a14 14 0 0 1 14-14h150l-70 204h-80a14 14 0 0 1-14-14z" fill="${paint}" opacity=".45"/>
<path d="M476 96h30M498 132h36M472 168h28M502 204h24" stroke="#fff" stroke-width="6" stroke-linecap="round"/>
<g transform="rotate(-71 578 154)"><rect x="478" y="146" width="200" height="20" rx="4" fill="#c9ced6"/><path d="M548 166v22h60v-22" fill="none" stroke="#8a929e" stroke-width="8"/><rect x="528" y="184" width="100" height="22" rx="11" fill="#b06b3c"/></g>`,
  // The only scene that uses `brand`, as the text on the label.
  bucket: (paint: string, brand: string) => `<ellipse cx="600" cy="262" rx="118" ry="12" fill="#0001"/>
<path d="M512 104h176l-14 156H526z" fill="#fff"/><path d="M518 160h164l-6 62H524z" fill="${paint}"/>
<path d="M512 104a88 74 0 0 1 176 0" fill="none" stroke="#9aa1ab" stroke-width="6"/><ellipse cx="600" cy="104" rx="88" ry="17" fill="${paint}"/>
<path d="M660 112v38a9 9 0 0 0 18 0v-44" fill="${paint}"/><text x="600" y="201" font-size="28" font-weight="700" text-anchor="middle" fill="#fff">${brand}</text>`,
  pipes: (
    paint: string,
  ) => `<path d="M450 92h180q40 0 40 40v140" fill="none" stroke="#fff" stroke-width="34"/>
<path d="M450 92h180q40 0 40 40v140" fill="none" stroke="${paint}" stroke-width="22" opacity=".75"/>
<path d="M528 68h28v48h-28zM646 176h48v28h-48z" fill="${paint}"/>
<path d="M440 226c50-62 86 44 134-6s30-70 66-44" fill="none" stroke="#d8232a" stroke-width="7" stroke-linecap="round"/>`,
  form: (
    paint: string,
  ) => `<rect x="524" y="46" width="160" height="212" rx="12" fill="#fff"/><rect x="570" y="34" width="68" height="26" rx="8" fill="${paint}"/>
<path d="M550 96h108M550 124h108M550 152h70" stroke="#d5dae2" stroke-width="9" stroke-linecap="round"/>
<circle cx="642" cy="206" r="27" fill="${paint}"/><path d="m629 206 10 10 17-19" fill="none" stroke="#fff" stroke-width="6" stroke-linecap="round" stroke-linejoin="round"/>`,
}

interface Banner {
  scene: keyof typeof scenes
  paint: string
  /**
   * The two ends of the background's colour gradient.
   */
  ground: [left: string, right: string]
  /**
   * The title and the text go into the SVG and the HTML as they stand, so a character such as <
   * would have to be written as an entity.
   */
  title: string
  text: string
}

const banner = (
  scene: Banner['scene'],
  paint: string,
  ground: Banner['ground'],
  title: string,
  text: string,
): Banner => ({ scene, paint, ground, title, text })

/**
 * Banner 10 must stay, because the page with the application form uses it without a check.
 */
const banners: Record<string, Banner> = {
  3: banner('roller', '#e0795b', ['#fdf1ea', '#f8dccd'], '旧墙焕新季', '三步翻新，当天入住'),
  4: banner('room', '#5f8f86', ['#eef5f2', '#cfe3dc'], '艺术漆上墙', '一面墙，一种心情'),
  5: banner('trowel', '#9b8fc4', ['#f3f1fa', '#dcd6ee'], '先找平，再刷漆', '墙面平整不开裂'),
  6: banner('bucket', '#d8232a', ['#fff3ef', '#ffd9cd'], '净味五合一内墙漆', '刷完即净，全家安心'),
  7: banner('pipes', '#4f97c9', ['#eef6fc', '#cde3f3'], '水电材料怎么选', '隐蔽工程，一次做好'),
  10: banner('form', '#d99a2b', ['#fff8e8', '#fbe6b8'], '装饰公司账号申请', '在线填写，快速开通'),
  11: banner('room', '#3c6e91', ['#edf3f7', '#c9dbe6'], 'Westvale 艺术漆', '北欧质感，自然呼吸'),
  12: banner('roller', '#6c8c5a', ['#f2f6ee', '#d6e3ca'], 'Westvale 儿童漆', '给孩子干净的空气'),
  13: banner('bucket', '#3c6e91', ['#edf3f7', '#c9dbe6'], 'Westvale 全屋净味', '从底漆到面漆，一步到位'),
  // The banners 72 and 74 stand for articles of the company's WeChat account.
  72: banner('roller', '#6c8c5a', ['#f2f6ee', '#d6e3ca'], '春季焕新活动回顾', '一个月，三百户人家换了新墙'),
  74: banner('bucket', '#4f97c9', ['#eef6fc', '#cde3f3'], '净味儿童漆上市', '刷完当天，孩子就能回房间'),
}

/**
 * The parts are painted in order, so the texts come last and stay on top. The view shows y from 20
 * to 280, and the background reaches past both edges. The brand depends on the start of the title,
 * which shows only on the buckets: banner 13 gets one name, 6 and 74 the other.
 */
const draw = ({
  scene,
  paint,
  ground,
  title,
  text,
}: Banner) => `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 20 780 260" font-family="'PingFang SC','Noto Sans CJK SC','Microsoft YaHei',sans-serif">
<linearGradient id="ground" x2="1" y2=".4"><stop stop-color="${ground[0]}"/><stop offset="1" stop-color="${ground[1]}"/></linearGradient>
<rect width="780" height="300" fill="url(#ground)"/>${scenes[scene](paint, title.startsWith('Westvale') ? 'Westvale' : 'Harlund')}
<text x="44" y="136" font-size="46" font-weight="700" fill="#2b2f36">${title}</text>
<text x="46" y="186" font-size="25" fill="#5d6470">${text}</text></svg>`

/** Adds the goods that the app opens from one of the banners. Their id is fixed in the app. */
export const main: Area = ({ world }) => {
  const goods = catalogue(world)
  const paint = goods.find(({ name }) => name === 'Harlund 净味五合一内墙漆')!
  // The new fields must follow the spread to replace the copied ones; name, type and brand stay
  // those of the paint. With `monthSales` 0, price times sales is 0, so the product doesn't move
  // up among the best sellers.
  goods.push({ ...paint, id: 70121, sku: '8070121', specification: '18L+5L', price: 1029, monthSales: 0 })
}

/**
 * The drawing has only a `viewBox` and no size, so this width fits it to the page.
 */
const pageStyle = `svg { width: 100%; border-radius: 10px }
input, button { display: block; box-sizing: border-box; width: 100%; margin: 0 0 12px; padding: 8px; font: inherit }`

const page = (article: Banner, content: string) =>
  htmlPage(article.title, pageStyle, `<h1>${article.title}</h1>${draw(article)}${content}`)

/** The form with which a decoration company applies for an account. What the user sends isn't stored. */
const application = `<form onsubmit="this.innerHTML = '<p>申请已提交，客户经理会尽快与您联系。</p>'; return false">
<label>公司名称 <input required></label>
<label>联系人 <input required></label>
<label>联系电话 <input type="tel" required></label>
<button>提交申请</button>
</form>`

export const services: Area = server => {
  server.app.get('/storage/cms/images/:file{banner-\\d+\\..+}', context => {
    // 'banner-12.png' splits into 'banner', '12' and 'png', so the middle part is the key. The
    // extension has no influence on the drawing.
    const banner = banners[context.req.param('file').split(/[-.]/)[1]!]
    return sendDrawing(context, banner && draw(banner))
  })

  server.app.get('/storage/cms/articles/:file{[0-9]+\\.html}', context => {
    // Cuts off the five characters of '.html': '72.html' gives '72'.
    const article = banners[context.req.param('file').slice(0, -5)]
    if (!article) return context.notFound()
    return context.html(page(article, `<p>${article.text}。详情请咨询您的客户经理。</p>`))
  })

  // Every channel gets the same form.
  server.app.get('/qrcode/register/qdrDesginOpinionInfo/:channel', context =>
    context.html(page(banners[10]!, application)),
  )
}
