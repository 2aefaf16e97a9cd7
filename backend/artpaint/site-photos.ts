/*
 * Answers a request for a picture, named by step and photo number, with an SVG built on the spot,
 * and picks a room or a slip by the step.
 */
import { sendDrawing } from '../drawings'
import type { Area } from '../world'

// Example photos of a building site on the company's storage: rooms for the steps of the work, and filled-in slips.

const walls = ['#d9cfc1', '#c9b8a8', '#b9c4c0', '#cfd6dd', '#e3d9c6']

/**
 * `step` runs from 1 to 5 here, one for each wall colour. `photo` only moves the window: photo 2
 * puts it at x = 34.
 */
const room = (step: number, photo: number) => `<rect width="90" height="120" fill="${walls[step - 1]}"/>
<path d="M0 120 20 88H70L90 120Z" fill="#9a8a78"/><path d="M20 88V20H70V88M0 0 20 20M90 0 70 20" fill="none" stroke="#fff"/>
<rect x="${24 + photo * 5}" y="36" width="14" height="22" fill="#eef5f8" stroke="#8a7a68"/>`

const slip = `<rect width="90" height="120" fill="#fff"/><g stroke="#9aa3ab" fill="none">
<rect x="10" y="24" width="70" height="82"/><path d="M10 40H80M10 56H80M10 72H80M10 88H80M34 24V106"/></g>
<rect x="28" y="10" width="34" height="6" fill="#54606a"/><circle cx="66" cy="94" r="9" fill="none" stroke="#d8232a"/>`

export const services: Area = server => {
  server.app.get('/storage/qdr-app/images/jiaofuzhonxin/:file{[1-6]-[1-7]\\.jpeg}', context => {
    // `3-2.jpeg` splits into 3 and 2, then empty pieces that the destructuring ignores.
    const [step = 1, photo = 1] = context.req.param('file').split(/\D/).map(Number)
    const drawing = step === 6 ? slip : room(step, photo)
    const picture = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 90 120" width="360" height="480">${drawing}</svg>`
    return sendDrawing(context, picture)
  })
}
