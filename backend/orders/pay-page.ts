import { sendDrawing } from '../drawings'
import type { Area } from '../world'

/** The picture at the top of the web page on which another person pays an order. */
export const services: Area = server =>
  server.app.get('/storage/h5/qdr-bg.png', context =>
    sendDrawing(
      context,
      `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 390 130" preserveAspectRatio="xMidYMid slice">
<rect width="390" height="130" fill="#d8232a"/>
<g fill="none" stroke-width="26" stroke-linecap="round"><path d="M250 20h180" stroke="#f0a63a"/><path d="M290 56h160" stroke="#f7d9a8"/><path d="M220 92h200" stroke="#b3141b"/></g>
<text x="56" y="52" font-family="sans-serif" font-size="24" font-weight="700" fill="#fff">Quendry</text>
</svg>`,
    ),
  )
