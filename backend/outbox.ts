import { records, type Area, type World } from './world'

// What the company would send out, readable at /servers/main/outbox: text messages, simulated payments.

const outbox = records((): { time: Date; text: string }[] => [])

export const notify = (world: World, text: string) => void outbox(world).unshift({ time: world.now(), text })

const plain = (text: string) => text.replaceAll('&', '&amp;').replaceAll('<', '&lt;')

export const main: Area = server =>
  server.app.get('/outbox', context => {
    const lines = outbox(server.world).map(
      ({ time, text }) => `<li><time>${time.toLocaleTimeString('zh-CN')}</time> ${plain(text)}</li>`,
    )
    return context.html(`<!doctype html>
<html lang="zh-CN">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<meta http-equiv="refresh" content="3">
<title>发件箱</title>
<style>body { font: 16px/2 sans-serif; margin: 24px } time { color: #888 }</style>
<h1>发件箱</h1>
<ul>${lines.join('') || '暂无消息'}</ul>`)
  })
