import { asBrowserHas, userBehind } from './wechat'
import type { Area } from './world'

// The web pages for people outside the app, as the company's web servers serve them.

export const services: Area = ({ app, world }) =>
  app.on('GET', ['/productPromotion/:page{\\w+}', '/qdrWeb0/page/:page{\\w+}'], async context => {
    const html = await world.page(context.req.param('page'))
    if (!html) return context.notFound()
    // The page on which somebody pays learns who he is.
    const filled = html.replace('{{openId}}', () => userBehind(world, context.req.query('code')))
    return context.html(asBrowserHas(filled, context, world))
  })
