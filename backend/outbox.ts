import { htmlPage } from './html-page'
import { records, type Area, type World } from './world'

// The outbox, at `/servers/main/outbox`, shows what the company would send, such as text messages. Its links make the
// decisions of other people, such as approving a request or confirming a payment.

export interface Letter {
  id: number
  time: Date
  text: string
  /** What each decision does. The keys are the texts of the links. */
  decisions: Record<string, () => void>
}

const outbox = records((): Letter[] => [])

export function addToOutbox(world: World, text: string, decisions: Letter['decisions'] = {}) {
  const letter: Letter = { id: world.nextId(), time: world.now(), text, decisions }
  outbox(world).unshift(letter)
  return letter
}

/** Carries out a decision, and removes the letter's links. Returns false if the letter doesn't offer this decision. */
export function decide(letter: Letter | undefined, decision: string) {
  const act = letter?.decisions[decision]
  if (!letter || !act) return false
  act()
  Object.assign(letter, { text: `${letter.text}：${decision}`, decisions: {} })
  return true
}

export const escapeHtml = (text: string) => text.replaceAll('&', '&amp;').replaceAll('<', '&lt;')

const line = ({ id, time, text, decisions }: Letter) => {
  const links = Object.keys(decisions).map(name => ` <a href="outbox/${id}/${name}">${name}</a>`)
  return `<li><time>${time.toLocaleTimeString('zh-CN')}</time> ${escapeHtml(text)}${links.join('')}</li>`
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
