/*
 * Supplies web pages with slides, icons and background music, all generated in code, and accepts
 * job applications with an attachment. The drawings depend only on the requested file name. An
 * application is not stored as a record but becomes one line of text in the outbox.
 */
import { sendDrawing } from '../drawings'
import { addToOutbox } from '../outbox'
import { checkFields, type Area } from '../world'

// The pictures, the music and the job applications of the web pages that present the company.

const path = '/rest/productPromotion/add'
const fields = [
  'companyName',
  'workIntention',
  'name',
  'mobile',
  'sex',
  'birthday',
  'education',
  'graduationTime',
  'expectedWorkingCity',
]

const stories = [
  '集团简介',
  '发展历程',
  '企业文化',
  '品牌产品',
  '艺术涂料',
  '服务网络',
  '仓储配送',
  '门店风采',
]

/** Returns a picture in the size of a phone's screen. */
function slide(number: number, of: string) {
  // A step of 24 degrees spreads 15 slides around the whole colour wheel: slide 5 gets hue 120,
  // slide 15 gets 360.
  const hue = number * 24
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 375 812" width="375" height="812">
<rect width="375" height="812" fill="hsl(${hue} 45% 32%)"/>
<path d="M0 520Q190 ${380 + number * 12} 375 560V812H0z" fill="hsl(${hue + 20} 50% 45%)"/>
<text x="187" y="300" font-family="sans-serif" font-size="34" text-anchor="middle" fill="#fff">${of}</text>
<text x="187" y="350" font-family="sans-serif" font-size="18" text-anchor="middle" fill="#fffc">${number} / 15</text>
</svg>`
}

const icon = (content: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 40 40" fill="none" stroke="#fff" stroke-width="3">${content}</svg>`
const note = '<path d="M15 29V9l15-3v20"/><circle cx="11" cy="29" r="4"/><circle cx="26" cy="26" r="4"/>'

const pictures: Record<string, string> = {
  'music.png': icon(note),
  'musicforbid.png': icon(`${note}<path d="M5 5l30 30"/>`),
  'hr-cancel.png': icon('<path d="M12 12l16 16M28 12 12 28"/>'),
  'qdr-page1-more.png': icon('<path d="M8 26 20 14l12 12"/>'),
  'qdr-hr-button-bg.jpg':
    '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 490 194" preserveAspectRatio="none"><rect width="490" height="194" fill="#b62d29"/><path d="M0 194 490 60V194z" fill="#c94a45"/></svg>',
}

function drawingOf(file: string) {
  // A name that is not a slide gives NaN, which is falsy, so the lookup in `pictures` takes over.
  // An unknown name yields undefined there.
  const number = Number(/^qdr-page(\d+)-(0|company)\.jpg$/.exec(file)?.[1])
  if (!number) return pictures[file]
  if (number === 15) return slide(number, '加入我们')
  // There are eight titles, and they repeat: slide 9 gives (9 - 1) % 8 = 0 and shows the first
  // title again.
  return slide(number, file.includes('company') ? '分公司' : stories[(number - 1) % stories.length]!)
}

/** Returns a few seconds of simple music, as a WAV file. */
function exampleMusic() {
  const rate = 8000
  const notes = [262, 330, 392, 523, 392, 330]
  // Six notes of half a second at 8000 samples per second make 24000 samples, or three seconds.
  const samples = Uint8Array.from({ length: notes.length * rate * 0.5 }, (_, at) => {
    // The time since the current note began, from 0 to just under 0.5 seconds.
    const passed = (at / rate) % 0.5
    const wave = Math.sin(2 * Math.PI * notes[Math.floor(at / rate / 0.5)]! * passed)
    // Unsigned 8-bit sound has its silence at 128. The volume falls from 40 to nearly 0 within
    // each note, so the next one starts without a click.
    return 128 + 40 * wave * (1 - passed * 2)
  })
  // The underscores reserve the places of the numbers written below. The text must stay 44 bytes
  // long, as the offsets count on it.
  const head = Buffer.from('RIFF____WAVEfmt ____________________data____', 'latin1')
  // This size leaves out the first 8 bytes of the file: 44 - 8 = 36, plus the samples.
  head.writeUInt32LE(36 + samples.length, 4)
  head.writeUInt32LE(16, 16)
  // The format: uncompressed, one channel, one byte per sample.
  head.writeUInt16LE(1, 20)
  head.writeUInt16LE(1, 22)
  head.writeUInt32LE(rate, 24)
  // Bytes per second, equal to the sample rate because each sample is a single byte.
  head.writeUInt32LE(rate, 28)
  head.writeUInt16LE(1, 32)
  head.writeUInt16LE(8, 34)
  head.writeUInt32LE(samples.length, 40)
  return Buffer.concat([head, samples])
}

export const services: Area = server => {
  server.route(path, { fields, open: true, takes: 'upload' }, ({ world, fields, files }) => {
    checkFields(path, files, ['file'])
    const { name, size } = files.file!
    // Only the name and the size of the attachment are passed on, not its content.
    addToOutbox(world, `${Object.values(fields).join('，')}；附件 ${name}，${size} 字节`)
  })

  // Must be registered before the `:file` route, which matches this name too and would answer with
  // a drawing. The content is WAV despite the name, so the header states the type.
  server.app.get('/storage/hr/light-music.mp3', context =>
    context.body(exampleMusic(), 200, { 'Content-Type': 'audio/wav' }),
  )
  server.app.get('/storage/hr/:file', context => sendDrawing(context, drawingOf(context.req.param('file'))))
}
