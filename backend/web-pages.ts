import type { Area } from './world'

// The web pages for people outside the app, as the company's web servers serve them.

export const services: Area = ({ app, world }) =>
  app.on('GET', ['/productPromotion/:page{\\w+}', '/qdrWeb0/page/:page{\\w+}'], async context => {
    const html = await world.page(context.req.param('page'))
    return html ? context.html(html) : context.notFound()
  })
