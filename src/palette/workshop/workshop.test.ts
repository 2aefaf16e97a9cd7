/*
 * Checks the colour workshop from its seasons and tools to its articles. Grouping by season is
 * tested as a plain function; the rest runs in the test app, where set answers make single
 * requests fail and the stack of views shows where a tap has led. The frame of a tool gets its
 * `load` events by hand, because the arrows depend on counting them.
 */
import { expect, test, vi } from 'vitest'
import { inView, scrollUntil, startTestApp } from '../../../test/app'
import { signInAs } from '../../../test/sign-in'
import { toningPictures } from '../../../backend/palette/seasons'
import { isShown } from '@/core/app/hidden'
import { closeView, viewStack } from '@/platform/views'
import { groupBySeason } from './seasons'

const articles = '/index.php/ApiCms/postSchoolInfo'
const top = () => viewStack.at(-1)

test('a season has its later cover, or none, and lists all other pictures', () => {
  const picture = (id: number, toningType?: number | string, sortId?: number | string) => ({
    id,
    toningType,
    sortId,
    toningPicture: `${id}.jpg`,
  })
  // Pictures 2 and 3 both claim the cover of spring, one with strings and one with numbers.
  // Picture 5 has a season beyond the four, and picture 6 has none.
  const pictures = [
    picture(1, 1, 2),
    picture(2, '1', '1'),
    picture(3, 1, 1),
    picture(4, 3, 3),
    picture(5, 5, 1),
    picture(6),
  ]
  const seasons = groupBySeason(pictures).map(({ title, cover, list }) => [
    title,
    cover,
    list.map(({ id }) => id),
  ])
  // The later cover, 3, wins, and cover 2 appears nowhere, because covers are also kept out of the
  // list. Pictures 5 and 6 match no season and are dropped.
  expect(seasons).toEqual([
    ['萌动', '3.jpg', [1]],
    ['兴盛', undefined, []],
    ['秋果', undefined, [4]],
    ['银彩', undefined, []],
  ])
})

test('a season opens its pictures, also without a cover; the tools wait for nothing', async () => {
  const { open, user, world } = await startTestApp()
  await signInAs('member')
  const summer = toningPictures(world).filter(({ toningType }) => toningType === 2)
  // Changes the array that the test server answers from, so summer loses its first picture.
  // `summer` was filtered before and still holds it, hence the `slice(1)` below.
  toningPictures(world).splice(toningPictures(world).indexOf(summer[0]!), 1)
  // The first request for the seasons fails. The tools are tapped before the retry, which shows
  // that they don't depend on the seasons.
  world.answer('/app/goods/toning/list', { status: 500 })
  const view = await open({ view: 'page/palette/paletteAreaNew' })
  const retry = await view.findByRole('button', { name: '重试' })

  await user.click(view.getByText('色号匹配'))
  const subTitle = view.getByText('拍张照片，找到相近的色号').textContent
  expect(top()).toMatchObject({ id: 'paletteWeb', extras: { title: '色号匹配', subTitle } })
  closeView('paletteWeb')
  // With this switch on, the same entry opens the Durelle page in place of the web tool.
  isShown.durelle = true
  await user.click(view.getByText('色号匹配'))
  expect(top()?.id).toBe('durelle')
  closeView('durelle')

  await user.click(retry)
  await user.click(await view.findByRole('button', { name: '兴盛' }))
  const { id, extras } = top()!
  expect(id).toBe('pictureBrowser')
  const ids = summer.slice(1).map(picture => expect.objectContaining({ id: picture.id }))
  expect(extras).toEqual({ title: '兴盛', list: ids, canShare: true })
})

