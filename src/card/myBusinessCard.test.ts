/*
 * Checks the life of a business card: what its face shows, when its two pictures are made and
 * saved, and when it may be shared. Most tests go through `open`, then alternate between `show`,
 * which opens the card and so starts the making of missing pictures, and `leave`, which returns to
 * the landing page. Progress is measured by the number of save requests and screenshots, both
 * counted from the start of a test.
 */
import { fireEvent } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { isAppCovered, questions, toasts } from '@/platform/dialogs'
import { takeScreenshot } from '@/platform/screenshot'
import { inView, pressBack, screen, startTestApp } from '../../test/app'
import { signInAs } from '../../test/sign-in'
import { saveCardChanges, type BusinessCard } from './card'
import { cardTextsAndPictures } from './face'

// Tests can't draw: a "picture" contains the text of its element.
vi.mock('@/platform/screenshot')
/**
 * The text in the blob survives the upload, so `textOf` can fetch a saved address and tell which
 * data the picture was drawn from.
 */
const draw = async ({ textContent }: HTMLElement) => new Blob([textContent ?? ''], { type: 'image/jpeg' })

const loadPath = '/app/applets/getAppletsEmployeeCard'
const savePath = '/app/applets/saveAppletsEmployeeCard'
const uploadPath = '/app/goods/uploadImg'

/**
 * `mockReset` clears the calls of earlier tests, so that `toHaveBeenCalledTimes` counts those of
 * the current test alone. The default account has a card with portrait and QR code but no pictures
 * yet.
 */
async function open(account = 'head') {
  vi.mocked(takeScreenshot).mockReset().mockImplementation(draw)
  const app = await startTestApp()
  await signInAs(account)
  const landing = await app.open({ view: 'page/guide/myBusinessCard' })
  return {
    app,
    landing,
    /** Opens the card by a swipe. */
    async show() {
      // A test may swipe on the same landing page several times, so the slider must first be back
      // at 0.
      const slider = await landing.findByRole<HTMLInputElement>('slider')
      await vi.waitFor(() => expect(slider.value).toBe('0'))
      fireEvent.input(slider, { target: { value: '100' } })
      return inView('myBusinessCardInfo')
    },
    share: async () => app.user.click(await landing.findByText('分享名片')),
    // The number is the total since the app started, not the number of new requests: a second save
    // is awaited with `saved(2)`.
    saved: (times: number) => vi.waitFor(() => expect(app.sent(savePath)).toHaveLength(times)),
  }
}

/** Goes back after the card has been saved: until then, the back key does nothing. */
async function leave() {
  // The cover outlasts the save request, as the same action then loads the card again.
  await vi.waitFor(() => expect(isAppCovered.value).toBe(false))
  pressBack()
}

const expectToast = (text: string) => vi.waitFor(() => expect(toasts[0]?.text).toBe(text))
const textOf = async (address?: string) => (await fetch(address!)).text()

// Of "欧阳小美丽" the last three characters remain. The twelve digits 139000001049 become 139-0000-0104
// and lose the last one, while "028-801" is too short for the grouping pattern and stays as it is.
// A missing name becomes "XXX", whose length of three leads to "XX" for the given name.
test.each<[string, Partial<BusinessCard> | undefined, object]>([
  [
    'a long name, a long number',
    { name: '欧阳小美丽', mobile: '139000001049' },
    { name: '小美丽', phone: '139-0000-0104' },
  ],
  ['two characters', { name: '王五', mobile: '028-801' }, { givenNameInLatin: 'X', phone: '028-801' }],
  ['nothing known', { name: 'null' }, { name: 'XXX', givenNameInLatin: 'XX', position: 'xx' }],
  ['a local portrait', { picUrl: '_doc/a.jpg' }, { portrait: undefined, phone: 'xxx-xxxx-xxxx' }],
  ['no card', undefined, { name: 'XXX', position: 'xxxx', positionEnglish: 'xxx xxxx' }],
])('what stands on a card: %s', (_, card, face) => {
  expect(cardTextsAndPictures(card && { id: 1, ...card })).toMatchObject(face)
})

test('a card gets its pictures once, and goes to a friend with the small one', async () => {
  const { app, show, share, saved } = await open()
  // Portrait and QR code are there, but `attribute1` isn't, so sharing is refused until the card
  // has been opened once.
  await share()
  await expectToast('您的名片信息不全，请查看【我的名片】！')

  const page = await show()
  await page.findByText('139-0000-0104')
  await saved(1)
  const [sent] = app.sent(savePath)
  expect(sent).toMatchObject({ name: '陈店长', wechatNumber: 'quendry_head', city: '成都市' })
  expect(await textOf(sent!.attribute1)).toContain('更多MORE')
  expect(await textOf(sent!.shareCardUrl)).toContain('陈店长')

  await leave()
  await share()
  await screen.findByText(/陈店长的名片/)
  screen.getByText(new RegExp(`cardId=${sent!.id}$`))
  questions[0]!.answer('yes')

  // Opening the card again loads it again. Waiting for that request gives superfluous pictures the
  // chance to be made before the screenshots are counted: the two are those of the first visit.
  const before = app.sent(loadPath).length
  await show()
  await vi.waitFor(() => expect(app.sent(loadPath).length).toBeGreaterThan(before))
  await leave()
  expect(takeScreenshot).toHaveBeenCalledTimes(2)
})

