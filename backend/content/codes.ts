/*
 * Draws QR codes and a mock chat screen as SVG and serves them as pictures. The route for a
 * seller's code draws nothing: it returns an address whose file name holds the whole text of the
 * code, and a later request for that address makes the drawing from the name alone. The address
 * builder and the drawing route must therefore agree on the format. The other pictures have fixed
 * names, which select what is drawn.
 */
import { sendDrawing, fullUrl } from '../drawings'
import { callerOf } from '../company/people'
import type { Area } from '../world'

// QR codes, such as a seller's code, with which customers register, and the codes of the company's WeChat accounts.

export async function drawQrCode(text: string) {
  // Loads the modules on demand and in parallel; later calls get them from the module cache.
  const [{ h }, { renderToString }, { QrcodeSvg }] = await Promise.all([
    import('vue'),
    import('vue/server-renderer'),
    import('qrcode.vue'),
  ])
  return renderToString(h(QrcodeSvg, { value: text, level: 'M', margin: 2, size: 600 }))
}

/**
 * Escaping keeps slashes in the text from splitting the path: "a/b" becomes `codes/a%2Fb.svg`.
 */
export const qrCodeUrl = (text: string) => fullUrl(`codes/${encodeURIComponent(text)}.svg`)

export const main: Area = server => {
  // Cutting the four characters of ".svg" off the decoded name gives back the text to encode.
  server.app.get('/codes/:file{.+\\.svg}', async context =>
    sendDrawing(context, await drawQrCode(context.req.param('file').slice(0, -4))),
  )

  server.route('/app/employee/get/sellerQRcode', { fields: ['userId', 'identityType'] }, call => {
    const { user, account } = callerOf(call)
    // The account `subsidy` has no code: it gets null instead of an address.
    const isMade = account !== 'subsidy'
    return isMade ? qrCodeUrl(`http://backstage/qrcode/register/${user.userId}/SELLER`) : null
  })
}

/** The menu entry to tap in the chat of the company's WeChat account, by kind of user. */
const menus = { owner: '业主注册', member: '会员注册', employee: '员工注册' }

/**
 * Rows are 36 units apart: text baselines at 109, 145 and 181, frames from 90, 126 and 162. The
 * white panel ends at 194, so a fourth menu entry would need a taller one.
 */
const drawChat = (
  chosen: string,
) => `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 240 240" width="480" height="480" font-family="sans-serif" font-size="14" text-anchor="middle">
<path fill="#ededed" d="M0 0h240v240H0z"/><path fill="#f7f7f7" d="M0 0h240v34H0zM0 202h240v38H0z"/><text x="120" y="22">Quendry服务号</text>
<rect x="16" y="50" width="118" height="30" rx="5" fill="#fff"/><text x="75" y="70" fill="#777">欢迎关注！</text>
<rect x="132" y="86" width="96" height="108" rx="6" fill="#fff"/>
${Object.values(menus)
  .map(
    (label, row) =>
      `<text x="180" y="${109 + row * 36}" fill="${label === chosen ? '#d8232a' : '#555'}">${label}</text>${
        label === chosen
          ? `<rect x="138" y="${90 + row * 36}" width="84" height="28" rx="5" fill="none" stroke="#d8232a" stroke-width="2"/>`
          : ''
      }`,
  )
  .join('')}
<path d="M120 208v26" stroke="#ddd"/><text x="60" y="226">商城</text><text x="180" y="226" fill="#d8232a">我的</text></svg>`

export const services: Area = server => {
  server.app.get('/storage/app/images/serviceAccount/:file{(?:code|test-code)\\.png}', async context => {
    // The route's pattern admits two names, so anything but `code.png` is the test code.
    const account = context.req.param('file') === 'code.png' ? 'quendry' : 'quendry-test'
    return sendDrawing(context, await drawQrCode(`http://weixin.qq.com/r/${account}`))
  })

  server.app.get('/storage/app/images/serviceAccount/:file{(?:owner|member|employee)\\.png}', context => {
    // The cast holds because the pattern admits just the keys of `menus`; a new key must be added
    // to both.
    const who = context.req.param('file').slice(0, -4) as keyof typeof menus
    return sendDrawing(context, drawChat(menus[who]))
  })
}
