/*
 * Checks the swatch book, its guide and the picture browser by opening them in the test app and
 * using them as a user would. The tests read two things side by side: the stack of views, and the
 * enlarged picture, which is no view of its own but still has to be closed before its page.
 * Sharing is checked through the link or the extras that reach the share sheet.
 */
import { fireEvent } from '@testing-library/dom'
import { afterEach, expect, test, vi } from 'vitest'
import { inView, startTestApp } from '../../test/app'
import { sharedLink } from '../../test/shared-link'
import { closeView, goBack, viewStack } from '@/platform/views'

// One test uses fake timers, which would otherwise stay in force for the tests after it, even if
// it fails halfway.
afterEach(() => void vi.useRealTimers())

const top = () => viewStack.at(-1)
/**
 * Searches the whole document and gives null when no picture is enlarged.
 */
const enlarged = () => document.querySelector<HTMLElement>('.van-image-preview')
/**
 * The `&` in the name has to survive being packed into a shared link and read out again.
 */
const toning = [1, 2, 3].map(number => ({
  id: number,
  toningName: '春&夏',
  toningPicture: `http://pictures/${number}.jpg`,
}))

test('the swatch book needs no server, and its guide no more', async () => {
  const { open, user, world } = await startTestApp()
  // Starting the app may log requests of its own. Emptying the log here leaves only what the
  // swatch book and its guide ask for, which must be nothing.
  world.log.length = 0
  const book = await open({ view: 'page/palette/palette' })
  expect((await book.findAllByRole('listitem')).map(({ textContent }) => textContent.trim())).toEqual(
    '印度象牙白 波尔多浅红 哥伦比亚绿 加州阳光 北极雪 奥地利水晶紫 雅典白 爱琴蓝'.split(' '),
  )
  await user.click(book.getByRole('button', { name: '使用指南' }))
  const guide = await inView('paletteHelp')
  await user.click((await guide.findAllByRole('button', { name: /^查看大图/ }))[1]!)
  await vi.waitFor(() => expect(enlarged()?.textContent).toBe('2 / 4'))
  // Back closes only the enlarged picture. The guide has to remain the top view.
  goBack()
  await vi.waitFor(() => expect(enlarged()).toBeNull())
  expect(top()?.id).toBe('paletteHelp')
  expect(world.log).toEqual([])
})

test('pictures for everybody are shared all at once, or the one on show', async () => {
  const { open, user } = await startTestApp()
  const view = await open({
    view: 'page/palette/pictureBrowser',
    extrasobj: { title: '萌动', list: toning, canShare: true },
  })
  await view.findByText('萌动(3)')
  await user.click(view.getByRole('button', { name: '分享' }))
  const { page, data } = await sharedLink()
  expect(page).toMatch(/\/qdrWeb0\/page\/pictureBrowser$/)
  // `canShare` controls the page's buttons and isn't part of the link's data.
  expect(data).toEqual({ title: '萌动', list: toning })
  closeView('shareSheet')

  await user.click(view.getByRole('button', { name: '图片2' }))
  await view.findByText('萌动 2/3')
  await user.click(view.getByRole('button', { name: '分享图片' }))
  expect(top()?.extras).toMatchObject({ title: '萌动', pictures: [toning[1]!.toningPicture] })
  // The enlarged picture is still open beneath the share sheet.
  goBack()
  view.getByText('萌动 2/3')
  goBack()
  await vi.waitFor(() => expect(enlarged()).toBeNull())
  expect(top()?.id).toBe('pictureBrowser')
})

test('other pictures are only looked at', async () => {
  const { open, user } = await startTestApp()
  const view = await open({
    view: 'page/palette/pictureBrowser',
    extrasobj: { title: '拍照打卡', list: toning },
  })
  await user.click(await view.findByRole('button', { name: '图片1' }))
  await view.findByText('拍照打卡 1/3')
  expect(view.queryByRole('button', { name: /分享/ })).toBeNull()
  await user.click(view.getByRole('button', { name: '关闭' }))
  await vi.waitFor(() => expect(enlarged()).toBeNull())
})

test('a picture that is tapped twice stays large, until it is tapped again', async () => {
  const { open, user } = await startTestApp()
  const view = await open({ view: 'page/palette/pictureBrowser', extrasobj: { title: '萌动', list: toning } })
  const small = await view.findByRole('button', { name: '图片1' })
  // The clock is replaced only after the page has loaded. `shouldAdvanceTime` keeps it running
  // with real time, since waiting for elements would otherwise hang.
  vi.useFakeTimers({ shouldAdvanceTime: true })
  await user.click(small)
  await view.findByText('萌动 1/3')
  /** Taps the enlarged picture. Vant reports a tap only after it has waited for a second one. */
  async function tap() {
    const picture = enlarged()!.querySelector('img')!
    fireEvent.touchStart(picture, { touches: [{ clientX: 100, clientY: 100 }] })
    fireEvent.touchEnd(picture, { touches: [] })
    await vi.advanceTimersByTimeAsync(400)
  }
  // This tap follows the opening one closely, like the second half of a double tap, so it must not
  // close the picture.
  await tap()
  expect(enlarged()).toBeTruthy()
  // After a further second, a tap counts as a new one and closes the picture.
  await vi.advanceTimersByTimeAsync(1000)
  await tap()
  expect(enlarged()).toBeNull()
})
