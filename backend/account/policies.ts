/*
 * Serves short policy pages, built from the texts in `pages`, and one SVG picture about
 * surcharges. The file name in the address picks the page, while the picture route gives the same
 * drawing for every name.
 */
import { sendDrawing } from '../drawings'
import { htmlPage } from '../html-page'
import type { Area } from '../world'

// The policies on the company's file server: web pages and one picture.

const pages: Record<string, { title: string; text: string[] }> = {
  qdrPrivacyPolicy: {
    title: 'Quendry隐私政策',
    text: [
      '我们只收集和使用提供服务所必需的信息。',
      '位置、通讯录和相机只在您授权后使用。',
      '您可以随时查询、更正您的信息，或注销账号。',
    ],
  },
  qdrIntegralPolicy: {
    title: 'Quendry会员积分政策',
    text: ['会员购买商品可以获得积分。', '积分可以兑换商品，也计入会员等级。'],
  },
  playerAgreement: {
    title: '“Huevra玩家”帐号协议',
    text: ['试用帐号仅供贵公司指定的使用者本人使用。', '试用期满后帐号自动停用。'],
  },
  runtimeTerms: {
    title: '网页组件用户服务条款',
    text: ['网页组件的提供方可能收集设备标识用于统计。'],
  },
}

const surcharges = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 300 150">
<rect width="300" height="150" fill="#fff7ee"/>
<g font-family="sans-serif" font-size="12" fill="#333"><text x="20" y="30" font-size="16">效果附加费政策</text>
<text x="20" y="64">远程费：超出市区的部分，按公里计算。</text>
<text x="20" y="90">遮蔽费：按需要遮蔽的面积计算。</text>
<text x="20" y="116">修补整改费：按工时计算。</text></g>
</svg>`

export const services: Area = server => {
  server.app.get('/storage/app/images/surcharges/:file', context => sendDrawing(context, surcharges))

  server.app.get('/storage/app/privacyPolicy/:file{\\w+\\.html}', context => {
    // Cuts off `.html`, which the route pattern guarantees: `qdrPrivacyPolicy.html` becomes the
    // key `qdrPrivacyPolicy`.
    const page = pages[context.req.param('file').slice(0, -5)]
    if (!page) return context.notFound()
    // The texts go into the page as HTML, so a `<` or `&` in `pages` must be written as an entity.
    const lines = page.text.map(line => `<p>${line}</p>`)
    return context.html(
      htmlPage(page.title, 'h1 { font-size: 20px }', `<h1>${page.title}</h1>${lines.join('')}`),
    )
  })
}
