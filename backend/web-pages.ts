import { addWeChatPayment, redeemLoginCode } from './wechat'
import type { Area } from './world'

// Serves the web pages for people outside the app, as the company's web server does.

export const services: Area = ({ app, world }) =>
  app.on('GET', ['/productPromotion/:page{\\w+}', '/qdrWeb0/page/:page{\\w+}'], async context => {
    const html = await world.page(context.req.param('page'))
    if (!html) return context.notFound()
    // The payment page needs the WeChat id of the person who pays.
    const filled = html.replace('{{openId}}', () => redeemLoginCode(world, context.req.query('code')))
    return context.html(addWeChatPayment(filled, context, world))
  })
