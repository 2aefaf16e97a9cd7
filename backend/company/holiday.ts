import { sendDrawing } from '../drawings'
import type { Area } from '../world'

/** Serves the pictures which announce that no goods are sent during the Spring Festival. */
export const services: Area = server =>
  server.app.get('/storage/cms/images/:file{0NewYear(-\\d)?\\.png}', context =>
    sendDrawing(
      context,
      `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 300 360" font-family="sans-serif" text-anchor="middle">
<rect width="300" height="360" fill="#b3141b"/>
<circle cx="150" cy="120" r="64" fill="#f6c557"/>
<text x="150" y="142" font-size="64" fill="#b3141b">福</text>
<text x="150" y="235" font-size="24" fill="#f6c557">春节放假通知</text>
<text x="150" y="268" font-size="15" fill="#fff">放假期间暂停发货，祝您新春快乐！</text>
</svg>`,
    ),
  )
