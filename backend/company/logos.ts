import { sendDrawing } from '../drawings'
import type { Area } from '../world'

// The company's logo. The app shows it for users without a picture, and for shared links.

const cards = ['#5b2a3c', '#d8232a', '#f0a63c', '#a9bf6a', '#2c6e8f'].map(
  (colour, index) =>
    `<rect x="42" y="22" width="16" height="56" rx="3" fill="${colour}" transform="rotate(${index * 26 - 52} 50 74)"/>`,
)

const logo = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 100" width="256" height="256">
<rect width="100" height="100" fill="#fff7ee"/>
<g stroke="#fff">${cards.join('')}</g>
<circle cx="50" cy="74" r="3" fill="#fff"/>
</svg>`

export const services: Area = server => {
  for (const folder of ['qdr-app/logo', 'app/images/ui/:folder', 'mp-preferred', 'mini-programs/:folder'])
    server.app.get(`/storage/${folder}/:file`, context => sendDrawing(context, logo))
}
