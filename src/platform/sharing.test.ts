/*
 * Checks which way a message takes, through WeChat or the phone's own sheet, what each receives,
 * and what `share` returns or throws. Both ways are spies on the simulated services, so no dialog
 * opens. A test replaces a spy's answer to play a refusal, a cancellation or silence, and calls
 * `onPhone` where the result depends on the system.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { comeBack, onPhone, pluginError, noAnswer } from '../../test/phone'
import { share, installedShareApps, type ShareMessage } from './sharing'
import * as simulated from './simulated'

// Sharing succeeds unless a test says otherwise.
beforeEach(() => {
  vi.spyOn(simulated.weChat, 'share').mockResolvedValue()
  vi.spyOn(simulated.shareSheet, 'share').mockResolvedValue({})
})

// Each case lists only the options that matter. The title of 600 characters is cut to 150, the
// timeline becomes scene 1, and a missing scene becomes 0. For a text, the content wins over the
// title.
test.each<[string, ShareMessage, object]>([
  [
    'a link',
    { title: '长'.repeat(600), content: '简介', href: 'https://pages.test/a', scene: 'WXSceneTimeline' },
    { scene: 1, type: 'link', link: 'https://pages.test/a', title: '长'.repeat(150), description: '简介' },
  ],
  [
    'a card',
    { title: '会员', miniProgram: { id: 'gh_1', path: 'pages/a', type: 2, webUrl: 'https://pages.test' } },
    {
      scene: 0,
      type: 'miniprogram',
      miniProgramUsername: 'gh_1',
      miniProgramPath: 'pages/a',
      miniProgramType: 2,
      miniProgramWebPageUrl: 'https://pages.test',
    },
  ],
  ['a text', { title: '日会', content: '业绩达成' }, { type: 'text', text: '业绩达成' }],
])('WeChat gets %s', async (_, message, expected) => {
  expect(await share('weixin', message)).toBe(true)
  expect(simulated.weChat.share).toHaveBeenCalledExactlyOnceWith(expect.objectContaining(expected))
  expect(simulated.shareSheet.share).not.toHaveBeenCalled()
})

test.each([
  ['android', 'Failed to send request to WeChat.'],
  ['ios', 'Failed to send the request to WeChat.'],
] as const)('what WeChat does not take goes through the sheet of the phone: %s', async (platform, words) => {
  onPhone(platform)
  // Both wordings contain "failed to send", which `shareInWeChat` looks for, ignoring case, before
  // it turns to the sheet.
  vi.mocked(simulated.weChat.share).mockRejectedValue(pluginError(words))
  const text = '业绩'.repeat(1000)
  // Android reports only that the other app has opened.
  expect(await share('weixin', { content: text })).toBe(platform === 'ios')
  // The sheet gets all 2000 characters, because only the title and the description for WeChat are
  // cut.
  expect(simulated.shareSheet.share).toHaveBeenCalledExactlyOnceWith({ dialogTitle: '分享到微信好友', text })
})

test('several pictures, and all that goes to QQ, are passed on through the sheet', async () => {
  // Each call needs its own `Response`, because a body can be read only once and two pictures are
  // loaded.
  vi.stubGlobal('fetch', async () => new Response(new Blob(['drawing'], { type: 'image/png' })))
  const paint = 'https://pages.test/漆.png'
  expect(await share('weixin', { pictures: [paint, paint], scene: 'WXSceneTimeline' })).toBe(true)
  const file = expect.stringMatching(/^blob:/)
  expect(simulated.shareSheet.share).toHaveBeenLastCalledWith({
    dialogTitle: '分享到朋友圈',
    files: [file, file],
  })

  const link: ShareMessage = { title: '文章', href: 'https://pages.test/a' }
  const sheet = { dialogTitle: '分享到QQ', title: '文章', url: 'https://pages.test/a' }
  await share('qq', link)
  expect(simulated.shareSheet.share).toHaveBeenLastCalledWith({ ...sheet, text: '文章' })
  // On an iPhone the link goes without a text. `text` is then undefined, which the matcher treats
  // like a missing property.
  onPhone('ios')
  await share('qq', link)
  expect(simulated.shareSheet.share).toHaveBeenLastCalledWith(sheet)
  expect(simulated.weChat.share).not.toHaveBeenCalled()
})

test('the picture beside a link is a small one of the app, and may be missing', async () => {
  // The canvas draws nothing and hands out a ready blob, so the test needs no real picture.
  const nothing = { fillRect() {}, drawImage() {} } as unknown as GPUCanvasContext
  vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockReturnValue(nothing)
  vi.spyOn(HTMLCanvasElement.prototype, 'toBlob').mockImplementation(done => done(new Blob(['small'])))
  const link = { href: 'https://pages.test/a', thumbs: ['https://pages.test/标志.png'] }
  // Looks up the latest call each time, so it serves both messages below.
  const sent = () => vi.mocked(simulated.weChat.share).mock.lastCall![0]
  vi.stubGlobal('fetch', async () => new Response('logo'))
  await share('weixin', link)
  expect(sent().thumbUrl).toMatch(/^blob:/)
  // The preview fails, but `savePreview` turns that into undefined, and the link is still sent.
  vi.stubGlobal('fetch', async () => new Response('', { status: 404 }))
  expect(await share('weixin', link)).toBe(true)
  expect(sent().thumbUrl).toBeUndefined()
})

test('who sends nothing reads that he has cancelled', async () => {
  const message = { href: 'https://pages.test/a' }
  // Neither wording counts as a refusal by WeChat, so the error is passed on and the sheet stays
  // closed.
  for (const words of ['User cancelled', 'User cancelled the WeChat operation.']) {
    vi.mocked(simulated.weChat.share).mockRejectedValue(pluginError(words))
    await expect(share('weixin', message)).rejects.toThrow('用户取消')
  }
  vi.mocked(simulated.shareSheet.share).mockRejectedValue(pluginError('Share canceled'))
  await expect(share('qq', message)).rejects.toThrow('用户取消')
})

test('nobody knows whether he has sent it who comes back without a word', async () => {
  vi.useFakeTimers()
  onPhone()
  vi.mocked(simulated.weChat.share).mockImplementation(noAnswer)
  // Not awaited yet, because the promise settles only after the return that is played below.
  const sent = share('weixin', { title: '文章' })
  // Lets the pending promises run, so that the app is already waiting for WeChat when the user
  // comes back.
  await vi.advanceTimersByTimeAsync(0)
  comeBack()
  await vi.advanceTimersByTimeAsync(2000)
  expect(await sent).toBe(false)
})

test('only the apps are offered that the phone has', async () => {
  vi.spyOn(simulated.weChat, 'isInstalled').mockResolvedValue({ installed: false })
  expect(await installedShareApps()).toEqual(['qq'])
})
