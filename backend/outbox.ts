import { htmlPage } from './html-page'
import { records, type Area, type World } from './world'

// What the company would send out, readable at /servers/main/outbox: text messages, simulated payments. Where somebody at
// the company has to decide, a link does it for him.

export interface Letter {
  id: number
  time: Date
  text: string
  /** What follows from each decision, by the link's words. */
  decisions: Record<string, () => void>
}

const outbox = records((): Letter[] => [])

export function notify(world: World, text: string, decisions: Letter['decisions'] = {}) {
  const letter: Letter = { id: world.nextId(), time: world.now(), text, decisions }
  outbox(world).unshift(letter)
  return letter
}

/** Decides once and for all. False: there is nothing of the kind to decide. */
export function decide(letter: Letter | undefined, decision: string) {
  const act = letter?.decisions[decision]
  if (!letter || !act) return false
  act()
  Object.assign(letter, { text: `${letter.text}：${decision}`, decisions: {} })
  return true
}

export const plain = (text: string) => text.replaceAll('&', '&amp;').replaceAll('<', '&lt;')

const line = ({ id, time, text, decisions }: Letter) => {
  const links = Object.keys(decisions).map(name => ` <a href="outbox/${id}/${name}">${name}</a>`)
  return `<li><time>${time.toLocaleTimeString('zh-CN')}</time> ${plain(text)}${links.join('')}</li>`
}

export const main: Area = server => {
  server.app.get('/outbox', context =>
    context.html(
      htmlPage(
        '发件箱',
        'time { color: #888 }',
        `<meta http-equiv="refresh" content="3"><h1>发件箱</h1><ul>${outbox(server.world).map(line).join('') || '暂无消息'}</ul>`,
      ),
    ),
  )

  server.app.get('/outbox/:id/:decision', context => {
    const { id, decision } = context.req.param()
    const letter = outbox(server.world).find(one => one.id === Number(id))
    return decide(letter, decision) ? context.redirect('../../outbox') : context.notFound()
  })
}
