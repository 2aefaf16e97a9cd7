/*
 * Checks the colour card screens and the two functions that turn a card's stored values into
 * swatches. Each screen test starts an app of its own, opens a screen by its path and checks the
 * texts, the requests sent or the view on top of the stack. A replaced answer of the list serves
 * one request; later requests get the ordinary cards again, which lets a retry succeed.
 */
import { within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { inView, startTestApp } from '../../../test/app'
import { colourCards } from '../../../backend/palette/cards'
import { goBack, viewStack } from '@/platform/views'
import { matchingSwatches, swatchOf } from './colours'

const list = '/app/applets/colorCard/list'
const path = (screen: string) => `page/palette/color/${screen}`

// Numbers and numeric strings count alike, but "f0" isn't read as hexadecimal.
test('a colour whose values are no numbers has no paint, and so never shows that of another', () => {
  const paint = (red?: string) => swatchOf({ id: 1, red, green: 20, blue: '30' }).backgroundColor
  expect([paint('10'), paint(), paint(''), paint('f0')]).toEqual(['rgb(10, 20, 30)', '', '', ''])
})

test('matching colours are written with either comma; others are left out', () => {
  const logged = vi.spyOn(console, 'error').mockReturnValue()
  // The third entry has two parts instead of five, and the fourth mixes both kinds of comma. Each
  // is left out and logged once, hence the two calls expected below.
  const attribute3 = '陶土,T1,1,2,3|雾蓝，T2，4，5，6|半个,T3|象牙,T4，7，8，9'
  expect(matchingSwatches({ id: 1, attribute3 })).toEqual([
    { id: 'collocation-0', cardName: '陶土', cardNumber: 'T1', backgroundColor: 'rgb(1, 2, 3)' },
    { id: 'collocation-1', cardName: '雾蓝', cardNumber: 'T2', backgroundColor: 'rgb(4, 5, 6)' },
  ])
  expect(logged).toHaveBeenCalledTimes(2)
  expect(matchingSwatches({ id: 1 })).toEqual([])
})

// Where there are tabs, the request carries a tab's code instead of the one the screen was opened
// with: SFE01 becomes SFE01-LW01. Without tabs, XDQSF01 goes out unchanged.
test.each([
  [{ cardSeriesCode: 'YSQXG01', cardTypeCode: 'SFE01' }, 'SFE01-LW01', 3],
  [{ cardSeriesCode: 'YSQXG01', cardTypeCode: 'WSN01' }, 'WSN01-CS01', 2],
  [{ cardSeriesCode: 'YSQXG01', cardTypeCode: '' }, '', 0],
  [{ cardSeriesCode: 'JDS01', cardTypeCode: 'XDQSF01' }, 'XDQSF01', 0],
])('the cards of %o are those of type "%s", under %i tabs', async (extrasobj, cardTypeCode, tabs) => {
  const { open, user, sent } = await startTestApp()
  const view = await open({ view: path('qdrArtPaintColor'), extrasobj: { ...extrasobj, title: '质感' } })
  await vi.waitFor(() => expect(sent(list)).toEqual([{ ...extrasobj, cardTypeCode }]))
  expect(view.queryAllByRole('tab')).toHaveLength(tabs)
  await user.click(view.getByRole('button', { name: '分享' }))
  expect(viewStack.at(-1)?.extras).toMatchObject({
    titleName: '质感',
    shareUrl: `pages/artPaintColor/artPaintColor?title=质感&cardSeriesCode=${extrasobj.cardSeriesCode}${cardTypeCode && `&cardTypeCode=${cardTypeCode}`}`,
  })
})

test('a late answer never stands under another tab', async () => {
  const { open, user, world } = await startTestApp()
  // Holds back the answer for the first tab until `answerFirst` is called. The failure set next
  // meets the request of the second tab.
  const answerFirst = world.answer(list, { delay: Infinity })
  world.answer(list, { status: 500 })
  const view = await open({
    view: path('qdrArtPaintColor'),
    extrasobj: { cardSeriesCode: 'YSQXG01', cardTypeCode: 'SFE01' },
  })
  const [first, second] = view.getAllByRole('tab')
  await user.click(second!)
  const retry = await view.findByRole('button', { name: '重试' })
  // Released only once the second tab has failed, so the late cards arrive while that tab has none
  // of its own.
  answerFirst()
  await user.click(retry)
  await view.findByText('细雪')
  expect(view.queryByText('流金')).toBeNull()
  await user.click(first!)
  await view.findByText('流金')
})

test('a colour is chosen among those of its type, by strip or by slide', async () => {
  const { open, user, world } = await startTestApp()
  const [first, second, third] = colourCards(world).filter(({ cardTypeCode }) => cardTypeCode === 'XDQSF01')
  third!.attribute3 = ''
  const view = await open({ view: path('qdrColorDetail'), extrasobj: { tempDic: second } })
  await view.findByText('(2/4)')
  // The name can also stand in the strip, so only the `strong` one tells which colour is chosen.
  // `getByText` throws if it is missing, so no `expect` is needed.
  const isShown = (card = first) => view.getByText(card!.cardName!, { selector: 'strong' })
  isShown(second)

  await user.click(
    view.getByRole('button', { name: new RegExp(`^${third!.cardName} ?${third!.cardNumber}`) }),
  )
  isShown(third)
  view.getByText('没有相关搭配')

  const rooms = view.getByRole('button', { name: `${first!.cardName}全景图` }).parentElement!
  Object.defineProperty(rooms, 'clientWidth', { value: 375 })
  // 10 of 375 pixels is far less than half a slide, so the first colour counts as shown. The event
  // must follow the new position, which its handler reads.
  rooms.scrollLeft = 10
  rooms.dispatchEvent(new Event('scroll'))
  await view.findByText('(1/4)')
  isShown(first)

  const matches = within(view.getByText('相关搭配').closest<HTMLElement>('.van-cell-group')!)
  await user.click(matches.getAllByRole('button')[1]!)
  expect(viewStack.at(-1)?.extras).toMatchObject({ tempInfo: { collocationIndex: 1 } })
  goBack()

  // The link must name the first colour, reached by the slide, not the second, with which the
  // screen was opened.
  await user.click(view.getByRole('button', { name: '分享' }))
  expect(viewStack.at(-1)?.extras).toMatchObject({
    shareUrl: `pages/hotColorDetail/hotColorDetail?cardNumber=${first!.cardNumber}&cardTypeCode=XDQSF01&cardSeriesCode=JDS01`,
  })
})

test('without the others a colour stands alone, until they can be loaded', async () => {
  const { open, user, world } = await startTestApp()
  world.answer(list, { body: { code: -1, message: '色卡维护中' } })
  const view = await open({ view: path('qdrColorDetail'), extrasobj: { tempDic: colourCards(world)[1]! } })
  await view.findByText('色卡维护中')
  view.getByText(colourCards(world)[1]!.cardName!)
  await user.click(view.getByRole('button', { name: '重试' }))
  await view.findByText('(2/18)')
})

test('classic styles unfold one by one, and stay so under the other tab', async () => {
  const { open, user, world, sent } = await startTestApp()
  const view = await open({ view: path('qdrSpaceSelect') })
  await view.findByText('桃夭')
  await user.click(view.getByRole('tab', { name: '经典色' }))
  world.answer(list, { status: 500 })
  const style = view.getByRole('button', { name: '现代轻奢风' })
  await user.click(style)
  await view.findByRole('button', { name: '重试' })
  // Clicking the style again, not the retry button, repeats the failed request, so XDQSF01 is
  // expected twice below. `slice(1)` there skips the request of the first tab.
  await user.click(style)
  await view.findByText('香槟金')
  await user.click(view.getByRole('button', { name: '法式奶油风' }))
  await view.findByText('奶盖')
  expect(
    sent(list)
      .slice(1)
      .map(({ cardTypeCode }) => cardTypeCode),
  ).toEqual(['XDQSF01', 'XDQSF01', 'FSNYF01'])

  await user.click(view.getByRole('tab', { name: '流行色' }))
  await user.click(view.getByRole('tab', { name: '经典色' }))
  // This click folds the style, which proves that it was still unfolded after both changes of tab.
  await user.click(style)
  expect(view.queryByText('香槟金')).toBeNull()
  await user.click(view.getByText('奶盖'))
  await (await inView('qdrColorDetail')).findByText('(3/8)')
})
