/*
 * Draws a function menu icon for whatever file name is asked for, so new menu entries need no
 * picture of their own. The same name gives the same icon.
 */
import { sendDrawing } from '../drawings'
import type { Area } from '../world'

// Example icons for the entries of the function menu.

const colours = ['#d8232a', '#e08a1e', '#3f9a6d', '#2f7fc1', '#7a5bc0']

const shapes = [
  '<path d="M16 14h16v20H16z"/><path d="M20 20h8M20 25h8" stroke="#0003" stroke-width="2"/>',
  '<circle cx="24" cy="19" r="5"/><path d="M14 34a10 8 0 0 1 20 0z"/>',
  '<path d="M12 17h24v5a2 2 0 0 0 0 4v5H12v-5a2 2 0 0 0 0-4z"/>',
  '<path d="M24 13 35 21v13H13V21z"/>',
  '<path d="m24 12 3.5 8 8.5 1-6.3 5.6 2 8.4-7.7-4.5-7.7 4.5 2-8.4L12 21l8.5-1z"/>',
]

function drawIcon(name: string) {
  // For `ab` the sum is 97 * 3 + 98 = 389. 389 % 5 picks the last colour, and Math.floor(389 / 5)
  // % 5 = 2 the third shape. Dividing first lets icons of one colour differ in shape.
  const number = Array.from(name).reduce((sum, letter) => sum * 3 + letter.charCodeAt(0), 0) % 997
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 48 48">
<rect width="48" height="48" rx="14" fill="${colours[number % colours.length]}"/>
<g fill="#fff">${shapes[Math.floor(number / 5) % shapes.length]}</g></svg>`
}

export const services: Area = server =>
  server.app.get('/storage/app/appIcon/:file', context =>
    sendDrawing(context, drawIcon(context.req.param('file'))),
  )
