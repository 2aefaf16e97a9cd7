import { expect, test } from 'vitest'
import { screen, startTestApp } from '../../test/app'
import { openOpener } from '../../test/opener'
import { goBack, openview } from '@/platform/views'

const id = 'qdrCustomNoticeView'

async function openNotice(tempInfo: object) {
  const app = await startTestApp()
  const { answered } = openOpener('cart', 'closeNotcieView')
  const notice = await app.open({ view: id, extrasobj: { tempInfo } })
  return { app, notice, answered: () => answered(id) }
}

test('after the holiday notice the opener goes on, unless the user went back', async () => {
  const holiday = { noticeType: 'isNewYear', title: '暂停发货', bgImageURL: '' }
  const { app, notice, answered } = await openNotice(holiday)
  const picture = await notice.findByAltText<HTMLImageElement>('暂停发货')
  expect(picture.src).toContain('NewYear')
  await app.user.click(notice.getByText('知道了'))
  expect(await answered()).toEqual([['closeNotcieView', undefined]])

  const again = await openNotice(holiday)
  await again.notice.findByText('知道了')
  goBack()
  expect(await again.answered()).toEqual([])
})

test('colours that go together are closed by the cross', async () => {
  const card = { id: 1, backgroundColor: 'rgb(1, 2, 3)', cardName: '陶土', cardNumber: 'TC-1' }
  const { app, notice, answered } = await openNotice({ noticeType: 'isColorDetail', collocationList: [card] })
  await notice.findByText('陶土')
  await app.user.click(screen.getByRole('button', { name: '关闭' }))
  expect(await answered()).toEqual([['closeNotcieView', undefined]])
})

test('a notice of an unknown kind lets the opener go on at once', async () => {
  await startTestApp()
  const { answered } = openOpener('cart', 'closeNotcieView')
  openview({ view: id })
  expect(await answered(id)).toEqual([['closeNotcieView', undefined]])
})
