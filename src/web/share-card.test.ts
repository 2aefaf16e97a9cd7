import { beforeEach, expect, test, vi } from 'vitest'
import { startTestApp } from '../../test/app'
import { signaturePath, useWeChatLibrary } from '../../test/wechat-library'
import { isShown } from '@/core/app/hidden'
import { sharePictures } from '@/core/app/servers'
import { registerCardWithWeChat, setShareCard } from './share-card'

const encoded = (picture: string) => new URL(picture).href

/** The cards that WeChat has got, each with the name of the function that has set it. */
let cards: unknown[][]

let app: Awaited<ReturnType<typeof startTestApp>>
beforeEach(async () => {
  app = await startTestApp()
  isShown.shareCard = true
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('Mozilla/5.0 MicroMessenger/8.0')
  cards = useWeChatLibrary()
})

test('WeChat gets the card of a page that is signed for it', async () => {
  await setShareCard({ title: '退货说明' })
  const card = {
    title: '退货说明',
    desc: '',
    link: location.href,
    imgUrl: encoded(sharePictures.article),
    type: 'link',
    dataUrl: '',
  }
  expect(cards).toEqual([
    ['updateAppMessageShareData', card],
    ['updateTimelineShareData', card],
    ['onMenuShareAppMessage', card],
    ['onMenuShareTimeline', card],
  ])
})

test('a card that leads nowhere shows the logo', async () => {
  await registerCardWithWeChat({
    title: '歌',
    picture: 'https://a.test/b.png',
    type: 'music',
    media: 'https://a.test/c',
  })
  const card = { link: '', imgUrl: encoded(sharePictures.logo), type: 'music', dataUrl: 'https://a.test/c' }
  expect(cards[0]?.[1]).toMatchObject(card)
})

test.each([{ status: 500 }, { body: 'no JSON' }, { body: { code: 0 } }])(
  'without a signature (%o) there is no card, and nobody hears of it',
  async answer => {
    app.world.answer(signaturePath, answer)
    await setShareCard({ title: '退货说明' })
    expect(cards).toEqual([])
  },
)

test('a signature that WeChat refuses is logged', async () => {
  const error = vi.spyOn(console, 'error').mockReturnValue()
  const data = { appId: 'wx1', timestamp: 1, noncestr: 'a', signature: 'expired' }
  app.world.answer(signaturePath, { body: { data } })
  await setShareCard({ title: '退货说明' })
  expect(error).toHaveBeenCalledWith(new Error('config:invalid signature'))
  expect(cards).toEqual([])
})
