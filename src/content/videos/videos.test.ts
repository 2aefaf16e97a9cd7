/*
 * Runs the training video screens in a test app, signed in as a seller, with server answers that a
 * test can override and requests that it can count. The app tests start with open, tap buttons by
 * their visible names, and judge the video elements, the toasts and the logged requests. The
 * effects of a tap arrive later, so the checks on them wait. The last test needs no app and hands
 * texts straight to the catalogue parser.
 */
import { fireEvent } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { toasts } from '@/platform/dialogs'
import { topView } from '@/platform/views'
import { inView, pressBack, screen, startTestApp } from '../../../test/app'
import { signInAs } from '../../../test/sign-in'
import { parseVideoCatalogue } from './videos'

async function open(view: 'qdrDemo' | 'qdrVideoList') {
  const app = await startTestApp()
  await signInAs('seller')
  const page = await app.open({ view })
  const play = async (title: string) =>
    app.user.click(await page.findByRole('button', { name: `播放 ${title}` }))
  return { ...app, page, play, players: () => document.querySelectorAll('video') }
}

test('videos of the WeChat account play one at a time, at an address asked for after each tap', async () => {
  const { play, players, world, sent } = await open('qdrDemo')
  // An answer without down_url makes loadWeChatVideoAddress throw, which leads to the toast. The
  // override serves a single request, so the same tap succeeds afterwards.
  world.answer('/videos/address', { body: { code: 0, content: {} } })
  await play('净味漆滚涂示范')
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('视频解析失败，请重试！'))
  expect(players()).toHaveLength(0)

  await play('净味漆滚涂示范')
  await vi.waitFor(() => expect(players()).toHaveLength(1))
  await play('墙面找平三步走')
  await vi.waitFor(() => expect(players()[0]?.closest('article')?.textContent).toContain('墙面找平三步走'))
  expect(players()).toHaveLength(1)
  // paint-1 appears twice because each tap asks anew, also after a failure.
  expect(sent('/videos/address').map(({ media_id }) => media_id)).toEqual(['paint-1', 'paint-1', 'level-1'])
  // WeChat only gives out a few tokens a day.
  expect(sent('/wechat/cgi-bin/token')).toHaveLength(1)

  fireEvent.error(players()[0]!)
  await vi.waitFor(() => expect(players()).toHaveLength(0))
})

test('a video is downloaded under its title, once, though its address is another one each time', async () => {
  const { page, user, world, sent } = await open('qdrDemo')
  // The spy replaces the real click, so no link is followed, and keeps each clicked link as a
  // context from which its download name can be read.
  const saved = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockReturnValue()
  const names = () => saved.mock.contexts.map(link => (link as HTMLAnchorElement).download)
  const file = '/storage/videos/training.mp4'
  const download = async () => user.click((await page.findAllByRole('button', { name: '下载' }))[1]!)
  await download()
  await vi.waitFor(() => expect(names()).toEqual(['墙面找平三步走.mp4']))
  const content = { down_url: 'https://videos.example/later.mp4?signed=2' }
  world.answer('/videos/address', { body: { code: 0, content } })
  await download()
  await vi.waitFor(() => expect(names()).toHaveLength(2))
  expect(sent(file)).toHaveLength(1)
})

test('the list follows the chosen type, and a large video asks before it costs money', async () => {
  const { page, play, players, user } = await open('qdrVideoList')
  const connection = { type: 'cellular' }
  // Spreading navigator copies own properties only, and onLine is inherited, so it must be given
  // here. The stub refers to the connection object itself, which is why changing its type to wifi
  // below takes effect.
  vi.stubGlobal('navigator', { ...navigator, onLine: true, connection })
  const titles = () => page.getAllByRole('heading', { level: 3 }).map(({ textContent }) => textContent)
  await page.findByText('5.石膏找平与阴阳角')
  await user.click(page.getByText('艺术漆'))
  expect(titles()).toEqual(['1.艺术漆批刮手法', '2.一面肌理墙的诞生'])
  const isPlaying = () => vi.waitFor(() => expect(players()).toHaveLength(1))

  await play('2.一面肌理墙的诞生')
  await isPlaying()
  pressBack()

  await play('1.艺术漆批刮手法')
  await user.click(await screen.findByRole('button', { name: '切换网络' }))
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('请在系统设置中切换网络'))
  expect(topView.value?.id).toBe('qdrVideoList')

  await play('1.艺术漆批刮手法')
  await user.click(await screen.findByRole('button', { name: '继续播放' }))
  await isPlaying()
  // Trying again after an error plays at once, without a second question about the mobile network.
  fireEvent.error(players()[0]!)
  await user.click(await (await inView('qdrVideoDetail')).findByText('重试'))
  await isPlaying()
  pressBack()

  connection.type = 'wifi'
  await play('1.艺术漆批刮手法')
  await isPlaying()
})

// In the second row, quoted strings are matched before loose commas, so 'a,]' keeps its comma
// while the trailing ones are dropped. The third row is code: it isn't run, and gives empty lists.
test.each([
  [`{ "typeList": ["全部"], "videoList": [{ "id": "1" }] }`, ['全部'], [{ id: '1' }]],
  [
    `{ 'typeList': ['全部', "5'漆",], 'videoList': [{ 'id': 'a,]', 'title': 'It\\'s "new"', }, ], }`,
    ['全部', "5'漆"],
    [{ id: 'a,]', title: `It's "new"` }],
  ],
  [`(() => ({ typeList: ['全部'] }))()`, [], []],
  ['', [], []],
])('the catalogue is read as data: %s', (text, typeList, videoList) => {
  const content = `<pre class="prettyprint lang-js">${text}</pre>`
  expect(parseVideoCatalogue(content)).toEqual({ typeList, videoList })
})