test('of two pictures the one that succeeded is kept, and only the other is made again', async () => {
  const { app, show, saved } = await open()
  // One of the two uploads fails. `makePicture` catches the error and returns nothing for it, so
  // the other picture is still saved. The second visit draws just the missing one: 2 + 1 = 3
  // screenshots.
  app.world.answer(uploadPath, { status: 502 })
  await show()
  await saved(1)
  const [first] = app.sent(savePath)
  expect([first!.attribute1, first!.shareCardUrl].filter(Boolean)).toHaveLength(1)

  await leave()
  await show()
  await saved(2)
  expect(app.sent(savePath)[1]).toMatchObject({ ...first, attribute1: expect.any(String) })
  expect(takeScreenshot).toHaveBeenCalledTimes(3)
})

test('pictures of the former card are never saved with the new one', async () => {
  const { app, show, share, saved } = await open()
  // The upload stays open until `answer()` is called. `makeMissing` waits for both pictures, so
  // nothing can be saved before that.
  const answer = app.world.answer(uploadPath, { delay: Infinity })
  const page = await show()
  await page.findByText('正在生成名片图片...')
  await vi.waitFor(() => expect(app.sent(uploadPath)).toHaveLength(2))

  await app.user.click(page.getByLabelText('编辑'))
  const form = await inView('myBusinessCardEdit')
  const name = await form.findByPlaceholderText('姓名')
  await app.user.clear(name)
  await app.user.type(name, '陈晨')
  // The pictures with the old name are finished only now. Their making is no longer the current
  // one, so they are dropped. The two saves that follow are the changed card and then the one new
  // picture whose upload succeeds; both must carry the new name.
  answer()
  app.world.answer(uploadPath, { status: 502 })
  await app.user.click(form.getByText('保存'))
  await saved(2)
  expect(app.sent(savePath).map(card => card.name)).toEqual(['陈晨', '陈晨'])

  // Only one of the two new pictures was saved. The card can't be shared yet, because the other picture still shows the
  // old name.
  await leave()
  await share()
  await expectToast('您的名片信息不全，请查看【我的名片】！')
  // `saveCardPictures` removes the outdated mark only when both pictures were made. The mark is
  // still set, so this visit makes both again, including the one already saved.
  await show()
  await saved(3)
  const last = app.sent(savePath)[2]!
  for (const picture of [last.attribute1, last.shareCardUrl]) expect(await textOf(picture)).toContain('陈晨')

  await leave()
  await share()
  await screen.findByText(/陈晨的名片/)
})

test('who taps for the form while his card is still loading gets it once the card is there', async () => {
  const { app, show } = await open()
  const answer = app.world.answer(loadPath, { delay: Infinity })
  const page = await show()
  await page.findByText('加载中...')
  // There is no card to hand over yet, so the tap must take effect after the answer. The name in
  // the form proves that the loaded card arrived there.
  await app.user.click(page.getByLabelText('编辑'))
  answer()
  const form = await inView('myBusinessCardEdit')
  await form.findByDisplayValue('陈店长')
})

test('without a portrait there is no picture and no sharing; without a card it is asked for again', async () => {
  const { app, show, share } = await open('seller')
  await share()
  await expectToast('请先补充名片头像或微信二维码再分享哦！')
  // Fails the load that `show` starts. After the retry the card is there, but it lacks the
  // portrait or the QR code, so `makeMissing` stops before it draws anything.
  app.world.answer(loadPath, { status: 502 })
  const page = await show()
  await app.user.click(await page.findByText('重试'))
  await expectToast('请上传微信二维码或头像！')
  expect(takeScreenshot).not.toHaveBeenCalled()
  await app.user.click(page.getByText('名片头像'))
  await inView('myBusinessCardEdit')
})

test('what the app knows nothing of goes back with the card', async () => {
  const app = await startTestApp()
  await signInAs('head')
  // `store` is no field of `BusinessCard`. `sendCard` must still return it, with the nested record
  // written as JSON text.
  app.world.answer(loadPath, { body: { code: 0, content: { id: 1, store: { id: 299 } } } })
  app.world.answer(savePath, { body: { code: 0 } })
  await saveCardChanges({ name: '陈明' })
  app.world.faults.splice(0)
  expect(app.sent(savePath)).toMatchObject([{ name: '陈明', store: '{"id":299}' }])
})