test('in a tool the arrows move among its own pages, and never leave them', async () => {
  const { open, user } = await startTestApp()
  // A real step would move the history that the app shares with the frame. The spy only records
  // the steps.
  const go = vi.spyOn(history, 'go').mockReturnValue()
  const extrasobj = { title: '色彩搭配', subTitle: '给墙面换个颜色看看' }
  const view = await open({ view: 'page/palette/paletteWeb', extrasobj })
  const frame = await view.findByTitle<HTMLIFrameElement>('色彩搭配')
  view.getByAltText('使用说明')
  const back = view.getByRole('button', { name: '上一页' })
  const forward = view.getByRole('button', { name: '下一页' })
  const load = () => frame.dispatchEvent(new Event('load'))
  /** Taps the buttons one after the other, and returns the steps in the browser's history. */
  const steps = async (...taps: HTMLElement[]) => {
    for (const button of taps) {
      await user.click(button)
      // Each step must be followed by a `load`, which clears the mark for a step. Otherwise the
      // next page that is really new wouldn't be counted.
      load()
    }
    // `splice(0)` also empties the record, so the later check for no calls starts afresh.
    return go.mock.calls.splice(0).flat()
  }

  // The first page gives place 0, with nothing before or after it, so neither arrow may touch the
  // history.
  load()
  await user.click(back)
  await user.click(forward)
  expect(go).not.toHaveBeenCalled()
  load()
  load()
  await vi.waitFor(() => expect(back).toHaveProperty('disabled', false))
  // Two more pages have raised the place to 2. The taps lead to 1, 2, 1 and 0, and at 0 the back
  // arrow is disabled again, so the next tap does nothing.
  expect(await steps(back, forward, back, back)).toEqual([-1, 1, -1, -1])
  await user.click(back)
  expect(go).not.toHaveBeenCalled()

  await user.click(view.getByRole('button', { name: '分享' }))
  expect(top()?.extras).toMatchObject({
    offer: 'linkWithGuide',
    titleName: '色彩搭配',
    subTitleName: extrasobj.subTitle,
    shareUrl: frame.src,
  })
  await user.click(await (await inView('qdrShareView')).findByText('使用指南'))
  // Opening the guide also removes the share view, so going back from the guide leads straight to
  // the tool.
  await vi.waitFor(() => expect(viewStack.map(({ id }) => id)).toEqual(['paletteWeb', 'paletteHelp']))
})

test('colour articles are listed in their order, each opens in its own way, and links can be shared', async () => {
  const { open, user, world, sent } = await startTestApp()
  // Only the request for article 46 fails. The other five of its page arrive, so the page is shown
  // without an error.
  world.answer(articles, { status: 500 })
  const view = await open({ view: 'page/palette/paletteColorList', extrasobj: { title: '色彩潮搭' } })
  await scrollUntil(() => view.getByText('色彩撩人~家是一首多彩的诗'))
  // The 17 ids are asked for in parts of 6, 6 and 5. The failed one isn't asked for again.
  expect(sent(articles).map(({ id }) => Number(id))).toEqual([
    46, 45, 44, 43, 42, 41, 40, 39, 20, 19, 18, 17, 16, 15, 12, 14, 11,
  ])
  // The request for the first article has failed, so the list leaves this article out.
  const titles = view.getAllByRole('heading').map(({ textContent }) => textContent)
  expect(titles).toHaveLength(16)
  expect(titles.slice(0, 2)).toEqual(['小户型怎样选颜色', '客厅的第三种颜色'])

  const tap = async (title: string) => {
    await user.click(view.getByText(title))
    const { id, extras } = top()!
    closeView(id)
    return [id, extras]
  }
  const link = expect.stringMatching(/^http.*\/4\.html$/)
  expect(await tap('灰色也有冷暖')).toEqual([
    'tradeSchoolInfo',
    { tradeId: '42', title: '灰色也有冷暖', fromView: 'color' },
  ])
  expect(await tap('艺术漆上墙实录')).toEqual(['qdrWeb', { apiUrl: link, title: '艺术漆上墙实录' }])
  expect((await tap('邂逅爱情，爱无“漆”限'))[0]).toBe('paletteFeatures')

  // Just two entries can be shared: one that is only a link, and article 15, which also has a
  // public page.
  const [first, second, ...others] = view.getAllByRole('button', { name: '分享' })
  expect(others).toEqual([])
  await user.click(first!)
  expect(top()?.extras).toMatchObject({ title: '艺术漆上墙实录', link, iosHideQQ: true })
  closeView('shareSheet')
  await user.click(second!)
  expect(top()?.extras).toMatchObject({ link: expect.stringContaining('"qdrId":"15"') })
})

test('whoever is cut off reads why there are no colour articles, and can ask again', async () => {
  const { open, user, world } = await startTestApp()
  // Six failures use up one whole part of the list. Only when every request of a part fails does
  // the list report an error, so five would show a short list instead.
  for (let times = 0; times < 6; times++) world.answer(articles, { status: 500 })
  const view = await open({ view: 'page/palette/paletteColorList' })
  await user.click(await view.findByRole('button', { name: '重试' }))
  await view.findByText('陶土与鼠尾草：今年的温柔配色')
})
