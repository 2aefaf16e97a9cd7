import type { Watermark } from './watermark'

/** Draws a photo as wide as the screen, with the watermark in the lower left corner. */
export function drawPhoto(canvas: HTMLCanvasElement, photo: HTMLImageElement, watermark?: Watermark) {
  const width = innerWidth
  const height = Math.floor((width * photo.naturalHeight) / photo.naturalWidth)
  canvas.width = width * devicePixelRatio
  canvas.height = height * devicePixelRatio
  const context = canvas.getContext('2d')!
  context.scale(devicePixelRatio, devicePixelRatio)
  context.drawImage(photo, 0, 0, width, height)
  if (watermark) drawWatermark(context, watermark, width, height)
}

interface Row {
  text: string
  font: string
  icon?: Icon
}

/** An icon before a text of the watermark. All icons are 14 pixels high. */
interface Icon {
  path: string
  width: number
  colour: string
}

const bar = { path: 'M0 0h3v14H0z', width: 3, colour: '#d8232a' }
const clock = {
  path: 'M7 0a7 7 0 1 0 0 14A7 7 0 1 0 7 0zm0 1.4a5.6 5.6 0 1 1 0 11.2A5.6 5.6 0 1 1 7 1.4zM6.3 3.5h1.4v3.2l2 2-1 1-2.4-2.4z',
  width: 14,
  colour: '#fff',
}
const pin = {
  path: 'M7 0a5 5 0 0 0-5 5c0 3.5 5 9 5 9s5-5.5 5-9a5 5 0 0 0-5-5zm0 3a2 2 0 1 1 0 4a2 2 0 1 1 0-4z',
  width: 14,
  colour: '#fff',
}

const margin = 20
const gap = 10
const lineHeight = 22

function drawWatermark(
  context: CanvasRenderingContext2D,
  { title, lines, time, address }: Watermark,
  width: number,
  height: number,
) {
  const family = getComputedStyle(context.canvas).fontFamily
  const boldFont = `bold 14px ${family}`
  const what = measureBox(context, width / 2 + 30, [
    { icon: bar, text: title, font: `bold 16px ${family}` },
    ...lines.map(line => ({ text: line.join(''), font: `14px ${family}` })),
  ])
  const where = measureBox(context, width - 60, [
    { icon: clock, text: time || '-', font: boldFont },
    { icon: pin, text: address || '-', font: boldFont },
  ])
  // A photo in landscape format may be too low for the whole watermark, so the watermark becomes smaller.
  const scale = Math.min(1, height / (margin + what.height + gap + where.height + margin))
  context.translate(margin * scale, height - margin * scale)
  context.scale(scale, scale)
  where.draw(-where.height)
  what.draw(-where.height - gap - what.height)
}

/**
 * Breaks rows of text into lines that fit the width. Returns their height, and a function that draws them on a dark
 * background.
 */
function measureBox(context: CanvasRenderingContext2D, width: number, rows: Row[]) {
  const lines = rows.flatMap(({ text, font, icon }) => {
    context.font = font
    const indent = icon ? icon.width + 6 : 0
    const parts = breakText(context, text, width - 2 * gap - indent)
    return parts.map((part, index) => ({ text: part, font, indent, icon: index ? undefined : icon }))
  })
  const height = lines.length * lineHeight + gap

  function draw(top: number) {
    context.fillStyle = 'rgb(0 0 0 / 30%)'
    fillRounded(context, top, width, height)
    context.textBaseline = 'middle'
    lines.forEach(({ text, font, indent, icon }, index) => {
      const middle = top + gap / 2 + (index + 0.5) * lineHeight
      context.font = font
      context.fillStyle = '#fff'
      context.fillText(text, gap + indent, middle)
      if (icon) drawIcon(context, icon, gap, middle - 7)
    })
  }
  return { height, draw }
}

/** Fills a rectangle with round corners. Older phones have no `roundRect`. */
function fillRounded(context: CanvasRenderingContext2D, top: number, width: number, height: number) {
  const radius = 8
  const bottom = top + height
  context.beginPath()
  context.moveTo(radius, top)
  context.arcTo(width, top, width, bottom, radius)
  context.arcTo(width, bottom, 0, bottom, radius)
  context.arcTo(0, bottom, 0, top, radius)
  context.arcTo(0, top, width, top, radius)
  context.fill()
}

function drawIcon(context: CanvasRenderingContext2D, { path, colour }: Icon, x: number, y: number) {
  context.save()
  context.translate(x, y)
  context.fillStyle = colour
  context.fill(new Path2D(path), 'evenodd')
  context.restore()
}

function breakText(context: CanvasRenderingContext2D, text: string, width: number) {
  const lines = ['']
  for (const character of text)
    if (context.measureText(lines.at(-1) + character).width > width) lines.push(character)
    else lines[lines.length - 1] += character
  return lines
}
